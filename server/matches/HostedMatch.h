#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "framework/realtime/lockstep/LockstepCommandFactory.h"
#include "framework/realtime/lockstep/LockstepNetworkServer.h"
#include "framework/realtime/rooms/HostedRoomServer.h"
#include "server/matches/Referee.h"

namespace Server {

/// A match between two players in its room. It relays their turns, plays the battle along, and ends it by
/// what it saw itself: what the players report counts for nothing.
///
/// Both players know the room's name, so anybody may stand in it. Only the token gives a player's place, and
/// to one connection at a time; whoever has none is shown out once the battle runs, or others need the room.
class HostedMatch final : public Quarrow::Network::INetworkMessageReceiver, public Engine::Watched {
 public:
  struct Seat {
    Id Player = 0;
    std::string Token;
    /// Of the search that led here.
    std::string ConnectId;
    Dic Fighter;
  };

  struct Report {
    ByTeam<int> Flags;
    /// In the form in which replays are stored.
    std::string Turns;
    Dic Course;
  };

  /// Books a battle that has ended, and gives each team's result.
  using Judge = std::function<ByTeam<Dic>(const HostedMatch&, const Report&)>;

  enum class State : int {
    Gathering,
    Playing,
    /// The battle has ended here, and the players' last steps are waited for.
    Ending,
    /// Whoever comes back now is told the result.
    Lingering,
    Gone
  };

  /// The room has the match's id for its name, and closes with this object.
  HostedMatch(const GameData& game, Engine::Room& room, ByTeam<Seat> seats, Judge judge);

  void Update(std::int64_t milliseconds);

  /// Hears what a player was refused while the battle ran, and why. May be empty.
  std::function<void(Id player, const char* why)> OnRefused;

  State GetState() const { return _state; }
  std::string GetId() const { return _transport.GetId(); }
  const ByTeam<Seat>& GetSeats() const { return _seats; }
  /// Null until both players are ready.
  Referee* GetReferee() const { return _referee.get(); }
  /// Whether it is that player who keeps the match from beginning.
  bool IsMissing(std::size_t team) const;

  void OnMessageReceived(const Quarrow::Network::NetworkMessageData& data,
                         Quarrow::IO::IReader& reader) override;

 private:
  using Host = Quarrow::Lockstep::LockstepNetworkServer;
  using Bytes = std::vector<std::uint8_t>;

  /// A connection to the room.
  struct Visitor {
    std::uint8_t ClientId = 0;
    /// Whose token it has shown.
    std::optional<std::size_t> Team;
    /// False while an earlier connection of that player stands.
    bool IsSeated = false;
    /// Knows that the player is here on another device.
    bool IsTurnedAway = false;
    int MillisecondsStanding = 0;
    /// The time for which it has used up what it may say.
    int MillisecondsSpoken = 0;
  };
  /// An order that the simulation hasn't come to yet.
  struct Expense {
    Referee::Order Order;
    int Turn;
  };

  void Step(int milliseconds);
  void Enter(State state);

  /// When both players are ready.
  void MakeBattle();

  void OnVisitorCame(std::uint8_t clientId);
  void OnVisitorLeft(std::uint8_t clientId);
  /// Whether each player is there, or somebody who may turn out to be the missing one.
  bool IsComplete() const;
  void ShowOutStrangers(int milliseconds);
  /// Gives each free place to the first who has shown its token.
  void FillSeats();
  /// Null while the player isn't there.
  const Visitor* FindPlayer(std::size_t team) const;

  /// Keeps the token that the message shows, if it shows one. Throws where the message can't be read.
  void ReadToken(Visitor& visitor, std::uint8_t messageType, const Bytes& body);
  void Refuse(const Visitor& visitor, const char* why) const;
  /// Whether the command is the player's own and its side can pay for it, which it then has.
  bool Charge(const Visitor& player, const Bytes& command);
  void TellOpponent(const Visitor& player, const Bytes& body);
  /// To a player whose connection was lost when the battle ended. False while there is none to tell.
  bool TellResult(const Visitor& player, const Bytes& body);
  void OnFinished(Host::Results& results, AttrDic& customData);

  const GameData& _game;
  ByTeam<Seat> _seats;
  Engine::Ref<Engine::Room> _room;
  std::vector<Visitor> _visitors;
  std::vector<Expense> _expenses;
  Judge _judge;
  Quarrow::Lockstep::LockstepCommandFactory _commands;
  /// It takes most of a match's memory, and many matches never begin.
  std::unique_ptr<Referee> _referee;
  Quarrow::Network::HostedRoomServer _transport;
  Host _host;
  ByTeam<Dic> _results;
  State _state = State::Gathering;
  int _millisecondsInState = 0;
  /// Before the start, with a player missing in the room.
  int _millisecondsIncomplete = 0;
};

}  // namespace Server
