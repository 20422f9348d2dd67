#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <stop_token>
#include <string>

#include "framework/core/DateTime.h"

namespace Quarrow::Attributes {
class AttrDic;
}

/// The practice backend: what stands in for the game's servers.
namespace Server {

struct BackendOptions {
  /// "host" or "host:port"; without a port it takes a free one. The room service takes the same number
  /// among the UDP ports where that is free.
  std::string Listen = "127.0.0.1";
  /// Where the books are kept. Without a folder they are held in memory and end with the backend.
  std::filesystem::path DataFolder;
  /// The only time that the backend knows; the system's when empty. Called on the thread that polls.
  std::function<Quarrow::Utils::DateTime()> Clock;
  /// Makes the contents of chests, opponents and the like repeatable; 0 takes another seed at each start.
  std::uint32_t Seed = 0;
  /// For tests. Sees what players ask for (logins, commands, queries and calls, by name) and the
  /// notifications that reach them (by number). "refused" tells what a player was refused, and why.
  std::function<void(std::uint64_t userId, const std::string& name, const Quarrow::Attributes::AttrDic&)>
      Witness;
  /// The code of the country in which new books begin: that of their players and of most made-up ones. They
  /// are international where the game doesn't list it.
  std::string Country;
  /// How long a stranger may hold a WebSocket without logging in, by the machine's clock.
  std::chrono::milliseconds GreetingTime = std::chrono::seconds(15);
};

/// How far a prepared player has come.
enum class Progress : int {
  /// Has never played.
  New,
  /// Has just finished the main tutorial: named, with a full deck, no trophies and no chests.
  Trained,
  /// In the third league with many cards, gold, gems and hammers, leader of an alliance that has an
  /// applicant, open requests and gifts; holds a chest that is ready (slot 1) and two that are locked.
  Veteran,
  /// The same, but a member of the alliance that the latest veteran leads. There has to be one.
  Mate,
  /// The same without an alliance, and before the lessons that lead to one.
  Loner,
  /// A veteran with nothing left to reach: on the last island, with all cards, homes and the castle at their
  /// last level, more of everything than can be spent, and a full alliance.
  Master
};

struct PreparedPlayer {
  /// What the device keeps as its identity.
  std::uint64_t UserId = 0;
  std::string SecurityToken;
  Progress Stage = Progress::New;
  std::string Name = "Robin";
};

/// Answers the client's HTTP requests, routes its WAMP messages and hosts its matches.
///
/// It has no thread of its own and does nothing between two calls of `Poll`. One thread at a time uses it.
class Backend {
 public:
  /// Listens from here on. Throws when the address can't be had, or the books or the tables can't be read.
  explicit Backend(BackendOptions options = {});
  /// Closes all connections. What was acknowledged is in the books already.
  ~Backend();

  /// Such as "http://127.0.0.1:40123/". Translations and bundles are served below it as well.
  const std::string& GetUrl() const;
  /// The one for HTTP and WebSockets, and the room service's.
  int GetPort() const;
  int GetRoomPort() const;

  /// Handles all that has arrived or is due by the clock, and returns without waiting.
  void Poll();
  /// Polls, and sleeps while there is nothing to do, until it is asked to stop:
  ///
  ///     std::jthread thread([&](std::stop_token stop) { backend.Run(stop); });
  void Run(std::stop_token stop);

  /// While it is unreachable, every connection is cut and new ones are refused. Matches go on.
  void SetIsReachable(bool isReachable);

  /// While it is, requests are answered with the status for maintenance.
  void SetIsUnderMaintenance(bool isUnderMaintenance);
  /// Older clients are told at their login that they have to be upgraded.
  void SetOldestClient(const std::string& version);

  /// From the next login on, one of the game's main settings has another value.
  void SetSetting(const std::string& key, const std::string& value);

  // For tests. They throw when they can't.
  /// Puts a player into the books, under an id that is free.
  void Prepare(const PreparedPlayer& player);
  /// Chance begins anew with this seed.
  void SetSeed(std::uint32_t seed);
  /// So many more made-up players, who fill the boards.
  void AddCrowd(int players);
  /// No alliance takes new members any more, except those that are founded later.
  void CloseAlliances();
  /// As when it starts with other tables: everybody has to log in again.
  void EndSessions();
  /// Moves a player up or down the ladder. A client that is logged in doesn't hear of it.
  void SetTrophies(std::uint64_t userId, int trophies);
  /// Strikes the castle of a player who is in a duel, or the opponent's, down to so much health. The players
  /// learn of it by the result. False when there is no duel.
  bool StrikeCastle(std::uint64_t userId, bool isOwn, int health);
  /// Lets others do something around a player: `world/Company.cpp` has what.
  void LetOthers(std::uint64_t userId, const std::string& deed);
  /// Puts messages into a player's inbox: a JSON list of records with a "type" and "params" of any kind.
  void SendMessages(std::uint64_t userId, const std::string& messages);

 private:
  struct Parts;
  std::unique_ptr<Parts> _parts;
};

}  // namespace Server
