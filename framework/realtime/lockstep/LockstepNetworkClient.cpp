#include "framework/realtime/lockstep/LockstepNetworkClient.h"

#include <limits>

#include "framework/attributes/AttrDic.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/realtime/transport/NetworkStats.h"

namespace Quarrow::Lockstep {
namespace {

using Attributes::AttrDic;

using Entries = std::initializer_list<std::pair<const char*, int>>;

constexpr char kBattleUniqueIDKey[] = "unique_id";

}  // namespace

LockstepNetworkClient::LockstepNetworkClient(Network::INetworkClient& client, LockstepClient& clientLockstep,
                                             const LockstepCommandFactory& factory)
    : _network(&client),
      _commandFactory(factory),
      _lockstep(&clientLockstep),
      _cushion(clientLockstep),
      _playerId(Utils::RandomUtils::GenerateSecurityToken()) {
  client.RegisterReceiver(this);
  client.AddDelegate(this);
  clientLockstep.CommandAdded.Add({this, &LockstepNetworkClient::OnCommandAdded});
  clientLockstep.LockstepClientStarts.Add({this, &LockstepNetworkClient::OnLockstepStarts});
}

LockstepNetworkClient::~LockstepNetworkClient() = default;

void LockstepNetworkClient::Dispose() {
  if (_network) {
    _network->RegisterReceiver(nullptr);
    _network->RemoveDelegate(this);
  }
  _cushion.reset();
  if (!_lockstep) return;
  _lockstep->CommandAdded.Remove({this, &LockstepNetworkClient::OnCommandAdded});
  _lockstep->LockstepClientStarts.Remove({this, &LockstepNetworkClient::OnLockstepStarts});
}

bool LockstepNetworkClient::IsFromHost(const NetworkMessageData& data) const {
  // Within one process a message from the host still names its addressee.
  return data.ClientId == 0 || data.ClientId == _network->GetClientId();
}

void LockstepNetworkClient::OnMessageReceived(const NetworkMessageData& data, IO::IReader& reader) {
  using namespace LockstepMsgType;
  switch (data.MessageType) {
    case Turn:
    case EmptyTurns:
    case ClientSetup:
    case ClientStart:
    case ClientEnd:
    case ClientConnectionStatus:
    case MatchIsOver:
      // The opponent could forge the battle.
      if (!IsFromHost(data)) return;
  }
  switch (data.MessageType) {
    case Turn:
      return ReceiveTurn(reader);
    case EmptyTurns:
      return _lockstep->AddConfirmedEmptyTurns(IO::Read<EmptyTurnsMessage>(reader));
    case ClientSetup:
      return ReceiveSetup(reader);
    case ClientStart:
      return ReceiveStart(reader);
    case ClientEnd:
      return ReceiveEnd(reader);
    default:
      if (_receiver) _receiver->OnMessageReceived(data, reader);
  }
}

void LockstepNetworkClient::ReceiveTurn(IO::IReader& reader) {
  ClientTurnData turn;
  try {
    turn.Deserialize(_commandFactory, reader);
  } catch (...) {
    // Unreadable for all players alike. Its number is used up, or the turns after it would come too early.
    _lockstep->AddConfirmedTurn();
    throw;
  }
  _lockstep->AddConfirmedTurn(std::move(turn));
}

void LockstepNetworkClient::ReceiveSetup(IO::IReader& reader) {
  const auto setup = IO::Read<ClientSetupMessage>(reader);
  if (!setup.Config.IsValid())
    return OnNetworkError(Error("The host asks for a battle that can't run", setup.Config.ToString()));
  _clientSetupReceived = true;
  _lockstep->SetConfig(setup.Config);
  _lockstep->SetGameParams(setup.GameParams);
  TrySendPlayerReady();
}

void LockstepNetworkClient::ReceiveStart(IO::IReader& reader) {
  auto start = IO::Read<ClientStartMessage>(reader);
  _playerIds = std::move(start.PlayerIds);
  const auto own = std::find(_playerIds.begin(), _playerIds.end(), _playerId);
  SetPlayerNumber(own == _playerIds.end() ? std::uint8_t{255}
                                          : static_cast<std::uint8_t>(own - _playerIds.begin()));
  using Limits = std::numeric_limits<int>;
  const std::int64_t time = std::int64_t{start.StartTime} + _network->GetDelay(start.ServerTimestamp);
  const auto startTime = static_cast<int>(std::clamp<std::int64_t>(time, Limits::min(), Limits::max()));
  _lockstep->Start(startTime);
  StartScheduled(startTime);
}

void LockstepNetworkClient::ReceiveEnd(IO::IReader& reader) {
  SendNetworkStats();
  const auto end = IO::Read<AttrMessage>(reader);
  // The battle comes to its end before its result is told, also where it runs behind. The owner may end the
  // match on the way, and this object with it.
  const Engine::Ref<LockstepNetworkClient> self = this;
  if (_lockstep) _lockstep->Finish();
  if (self) EndReceived(end.Data);
}

void LockstepNetworkClient::OnCommandAdded(const ClientCommandData& command) {
  const auto message = _network->CreateMessage({.MessageType = LockstepMsgType::Command});
  command.Serialize(_commandFactory, message->GetWriter());
  message->Send();
}

void LockstepNetworkClient::SendPlayerReady() {
  _sendPlayerReadyPending = true;
  TrySendPlayerReady();
}

void LockstepNetworkClient::TrySendPlayerReady() {
  if (!_network->IsConnected() || !_clientSetupReceived || !_sendPlayerReadyPending) return;
  _sendPlayerReadyPending = false;
  SendMessage(*_network, {.MessageType = LockstepMsgType::PlayerReady},
              PlayerReadyMessage(_playerId, std::max(_finishedTurn, _lockstep->GetLastConfirmedTurnNumber()),
                                 _clientVersion));
  PlayerReadySent();
}

void LockstepNetworkClient::SendPlayerFinish(const std::shared_ptr<Attr>& data) {
  if (!_lockstep->IsRunning()) return;
  _finishedTurn = _lockstep->GetLastConfirmedTurnNumber();
  SendMessage(*_network, {.MessageType = LockstepMsgType::PlayerFinish}, AttrMessage(data));
  PlayerFinishSent(data);
}

void LockstepNetworkClient::OnLockstepStarts(bool reconnect) {
  if (!_sendTrack) return;
  auto battle = Engine::Make<AttrDic>();
  battle->SetValue(kBattleUniqueIDKey, _matchId);
  battle->SetValue("reconnect", reconnect);
  SendBattleTrack("battle.start_lockstep", battle);
}

void LockstepNetworkClient::SendNetworkStats() {
  const auto* stats = dynamic_cast<Network::NetworkStatsClient*>(_network.Get());
  if (!stats || !_sendTrack) return;
  const auto send = [this](const char* eventName, Entries entries) {
    auto battle = Engine::Make<AttrDic>();
    battle->SetValue(kBattleUniqueIDKey, _matchId);
    for (const auto& [key, value] : entries) battle->SetValue(key, value);
    SendBattleTrack(eventName, battle);
  };
  send("battle.end_lag_info", {{"min_lag", stats->GetLowestLatency()},
                               {"max_lag", stats->GetHighestLatency()},
                               {"average_lag", stats->GetAverageLatency()}});
  send("battle.end_bandwidth_info", {{"download", stats->GetDownloadBandwith()},
                                     {"upload", stats->GetUploadBandwith()},
                                     {"battle_time", _lockstep->GetUpdateTime()}});
  send("battle.end_buffer_info", {{"min_turn_buffer", _lockstep->GetLowestTurnBuffer()},
                                  {"max_turn_buffer", _lockstep->GetHighestTurnBuffer()},
                                  {"average_turn_buffer", _lockstep->GetAverageTurnBuffer()}});
  send("battle.end_disconnects",
       {{"disconnects", _lockstep->GetDisconnects()}, {"disconnect_time", _lockstep->GetDisconnectTime()}});
}

void LockstepNetworkClient::SendBattleTrack(const std::string& eventName,
                                            const std::shared_ptr<AttrDic>& battle) {
  if (!_sendTrack) return;
  auto data = Engine::Make<AttrDic>();
  data->SetValue("user_id", _userId);
  data->Set("battle", battle);
  _sendTrack(eventName, data, {});
}

}  // namespace Quarrow::Lockstep
