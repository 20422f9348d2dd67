#include <algorithm>

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/core/TimeUtils.h"
#include "framework/realtime/lockstep/LockstepMessages.h"
#include "framework/realtime/lockstep/LockstepNetworkServer.h"

/// The course of a match: how it begins and ends.
namespace Quarrow::Lockstep {
namespace {

using Attributes::AttrDic;
using ServerEvents::MetricType;

constexpr char kUniqueIdKey[] = "unique_id";
constexpr char kVersionKey[] = "ver";
constexpr char kVersion[] = "1.0.10";

bool HasExpired(const std::optional<Utils::DateTime>& start, int seconds) {
  return start && Utils::TimeUtils::GetDeviceNow() - *start >= std::chrono::seconds(seconds);
}

}  // namespace

void LockstepNetworkServer::Update() {
  _serverLockstep.Update();
  CheckPlayersConnectedTimeout();
  CheckBattleEndTimeout();
}

// ---- the start ----

void LockstepNetworkServer::CheckAllPlayersReady() {
  if (_phase != Phase::GatheringPlayers) return;
  const bool isEverybodyConnected = _clientCount == GetMaxPlayers();
  const bool hasWaited =
      HasExpired(_playersConnectedTimeOut, _serverConfig.BattleStartWithoutAllPlayersTimeout);
  if (GetReadyPlayerCount() == GetMaxPlayers() ||
      (_serverConfig.AllowBattleStartWithOnePlayerReady && (isEverybodyConnected || hasWaited))) {
    StartLockstep();
  } else if (_serverConfig.AllowBattleStartWithOnePlayerConnected && !isEverybodyConnected) {
    _playersConnectedTimeOut = Utils::TimeUtils::GetDeviceNow();
  }
}

void LockstepNetworkServer::CheckPlayersConnectedTimeout() {
  if (_phase != Phase::GatheringPlayers || !_playersConnectedTimeOut) return;
  if (_clientCount != GetMaxPlayers() &&
      !(_serverConfig.AllowBattleStartWithOnePlayerConnected &&
        HasExpired(_playersConnectedTimeOut, _serverConfig.BattleStartWithoutAllPlayersTimeout)))
    return;
  CheckAllPlayersReady();
  _playersConnectedTimeOut.reset();
  OnCustomEvent(CustomEvent::TimedOutWithoutAllPlayers, nullptr);
}

void LockstepNetworkServer::StartLockstep() {
  if (_phase != Phase::GatheringPlayers) return;
  _changedState(ServerState::Started);
  BeforeMatchStarts();
  const std::vector<std::string> tokens = GetPlayerIds();
  if (!_matchmaking || !_matchmaking->IsEnabled() || tokens.empty() || GetMatchId().empty())
    return DoStartLockstep();
  auto versions = Engine::Make<AttrDic>();
  for (const std::string& token : tokens) {
    const ClientData* client = FindClientByPlayerId(token);
    if (client && !client->Version.empty()) versions->SetValue(token, client->Version);
  }
  _phase = Phase::AwaitingInfo;
  _matchmaking->SetClientsVersions(versions);
  _matchmaking->LoadInfo(GetMatchId());
}

void LockstepNetworkServer::OnMatchInfoReceived(const std::vector<std::uint8_t>& matchInfo) {
  if (_phase == Phase::Running || _phase == Phase::Ended) return;
  // Information that can't be read leaves the start to be tried again.
  _phase = Phase::GatheringPlayers;
  const std::shared_ptr<Attr> document = Attributes::JsonAttrParser().Parse(matchInfo);
  if (!document || !document->IsDic()) throw Engine::FormatError("The match information is no JSON object");
  const std::shared_ptr<AttrDic> info = document->AsDic();
  for (int i = 1; i <= GetMaxPlayers(); ++i) {
    const std::string number = std::to_string(i);
    const std::string tokenKey = "player" + number + "_token";
    const std::string playerKey = "player_" + number;
    if (!info->ContainsKey(tokenKey)) {
      OnCustomEvent(CustomEvent::MissingPlayerToken, nullptr);
      continue;
    }
    ClientData* client = FindOrRegister(info->Get<std::string>(tokenKey));
    if (!client || !info->ContainsKey(playerKey)) continue;
    const std::shared_ptr<Attr> player = info->Get(playerKey);
    if (player) client->PlayerId = player->AsDic()->Get<std::int64_t>("id");
  }
  MatchStarted(matchInfo, info);
  DoStartLockstep();
}

void LockstepNetworkServer::DoStartLockstep() {
  _phase = Phase::Running;
  _changedState(ServerState::Running);
  _clientEndedBeforeSimulation = false;
  _serverLockstep.Start(_serverConfig.ClientSimulationDelay - _serverConfig.ClientStartDelay);
  if (_sendMetric) _sendMetric({.Type = MetricType::Counter, .Stat = MatchStartMetricName, .Value = 1});
  if (_sendTrack) {
    auto data = Engine::Make<AttrDic>();
    data->SetValue(kVersionKey, kVersion);
    data->SetValue(kUniqueIdKey, GetMatchId());
    data->Set("lockstep_server_config", _serverConfig.ToAttr());
    data->Set("lockstep_config", GetConfig().ToAttr());
    _sendTrack(MatchStartMetricName, data, {});
  }
  for (std::size_t i = 0; i < _clients.size(); ++i) {
    if (_clients[i].Ready) SendStart(_clients[i]);
  }
  if (_localClient) _localClient->Start(GetClientUpdateTime());
}

// ---- the end ----

void LockstepNetworkServer::CheckAllPlayersEnded() {
  if (GetFinishedPlayerCount() == 0 || _phase != Phase::Running) return;
  if (!_hasBattleEnded) {
    OnCustomEvent(CustomEvent::HasBattleEndedFuncIsNull, nullptr);
  } else if (HasBattleEnded()) {
    EndLockstep();
  } else {
    _clientEndedBeforeSimulation = true;
  }
}

void LockstepNetworkServer::SimulationEnded() {
  if (_phase == Phase::Ended) return;
  if (_clientCount != 0 && GetFinishedPlayerCount() < GetReadyPlayerCount()) {
    _battleEndTimeOut = Utils::TimeUtils::GetDeviceNow();
  } else {
    EndLockstep();
  }
}

void LockstepNetworkServer::CheckBattleEndTimeout() {
  if (_phase != Phase::Running ||
      !HasExpired(_battleEndTimeOut, _serverConfig.BattleEndedWithoutConfirmationTimeout))
    return;
  if (_clientEndedBeforeSimulation) {
    auto data = Engine::Make<AttrDic>();
    data->SetValue("turn_number", GetCurrentTurnNumber());
    for (const ClientData& client : _clients)
      data->SetValue("player" + std::to_string(client.PlayerNumber) + "_finished",
                     HasClientFinished(&client));
    data->SetValue("detail", "The wait for the players' results expired");
    OnCustomEvent(CustomEvent::PlayerSaidGameEnded, data);
  } else {
    OnCustomEvent(CustomEvent::TimedOutAfterPlayerSaidGameWasOver, nullptr);
  }
  EndLockstep();
}

void LockstepNetworkServer::EndLockstep() {
  _phase = Phase::Ended;
  _serverLockstep.Stop();
  _battleEndTimeOut.reset();
  _playersConnectedTimeOut.reset();
  Results reported;
  for (const auto& [number, result] : _playerResults) reported[number] = result ? result->Clone() : nullptr;

  const auto customData = Engine::Make<AttrDic>();
  MatchFinished(_playerResults, *customData);

  // The first result that is missing or differs decides.
  const auto changed = std::find_if(reported.begin(), reported.end(), [this](const auto& entry) {
    const auto present = _playerResults.find(entry.first);
    return present == _playerResults.end() || !Attr::Equals(present->second, entry.second);
  });
  const bool isCorrected = changed != reported.end() && _playerResults.contains(changed->first);
  const std::shared_ptr<AttrDic> results = GetResultsByToken(_playerResults);
  ReportEnd(isCorrected, reported, results);

  if (!_matchmaking || !_matchmaking->IsEnabled()) {
    SendResults(*results);
  } else if (_clients.empty()) {
    OnCustomEvent(CustomEvent::MatchHadNoClients, nullptr);
  } else if (results->GetCount() == 0 || customData->GetCount() == 0) {
    OnCustomEvent(CustomEvent::BattleEndDataIsEmpty, nullptr);
  } else {
    _matchmaking->NotifyResults(GetMatchId(), results, customData);
  }
}

std::shared_ptr<AttrDic> LockstepNetworkServer::GetResultsByToken(const Results& results) const {
  auto byToken = Engine::Make<AttrDic>();
  for (const auto& [number, result] : results) {
    const std::string token = FindPlayerId(number);
    if (!token.empty()) byToken->Set(token, result);
  }
  return byToken;
}

void LockstepNetworkServer::ReportEnd(bool isCorrected, const Results& reported,
                                      const std::shared_ptr<AttrDic>& results) {
  const std::string name = isCorrected ? MatchEndCorrectedMetricName : MatchEndMetricName;
  if (_sendMetric) _sendMetric({.Type = MetricType::Counter, .Stat = name, .Value = 1});
  if (!_sendTrack) return;
  auto data = Engine::Make<AttrDic>();
  data->SetValue(kUniqueIdKey, GetMatchId());
  data->SetValue(kVersionKey, kVersion);
  data->Set("match_result", GetResultsByToken(reported));
  if (isCorrected) data->Set("match_result_corrected", results);
  _sendTrack(name, data, {});
}

void LockstepNetworkServer::OnResultsReceived(const std::shared_ptr<AttrDic>& results) {
  SendResults(*Engine::Require(results));
}

void LockstepNetworkServer::SendResults(const AttrDic& results) {
  for (std::size_t i = 0; i < _clients.size(); ++i) {
    const ClientData& client = _clients[i];
    if (client.IsConnected && results.ContainsKey(client.PlayerToken))
      Send(LockstepMsgType::ClientEnd, client.ClientId, AttrMessage(results.Get(client.PlayerToken)));
  }
}

void LockstepNetworkServer::OnError(const Error& error) {
  if (_phase == Phase::AwaitingInfo) _phase = Phase::GatheringPlayers;
  ErrorProduced(Error(MatchmakingErrorCode, "Matchmaking: " + error.Msg, error.Detail));
}

void LockstepNetworkServer::Fail(const Error& error) {
  _server->Fail(error);
  Stop();
}

void LockstepNetworkServer::Stop() {
  if (_phase == Phase::Running) EndLockstep();
  _localClientData.Ready = false;
}

}  // namespace Quarrow::Lockstep
