#include "server/matches/HostedMatch.h"

#include "engine/net/rooms/Room.h"
#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/io/SystemBinaryWriter.h"
#include "framework/realtime/lockstep/LockstepClient.h"
#include "framework/realtime/lockstep/LockstepMessages.h"
#include "game/battle/net/BattleCommands.h"
#include "game/battle/net/BattleMessages.h"

namespace Server {
namespace {

namespace Lockstep = Quarrow::Lockstep;
using namespace Game::Network::Commands;
using Game::Network::Messages::EndBattleMessage;
using Quarrow::IO::SystemBinaryReader;
using Quarrow::Network::NetworkMessageData;

// Milliseconds.
constexpr int kLongestGathering = 45'000;
/// Players enter the room before their arenas load: whoever is missing for so long won't come.
constexpr int kLongestAbsence = 25'000;
constexpr int kLongestEnding = 5'000;
/// For as long do clients try to come back.
constexpr int kLingering = 80'000;

/// No value for a command that is none of these.
template <class... Commands>
std::optional<std::size_t> FindActingTeam(const Lockstep::ILockstepCommand* command) {
  std::optional<std::size_t> team;
  const auto look = [&](const auto* known) {
    if (known) team = known->TeamIdx;
  };
  (look(dynamic_cast<const Commands*>(command)), ...);
  return team;
}

}  // namespace

HostedMatch::HostedMatch(const GameData& game, Engine::Room& room, ByTeam<Seat> seats, Judge judge)
    : _seats(std::move(seats)),
      _judge(std::move(judge)),
      _referee(game, room.GetName(), {_seats[0].Fighter, _seats[1].Fighter}),
      _transport(room),
      _host(_transport, nullptr, nullptr) {
  RegisterBattleCommands(_commands);
  _host.SetConfig(_referee.GetClient().GetConfig());
  _host.RegisterLocalClient(_referee.GetClient(), _commands);
  _host.SetHasBattleEnded({this, [this] { return _referee.HasEnded(); }});
  _host.MatchFinished.Add({this, &HostedMatch::OnFinished});
  // A command that fails here fails for both players alike, and the battle goes on.
  _host.CommandFailed.Add({this, [](const Quarrow::Base::Error&, std::uint8_t) {}});
  // Messages reach the host through this object.
  _transport.RegisterReceiver(this);
  _transport.Start();
}

void HostedMatch::Update(std::int64_t milliseconds) {
  // Turn by turn, so that a leap of the clock ends the match where it would have ended anyway.
  const int turn = _host.GetConfig().CommandStepDuration;
  for (; milliseconds > 0 && _state != State::Gone; milliseconds -= turn)
    Step(static_cast<int>(std::min<std::int64_t>(milliseconds, turn)));
}

void HostedMatch::Step(int milliseconds) {
  _millisecondsInState += milliseconds;
  _host.Update(milliseconds);
  switch (_state) {
    case State::Gathering:
      if (_host.GetPhase() == Host::Phase::Running) return Enter(State::Playing);
      _millisecondsIncomplete = _host.IsFull() ? 0 : _millisecondsIncomplete + milliseconds;
      if (_millisecondsIncomplete >= kLongestAbsence || _millisecondsInState >= kLongestGathering)
        Enter(State::Gone);
      return;
    case State::Playing:
      if (!_referee.HasEnded()) return;
      Enter(State::Ending);
      return _host.SimulationEnded();
    case State::Ending:
      if (_millisecondsInState >= kLongestEnding) _host.Stop();
      return;
    case State::Lingering:
      if (_millisecondsInState >= kLingering) Enter(State::Gone);
      return;
    case State::Gone:
      return;
  }
}

void HostedMatch::Enter(State state) {
  _state = state;
  _millisecondsInState = 0;
}

void HostedMatch::OnMessageReceived(const NetworkMessageData& data, Quarrow::IO::IReader& reader) {
  const std::vector<std::uint8_t> body = reader.ReadBytes(data.MessageLength);
  if (!IsAllowed(data, body)) return;
  if (data.MessageType == EndBattleMessage::MessageType) return TellOpponent(data, body);
  // Whoever comes back repeats it every second, until the result is there.
  if (data.MessageType == Lockstep::LockstepMsgType::PlayerReady &&
      (_state == State::Ending || TellResult(data.ClientId, body)))
    return;
  SystemBinaryReader again(body);
  _host.OnMessageReceived(data, again);
}

std::optional<std::size_t> HostedMatch::FindTeam(std::uint8_t clientId) const {
  const Host::ClientData* client = _host.FindClientByClientId(clientId);
  if (!client) return std::nullopt;
  return client->PlayerToken == _seats[0].Token ? 0 : 1;
}

bool HostedMatch::IsAllowed(const NetworkMessageData& data, const std::vector<std::uint8_t>& body) const {
  const auto team = FindTeam(data.ClientId);
  SystemBinaryReader reader(body);
  try {
    if (data.MessageType == Lockstep::LockstepMsgType::PlayerReady)
      return FindBy(_seats, &Seat::Token, Quarrow::IO::Read<Lockstep::PlayerReadyMessage>(reader).PlayerId);
    if (!team || data.MessageType != Lockstep::LockstepMsgType::Command) return team.has_value();
    const auto command =
        Quarrow::IO::Read<Lockstep::ServerCommandData>(reader).ToClient(_commands).GetCommand();
    return team == FindActingTeam<AddCardToMapCommand, AddSpellCardToMapCommand, ActivateDefenseCommand,
                                  AddEmoteCommand>(command.get());
  } catch (const std::exception&) {
    return false;
  }
}

void HostedMatch::TellOpponent(const NetworkMessageData& data, const std::vector<std::uint8_t>& body) {
  const Host::ClientData* opponent = _host.FindClientByPlayerId(_seats[1 - *FindTeam(data.ClientId)].Token);
  if (opponent && opponent->IsConnected)
    Quarrow::Network::SendMessage(_transport,
                                  {.MessageType = data.MessageType, .ClientId = opponent->ClientId}, body);
}

bool HostedMatch::TellResult(std::uint8_t clientId, const std::vector<std::uint8_t>& body) {
  SystemBinaryReader reader(body);
  const auto ready = Quarrow::IO::Read<Lockstep::PlayerReadyMessage>(reader);
  const Dic& result = _results[ready.PlayerId == _seats[0].Token ? 0 : 1];
  // A game that was started anew hasn't seen a turn, and learns of the result from its login.
  if (!result || ready.CurrentTurn == 0) return false;
  Quarrow::Network::SendMessage(_transport,
                                {.MessageType = Lockstep::LockstepMsgType::ClientEnd, .ClientId = clientId},
                                Lockstep::AttrMessage(result));
  return true;
}

void HostedMatch::OnFinished(Host::Results& results, AttrDic&) {
  Enter(State::Lingering);
  results.clear();
  if (!_referee.HasEnded()) return;

  const ByTeam<const Host::ClientData*> clients{_host.FindClientByPlayerId(_seats[0].Token),
                                                _host.FindClientByPlayerId(_seats[1].Token)};
  Quarrow::IO::SystemBinaryWriter turns;
  _host.SerializeConfirmedTurns(_commands, turns);
  _results = _judge(*this, {_referee.GetFlags(), {turns.GetBytes().begin(), turns.GetBytes().end()}});
  for (const std::size_t team : {0u, 1u}) results[clients[team]->PlayerNumber] = _results[team];
}

}  // namespace Server
