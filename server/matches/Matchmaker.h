#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/scene/Time.h"
#include "server/Realm.h"

namespace Engine {
class PeerAccounts;
class RoomService;
}  // namespace Engine

namespace Server {

class HostedMatch;
struct EndedDuel;

/// Pairs the players who search for an opponent, whatever their trophies, and hosts their matches in the room
/// service. Searches and matches aren't in the books: they end with the backend, and count for nothing then.
class Matchmaker final : private Engine::Clock {
 public:
  /// Takes that UDP port where it is free, and else any. The realm stays the caller's.
  Matchmaker(Realm& realm, const std::string& address, int port,
             const std::shared_ptr<Engine::PeerAccounts>& accounts);
  ~Matchmaker() override;

  /// The players who are there, whether they search or not.
  std::function<std::size_t()> CountConnected;

  void AddRoutes(Routes& routes);
  /// Whether the player was searching.
  bool StopSearch(Id player);
  /// What the player needs to enter the match, or to return to it. Null where there is none.
  Dic DescribeActiveMatch(const Player& player) const;

  /// On which the room service is found.
  int GetPort() const;

  /// Between transactions.
  void Poll();
  bool HasMatches() const { return !_matches.empty(); }
  void SetIsReachable(bool isReachable);
  /// For tests. In the player's match, strikes the player's castle or the opponent's down to so much health.
  /// False where there is no match.
  bool StrikeCastle(Id player, bool isOwn, int health);

 private:
  struct Search {
    Id Player = 0;
    /// Only searches with the same one meet.
    std::string Room;
    std::string ConnectId;
    Seconds Deadline = 0;
  };
  /// Of a player whose last match never began.
  struct Pause {
    /// By `GetSeconds`.
    double End = 0;
    /// How many matches the player has stayed away from since the last one that began.
    int Absences = 0;
  };

  /// The realm's time without its steps back.
  double GetSeconds() const override { return static_cast<double>(_milliseconds) / 1000; }

  /// Sends the player the active match, if there is one.
  bool Remind(const Player& player);
  Dic StartSearch(const Player& player, const AttrDic& arguments);
  void Open(const Search& first, const Search& second);
  void Begin(const HostedMatch& match);
  /// Whether the books know of the duel, so that the players are told if it is broken off.
  bool IsNoted(const HostedMatch& match) const;
  /// After a match that never began. Until their pauses end, its players are paired with nobody, and each
  /// search brings the computer at once.
  void GiveUp(const HostedMatch& match);
  bool IsPausing(Id player) const;

  Realm& _realm;
  std::int64_t _polledAt;
  std::int64_t _milliseconds = 0;
  std::unique_ptr<Engine::RoomService> _rooms;
  std::vector<Search> _searches;
  std::map<Id, Pause> _pauses;
  std::vector<std::unique_ptr<HostedMatch>> _matches;
  std::vector<EndedDuel> _unbooked;
};

}  // namespace Server
