#include "server/matches/HostedMatch.h"

#include "engine/net/rooms/Room.h"
#include "engine/net/udp/UdpHost.h"
#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/io/SystemBinaryWriter.h"
#include "framework/realtime/lockstep/LockstepClient.h"
#include "framework/realtime/lockstep/LockstepMessages.h"
#include "framework/realtime/rooms/RoomMessages.h"
#include "game/battle/net/BattleCommands.h"
#include "game/battle/net/BattleMessages.h"
#include "game/battle/net/LockstepCommandsController.h"

namespace Server {
namespace {

namespace Lockstep = Quarrow::Lockstep;
using namespace Game::Network::Commands;
using Game::DeterministicBattle::Commands::LockstepCommandsController;
using Game::Network::Messages::EndBattleMessage;
using Game::Network::Messages::kPlayedElsewhere;
using Game::Network::Messages::PlayerTokenMessage;
using Quarrow::IO::SystemBinaryReader;
using Quarrow::Network::NetworkMessageData;

// Milliseconds.
constexpr int kLongestGathering = 45'000;
/// Players enter the room before their arenas load: whoever is missing for so long won't come.
constexpr int kLongestAbsence = 25'000;
constexpr int kLongestEnding = 6'000;
/// For as long do clients try to come back.
constexpr int kLingering = 80'000;
/// After which a stranger has to go while the battle runs. A connection that was lost has ended by then, also
/// that of a player who comes back, and one that lives has brought the player's token, however bad the line.
constexpr int kLongestStanding = Engine::UdpHost::kTimeoutMillis + 2000;
constexpr int kFarewell = 2000;
/// The room has places for some more, so that it is never full.
constexpr std::size_t kMostVisitors = 200;
/// A player says less, since a card costs mana. What a bad line holds back arrives at once: all cards that
/// the mana was enough for, between emotes that cost nothing.
constexpr int kMessageInterval = 250;
constexpr int kMostMessagesAtOnce = 40;

}  // namespace

HostedMatch::HostedMatch(const GameData& game, Engine::Room& room, ByTeam<Seat> seats, Judge judge)
    : _game(game),
      _seats(std::move(seats)),
      _room(&room),
      _judge(std::move(judge)),
      _transport(room),
      _host(_transport, nullptr, nullptr) {
  RegisterBattleCommands(_commands);
  Lockstep::LockstepConfig config;
  config.SimulationStepDuration = LockstepCommandsController::kSimulationStepDuration;
  config.CommandStepDuration = LockstepCommandsController::kCommandStepDuration;
  _host.SetConfig(config);
  _host.BeforeMatchStarts.Add({this, &HostedMatch::MakeBattle});
  _host.SetHasBattleEnded({this, [this] { return _referee && _referee->HasEnded(); }});
  _host.MatchFinished.Add({this, &HostedMatch::OnFinished});
  _host.OnClientConnectedEvent.Add({this, &HostedMatch::OnVisitorCame});
  _host.OnClientDisconnectedEvent.Add({this, &HostedMatch::OnVisitorLeft});
  // A command that fails here fails for both players alike, and the battle goes on.
  _host.CommandFailed.Add({this, [](const Quarrow::Base::Error&, std::uint8_t) {}});
  // Messages reach the host through this object.
  _transport.RegisterReceiver(this);
  _transport.Start();
}

void HostedMatch::MakeBattle() {
  _referee = std::make_unique<Referee>(_game, GetId(), ByTeam<Dic>{_seats[0].Fighter, _seats[1].Fighter});
  _host.RegisterLocalClient(_referee->GetClient(), _commands);
}

void HostedMatch::Update(std::int64_t milliseconds) {
  // Turn by turn, so that a leap of the clock ends the match where it would have ended anyway.
  const int turn = _host.GetConfig().CommandStepDuration;
  for (; milliseconds > 0 && _state != State::Gone; milliseconds -= turn)
    Step(static_cast<int>(std::min<std::int64_t>(milliseconds, turn)));
}

void HostedMatch::Step(int milliseconds) {
  _millisecondsInState += milliseconds;
  ShowOutStrangers(milliseconds);
  _host.Update(milliseconds);
  // Messages may come before any more time has passed, and know of the turn that has just closed.
  if (_referee) _referee->GetClient().Update(0);
  switch (_state) {
    case State::Gathering:
      if (_host.GetPhase() == Host::Phase::Running) {
        // The battle here waits for the turn that is open. So it is never behind that of a player, whose
        // clock may be ahead, and stands where the next command will find it.
        _referee->GetClient().Start(_host.GetUpdateTime() + _host.GetConfig().CommandStepDuration);
        return Enter(State::Playing);
      }
      _millisecondsIncomplete = IsComplete() ? 0 : _millisecondsIncomplete + milliseconds;
      if (_millisecondsIncomplete >= kLongestAbsence || _millisecondsInState >= kLongestGathering)
        Enter(State::Gone);
      return;
    case State::Playing:
      if (!_referee->HasEnded()) return;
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

// ---- who is there ----

void HostedMatch::OnVisitorCame(std::uint8_t clientId) {
  if (_visitors.size() >= kMostVisitors) {
    std::vector<int> dispensable;
    ByTeam<bool> isWaiting{};
    for (const Visitor& visitor : std::views::reverse(_visitors)) {
      // The latest with a player's token may be that player, who waits for the lost connection to end.
      const bool isPlayer =
          visitor.IsSeated || (visitor.Team && !std::exchange(isWaiting[*visitor.Team], true));
      if (!isPlayer) dispensable.push_back(visitor.ClientId);
    }
    _room->DismissOneOf(dispensable);
  }
  _visitors.push_back({clientId});
}

void HostedMatch::OnVisitorLeft(std::uint8_t clientId) {
  EraseBy(_visitors, &Visitor::ClientId, clientId);
  FillSeats();
}

bool HostedMatch::IsComplete() const {
  const auto strangers =
      std::ranges::count_if(_visitors, [](const Visitor& visitor) { return !visitor.Team; });
  return strangers + (FindPlayer(0) ? 1 : 0) + (FindPlayer(1) ? 1 : 0) >= 2;
}

void HostedMatch::ShowOutStrangers(int milliseconds) {
  std::vector<std::uint8_t> strangers;
  for (Visitor& visitor : _visitors) {
    visitor.MillisecondsSpoken = std::max(visitor.MillisecondsSpoken - milliseconds, 0);
    if (visitor.IsSeated) continue;
    // An older client shows the token only when its arena has loaded.
    if (!visitor.Team && _state == State::Gathering) continue;
    visitor.MillisecondsStanding += milliseconds;
    if (visitor.MillisecondsStanding < kLongestStanding) continue;
    if (visitor.Team && !std::exchange(visitor.IsTurnedAway, true)) {
      // The player's client leaves by itself when it has heard that.
      visitor.MillisecondsStanding -= kFarewell;
      const Quarrow::Base::Error reason(kPlayedElsewhere, "The player is here on another device.");
      _room->RaiseEvent(Quarrow::Network::PhotonMsgType::Fail, reason.ToString(),
                        {.TargetActors = {visitor.ClientId}});
    } else {
      strangers.push_back(visitor.ClientId);
    }
  }
  for (const std::uint8_t clientId : strangers) _room->Dismiss(clientId);
}

void HostedMatch::FillSeats() {
  for (Visitor& visitor : _visitors) {
    if (visitor.Team && !FindPlayer(*visitor.Team)) visitor.IsSeated = true;
  }
}

const HostedMatch::Visitor* HostedMatch::FindPlayer(std::size_t team) const {
  const auto player = std::ranges::find_if(
      _visitors, [team](const Visitor& visitor) { return visitor.IsSeated && visitor.Team == team; });
  return player == _visitors.end() ? nullptr : &*player;
}

bool HostedMatch::IsMissing(std::size_t team) const {
  if (!FindPlayer(0) || !FindPlayer(1)) return !FindPlayer(team);
  const Host::ClientData* player = _host.FindClientByPlayerId(_seats[team].Token);
  return !player || !player->Ready;
}

// ---- what they say ----

void HostedMatch::OnMessageReceived(const NetworkMessageData& data, Quarrow::IO::IReader& reader) {
  Visitor* visitor = FindBy(_visitors, &Visitor::ClientId, data.ClientId);
  if (!visitor) return;
  if (visitor->MillisecondsSpoken >= kMostMessagesAtOnce * kMessageInterval)
    return Refuse(*visitor, "too many messages");
  visitor->MillisecondsSpoken += kMessageInterval;
  const Bytes body = reader.ReadBytes(data.MessageLength);
  try {
    ReadToken(*visitor, data.MessageType, body);
    if (!visitor->Team) return;
    // Whoever comes back repeats it every second, until the result is there.
    if (data.MessageType == Lockstep::LockstepMsgType::PlayerReady &&
        (_state == State::Ending || TellResult(*visitor, body)))
      return;
    if (!visitor->IsSeated) return;
    if (data.MessageType == EndBattleMessage::MessageType) return TellOpponent(*visitor, body);
    if (data.MessageType == Lockstep::LockstepMsgType::Command && !Charge(*visitor, body)) return;
    if (data.MessageType == Lockstep::LockstepMsgType::PlayerFinish) {
      // The host reads it again.
      SystemBinaryReader result(body);
      Quarrow::IO::Read<Lockstep::AttrMessage>(result);
    }
  } catch (const std::exception&) {
    // No player's client sends what can't be read.
    return Refuse(*visitor, "what can't be read");
  }
  SystemBinaryReader again(body);
  _host.OnMessageReceived(data, again);
}

void HostedMatch::ReadToken(Visitor& visitor, std::uint8_t messageType, const Bytes& body) {
  SystemBinaryReader reader(body);
  std::string token;
  if (messageType == PlayerTokenMessage::MessageType) {
    token = Quarrow::IO::Read<PlayerTokenMessage>(reader).Token;
  } else if (messageType == Lockstep::LockstepMsgType::PlayerReady) {
    token = Quarrow::IO::Read<Lockstep::PlayerReadyMessage>(reader).PlayerId;
  } else {
    return;
  }
  // The lockstep host knows players by what they call themselves.
  if (visitor.Team && token != _seats[*visitor.Team].Token)
    throw Engine::FormatError("A player shows one token");
  const Seat* seat = FindBy(_seats, &Seat::Token, token);
  if (!seat || visitor.Team) return;
  visitor.Team = static_cast<std::size_t>(seat - _seats.data());
  FillSeats();
}

void HostedMatch::Refuse(const Visitor& visitor, const char* why) const {
  if (OnRefused && visitor.Team && _state == State::Playing) OnRefused(_seats[*visitor.Team].Player, why);
}

bool HostedMatch::Charge(const Visitor& player, const Bytes& command) {
  if (_state != State::Playing) return false;
  SystemBinaryReader reader(command);
  const auto read = Quarrow::IO::Read<Lockstep::ServerCommandData>(reader).ToClient(_commands).GetCommand();
  const auto order = _referee->Describe(read.get());
  const auto refuse = [&](const char* why) {
    Refuse(player, why);
    return false;
  };
  if (!order || order->Team != player.Team) return refuse("a command of the other side");

  const int playedTurns = _referee->GetClient().GetCurrentTurnNumber();
  std::erase_if(_expenses, [playedTurns](const Expense& expense) { return expense.Turn < playedTurns; });
  int mana = _referee->GetMana(order->Team);
  int platforms = _referee->CountFreePlatforms(order->Team);
  bool isAgain = order->Slot && _referee->HasTower(order->Team, *order->Slot);
  for (const Expense& expense : _expenses) {
    if (expense.Order.Team != order->Team) continue;
    mana -= expense.Order.Cost;
    if (!expense.Order.Slot) continue;
    --platforms;
    isAgain |= expense.Order.Slot == order->Slot;
  }
  // While the first command was held up on its way here, the client offered this tower once more.
  if (isAgain) return false;
  if (order->Slot && platforms < 1) return refuse("a tower for a flag that stands");
  if (mana < order->Cost) return refuse("a card that its side can't pay");
  _expenses.push_back({*order, _host.GetCurrentTurnNumber()});
  return true;
}

void HostedMatch::TellOpponent(const Visitor& player, const Bytes& body) {
  SystemBinaryReader reader(body);
  const auto end = Quarrow::IO::Read<EndBattleMessage>(reader);
  if (const Visitor* opponent = FindPlayer(1 - *player.Team))
    Quarrow::Network::SendMessage(
        _transport, {.MessageType = EndBattleMessage::MessageType, .ClientId = opponent->ClientId}, end);
}

bool HostedMatch::TellResult(const Visitor& player, const Bytes& body) {
  SystemBinaryReader reader(body);
  const Dic& result = _results[*player.Team];
  // A game that was started anew hasn't seen a turn, and learns of the result from its login.
  if (!result || Quarrow::IO::Read<Lockstep::PlayerReadyMessage>(reader).CurrentTurn == 0) return false;
  Quarrow::Network::SendMessage(
      _transport, {.MessageType = Lockstep::LockstepMsgType::ClientEnd, .ClientId = player.ClientId},
      Lockstep::AttrMessage(result));
  return true;
}

void HostedMatch::OnFinished(Host::Results& results, AttrDic&) {
  Enter(State::Lingering);
  results.clear();
  if (!_referee->HasEnded()) return;

  const ByTeam<const Host::ClientData*> clients{_host.FindClientByPlayerId(_seats[0].Token),
                                                _host.FindClientByPlayerId(_seats[1].Token)};
  Quarrow::IO::SystemBinaryWriter turns;
  _host.SerializeConfirmedTurns(_commands, turns);
  _results = _judge(
      *this,
      {_referee->GetFlags(), {turns.GetBytes().begin(), turns.GetBytes().end()}, _referee->DescribeCourse()});
  for (const std::size_t team : {0u, 1u}) results[clients[team]->PlayerNumber] = _results[team];
}

}  // namespace Server
