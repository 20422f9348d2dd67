#pragma once

#include <functional>
#include <optional>

#include "framework/realtime/lockstep/LockstepCommandFactory.h"
#include "framework/realtime/lockstep/LockstepNetworkServer.h"
#include "framework/realtime/rooms/HostedRoomServer.h"
#include "server/matches/Referee.h"

namespace Server {

/// A match between two players in its room. It lets in nobody but them, relays their turns, plays the battle
/// along, and ends it by what it saw itself: what the players report counts for nothing.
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

  State GetState() const { return _state; }
  std::string GetId() const { return _transport.GetId(); }
  const ByTeam<Seat>& GetSeats() const { return _seats; }

  void OnMessageReceived(const Quarrow::Network::NetworkMessageData& data,
                         Quarrow::IO::IReader& reader) override;

 private:
  using Host = Quarrow::Lockstep::LockstepNetworkServer;

  void Step(int milliseconds);
  void Enter(State state);
  /// No value for a connection that hasn't shown a token.
  std::optional<std::size_t> FindTeam(std::uint8_t clientId) const;
  bool IsAllowed(const Quarrow::Network::NetworkMessageData& data,
                 const std::vector<std::uint8_t>& body) const;
  void TellOpponent(const Quarrow::Network::NetworkMessageData& data, const std::vector<std::uint8_t>& body);
  /// To a player whose connection was lost when the battle ended. False while there is none to tell.
  bool TellResult(std::uint8_t clientId, const std::vector<std::uint8_t>& body);
  void OnFinished(Host::Results& results, AttrDic& customData);

  ByTeam<Seat> _seats;
  Judge _judge;
  Quarrow::Lockstep::LockstepCommandFactory _commands;
  Referee _referee;
  Quarrow::Network::HostedRoomServer _transport;
  Host _host;
  ByTeam<Dic> _results;
  State _state = State::Gathering;
  int _millisecondsInState = 0;
  /// Before the start, with a player missing in the room.
  int _millisecondsIncomplete = 0;
};

}  // namespace Server
