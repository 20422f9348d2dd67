#include "game/battle/net/live/ClientController.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/core/platform/BackendEnvironment.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/text/Format.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/matchmaking/StoredMatchmaking.h"
#include "framework/realtime/rooms/PhotonNetworkClient.h"
#include "framework/realtime/transport/NetworkStats.h"
#include "game/battle/net/BattleMessages.h"
#include "game/battle/net/NetworkUtils.h"
#include "game/battle/net/live/BattleLogger.h"
#include "game/battle/sim/MapController.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace Game::Network::Controllers {

using namespace Quarrow::Lockstep;
using namespace Quarrow::Matchmaking;
using namespace ClientControllerErrorCode;
using DeterministicBattle::Utils::BattleLogger;
using Engine::Make;
using KT::ServiceLocator;
using Quarrow::Attributes::Attr;
using Quarrow::Utils::Format;
namespace Steps = KT::Events::MatchmakerSteps;
namespace ViewsManager = DeterministicBattle::View::DeterministicBattleViewsManager;

namespace {

constexpr int kPlayerReadyInterval = 1000;
/// A line on which no turn was late for so long counts as connected again.
constexpr int kSteadyInterval = 1000;

const KT::Common::Services::GlobalsModel& GetGlobals() {
  return ServiceLocator::GetGameData()->GetGlobals();
}

std::uint64_t GetUserId() {
  return Engine::Require(ServiceLocator::GetConnectionManager()->GetLoginData())->GetUserId();
}

std::string GetBackendUrl() {
  const auto container = ServiceLocator::GetContainer();
  const auto* backend = container ? Resolve<Quarrow::Base::IBackendEnvironment>(*container) : nullptr;
  return backend ? backend->GetUrl() : "";
}

void Track(const KT::Events::MatchmakerStep& step) {
  KT::Raise(KT::Events::MatckmakerStateChangedEvent(step));
}

void Cancel(std::shared_ptr<Quarrow::Utils::ScheduledAction>& timer) {
  if (timer) std::exchange(timer, nullptr)->Dispose();
}

/// A search that timed out may say whether the computer is to step in.
bool FallsBackOnComputer(const Quarrow::Base::Error& error) {
  constexpr char kKey[] = "ai_fallback";
  try {
    if (error.Code == MatchmakingClientErrorCode::Timeout) {
      const auto answer = Quarrow::Attributes::JsonAttrParser().ParseString(error.Msg)->AsDic();
      if (answer->Has(kKey)) return answer->Get<bool>(kKey);
    }
  } catch (const Engine::FormatError&) {
    // The message is plain words, and says nothing of it.
  }
  return GetGlobals().GetBool("ai_fallback_default", true);
}

}  // namespace

ClientController::ClientController(std::shared_ptr<LockstepClient> lockstep,
                                   Quarrow::Utils::IUpdateScheduler& updateScheduler,
                                   const LockstepCommandFactory& commandFactory, ConnectionState& state)
    : _lockstep(std::move(lockstep)),
      _updateScheduler(&updateScheduler),
      _commandFactory(commandFactory),
      _state(state),
      _match({this, &ClientController::OnMatchIsReady}, {this, &ClientController::OnBattleEnded}),
      _limits{.ConnectToRoom = GetGlobals().GetInt("ConnectToPhotonTimeoutTime", 0),
              .StartBattle = GetGlobals().GetInt("StartBattleTimeoutTime", 0),
              .Return = std::min(GetGlobals().GetInt("NoConnectionTimeoutDuration", 80), 1'000'000) * 1000,
              .BattleEnd = GetGlobals().GetInt("BattleEndServerResponseTimeout", 0),
              .CardDeploymentLag = GetGlobals().GetInt("CardDeploymentMaxAllowedLag", 0)} {
  _lockstep->GetClientConfig().RecoverGracefully =
      GetGlobals().GetBool("BattleLockstepGracefulRecover", false);
}

template <class Act>
void ClientController::ForEachLockstepHandler(Act act) {
  act(_lockstep->SimulationStarted, &ClientController::OnSimulationStarted);
  act(_lockstep->SimulationRecovered, &ClientController::OnSimulationRecovered);
  act(_lockstep->Simulate, &ClientController::OnSimulate);
  act(_lockstep->CommandFailed, &ClientController::OnCommandFailed);
  act(_lockstep->ConnectionChanged, &ClientController::OnConnectionChanged);
}

void ClientController::Start(Quarrow::Network::NetworkStatsClient& client, IMatchmakingClient& matchmaking) {
  ForEachLockstepHandler([this](auto& event, auto handler) { event.Add({this, handler}); });
  SetStep(ClientConnectionStep::Initializing);

  _client = &client;
  _photonNetworkClient = &dynamic_cast<Quarrow::Network::PhotonNetworkClient&>(client.GetClient());
  client.AddDelegate(this);
  _photonNetworkClient->SetScheduler(_updateScheduler.Get());
  _photonNetworkClient->SetBackendEnv(GetBackendUrl());

  _clientLockstep = Make<LockstepNetworkClient>(client, *_lockstep, _commandFactory);
  _clientLockstep->SetUserId(std::to_string(GetUserId()));
  _clientLockstep->EndReceived.Add({this, &ClientController::OnEndReceived});
  _clientLockstep->StartScheduled.Add({this, &ClientController::OnStartScheduled});
  if (auto* tracker = ServiceLocator::GetEventTracker().Get())
    _clientLockstep->SetSendTrack({tracker, &Quarrow::ServerEvents::IEventTracker::TrackSystemEvent});
  const auto device = ServiceLocator::GetDeviceInfo();
  if (device && device->GetAppInfo())
    _clientLockstep->SetClientVersion(device->GetAppInfo()->GetShortVersion());

  _matchmaking = &matchmaking;
  _isReturning = _shouldReconnect = typeid(matchmaking) == typeid(AttrMatchmakingClient);
  ViewsManager::SetReconnectionHasHappened(false);
  _matchDelegates = {Make<PhotonMatchmakingClientDelegate>(*_photonNetworkClient, matchmaking),
                     Make<LockstepMatchmakingClientDelegate>(*_clientLockstep, matchmaking)};
  for (const auto& delegate : _matchDelegates) matchmaking.AddDelegate(delegate.get());
  matchmaking.AddDelegate(this);
  matchmaking.Start();
}

void ClientController::Dispose() {
  for (Timer* timer :
       {&_connectionTimeout, &_answerTimeout, &_playerReadyRepetition, &_resultTimeout, &_steadiness})
    Cancel(*timer);
  static_cast<ClientControllerEvents&>(*this) = {};
  DisposeMatchmaking();
  for (const auto& delegate : _matchDelegates) delegate->Dispose();
  ForEachLockstepHandler([this](auto& event, auto handler) { event.Remove({this, handler}); });
  _lockstep->Dispose();
  _match.Dispose();
  _shouldRetryConnection = _isClientConnected = false;
  if (!_client) return;
  _client->RemoveDelegate(this);
  _clientLockstep->EndReceived.Clear();
  _clientLockstep->Dispose();
  std::exchange(_client, nullptr)->Disconnect();
}

void ClientController::StartTimer(Timer& timer, int milliseconds, Engine::Callback<void()> action) {
  Cancel(timer);
  // A listener may have disposed this object on the way here.
  if (!_client) return;
  timer = Make<Quarrow::Utils::ScheduledAction>(_updateScheduler.Get(), std::move(action));
  timer->Start(static_cast<float>(milliseconds) / 1000);
}

void ClientController::StartTimeout(Timer& timer, int milliseconds, Error error) {
  StartTimer(timer, milliseconds, {this, [this, &timer, error = std::move(error)] {
                                     Cancel(timer);
                                     OnNetworkError(error);
                                   }});
}

// ---- the search ----

void ClientController::StopMatchmaking() {
  if (_matchmaking) _matchmaking->Stop();
}

void ClientController::DisposeMatchmaking() {
  if (_matchmaking) _matchmaking->RemoveDelegate(this);
  _matchmaking = nullptr;
}

void ClientController::OnMatched(const Match& match) {
  Track(Steps::MatchResponseOkReal);
  DisposeMatchmaking();
  _roomName = match.Id;
  _match.GetMap()->SeedRandom(_roomName);
  JoinMatch();
  _enemyInfo =
      NetworkUtils::ParsePlayerInfo(*(match.GameInfo ? match.GameInfo->AsDic() : Attr::InvalidDic()));
  _enemyInfo.MatchID = _roomName;
  _playerID = _enemyInfo.ID >= GetUserId() ? 1 : 0;
  if (const auto user = ServiceLocator::GetUserData()) user->Opponent = _enemyInfo;
  OnMatchFound();
}

void ClientController::OnError(const Error& error) {
  const bool fallsBack = FallsBackOnComputer(error);
  Track(fallsBack ? Steps::MatchResponseOkAI : Steps::MatchResponseOkNotFound);
  Cancel(_answerTimeout);
  DisposeMatchmaking();
  OnTimeOut(fallsBack);
}

// ---- the room ----

void ClientController::JoinMatch() {
  Quarrow::Network::PhotonNetworkConfig& config = _photonNetworkClient->Config;
  config.RoomName = _roomName;
  config.CreateRoom = !_shouldReconnect;
  config.RoomOptions.MaxPlayers = 2;
  config.RoomOptions.EmptyRoomTtl = GetGlobals().GetInt("RTMPReconnectionEmptyRoomTTL", 0);
  if (GetGlobals().GetBool("PhotonUseTcp", false)) config.Protocol = Engine::RoomTransport::Tcp;
  // The stored token may be an earlier match's, which the player has finished on another device.
  if (_shouldReconnect && _clientLockstep->GetPlayerId().empty()) _clientLockstep->SetPlayerId(_playerToken);
  _clientLockstep->RegisterReceiver(this);
  ConnectClient();
}

void ClientController::ConnectClient() {
  StartTimeout(_connectionTimeout, _limits.ConnectToRoom,
               {ConnectionTimeout, "Timed Out When Connecting To The Room Service"});
  _client->Connect();
}

void ClientController::OnClientConnected() {
  Cancel(_connectionTimeout);
  Cancel(_answerTimeout);
  _isClientConnected = true;
  // The host shows out whoever doesn't say soon who it is, and the arena takes its time to load.
  SendMessage(*_client, {.MessageType = Messages::PlayerTokenMessage::MessageType},
              Messages::PlayerTokenMessage(_clientLockstep->GetPlayerId()));
  Track(Steps::PhotonConnection);
}

void ClientController::OnClientDisconnected() {
  if (std::exchange(_isClientConnected, false)) _isReturning = true;
  _sentPlayerReady = false;
  Cancel(_answerTimeout);
  Cancel(_playerReadyRepetition);
  // A result that is still to come is told to who returns, but not for ever.
  if (_awaitsResult && !_resultTimeout) StartEndTimeout(_resultTimeout, _limits.BattleEnd);
  if (std::exchange(_shouldRetryConnection, false)) OnDisconnectedByClientTimeout();
}

void ClientController::OnNetworkError(const Error& error) {
  Cancel(_answerTimeout);
  // Nothing more is to come from the room.
  if (_hasResult) return;
  switch (ChooseRemedy(error)) {
    case ErrorRemedy::GiveUp:
      return OnReconnectionFailed();
    case ErrorRemedy::DisconnectAndRetry:
      _client->Disconnect();
      [[fallthrough]];
    case ErrorRemedy::RetryWhenDisconnected:
      _shouldRetryConnection = true;
      return;
    case ErrorRemedy::ReportMissingGame:
      return OnServerError(Error(GameDoesNotExist));
    case ErrorRemedy::ReportChangedConfiguration:
      return OnServerError(Error(ConfigChanges));
    case ErrorRemedy::RetryNow:
      return OnDisconnectedByClientTimeout();
    case ErrorRemedy::Report:
      return OnServerError(error);
  }
}

bool ClientController::IsClientLagging() const {
  return _photonNetworkClient && _photonNetworkClient->GetLatency() > _limits.CardDeploymentLag;
}

bool ClientController::IsDisconnecting() const {
  return _photonNetworkClient &&
         _photonNetworkClient->GetService().GetState() == Engine::RoomClient::State::Disconnecting;
}

void ClientController::OnMessageReceived(const NetworkMessageData& data) {
  // The opponent could end or start this player's match.
  if (!_clientLockstep->IsFromHost(data)) return;
  if (data.MessageType == LockstepMsgType::MatchIsOver) OnReconnectionFailed();
  if (data.MessageType == LockstepMsgType::ClientStart && !_isBattleReady) OnStartBattle();
  if (data.MessageType == LockstepMsgType::ClientSetup) TrySendPlayerIsReady();
}

void ClientController::OnMessageReceived(const NetworkMessageData& data, Quarrow::IO::IReader& reader) {
  using Quarrow::IO::Read;
  if (data.MessageType == LockstepMsgType::ClientConnectionStatus) {
    const bool connected = Read<ClientChangedConnectionStatusMessage>(reader).Connected;
    if (!connected) TrySendPlayerIsReady();
    if (_lockstep->IsRunning()) OnEnemyStatusChanged(connected);
  } else if (data.MessageType == Messages::HashBattleMessage::MessageType) {
    Read<Messages::HashBattleMessage>(reader);
  } else if (data.MessageType == Messages::EndBattleMessage::MessageType) {
    Read<Messages::EndBattleMessage>(reader);
    _hasOpponentEnded = true;
    if (_awaitsResult) AwaitEnd();
  }
}

// ---- the set-up ----

void ClientController::SetStep(ClientConnectionStep step) {
  _currentStep = step;
  OnChangedStep(static_cast<int>(step));
}

void ClientController::OnEnemyInfoReceived(const PlayerInfo& enemyInfo) {
  SetStep(ClientConnectionStep::PreloadingAssets);
  Cancel(_answerTimeout);
  _match.ReceivedEnemyInfo(enemyInfo);
}

void ClientController::OnMatchIsReady() {
  SetStep(ClientConnectionStep::SendingPlayerReady);
  _preloadIsDone = true;
  TrySendPlayerIsReady();
}

void ClientController::TrySendPlayerIsReady() {
  if (!_isClientConnected || !_preloadIsDone || _sentPlayerReady) return;
  _clientLockstep->SendPlayerReady();
  Track(Steps::PlayerReady);
  _sentPlayerReady = true;
  StartTimeout(_answerTimeout, _isReturning ? _limits.Return : _limits.StartBattle,
               {PlayerReadyTimeout, "Timed Out After Ready was Sent"});
  // The host gives no answer while the old connection counts as alive.
  if (_isReturning) {
    StartTimer(_playerReadyRepetition, kPlayerReadyInterval,
               {_clientLockstep.get(), &LockstepNetworkClient::SendPlayerReady});
  }
}

void ClientController::OnStartScheduled(int) {
  Cancel(_playerReadyRepetition);
  Cancel(_answerTimeout);
}

void ClientController::OnStartBattle() {
  _match.StartBattle(GetPlayerID());
  OnSaveCliendId(_clientLockstep->GetPlayerId());
  _isBattleReady = true;
  SetStep(ClientConnectionStep::StartingBattle);
  OnMatchStart();
}

// ---- the battle ----

void ClientController::OnSimulationStarted() {
  if (_lockstep->IsRecovering()) ViewsManager::SetDisableViewCreation(true);
  SetStep(ClientConnectionStep::BattleStarted);
  Track(Steps::PhotonStart);
  _lastTurnNumber = 0;
  const int options =
      ServiceLocator::GetGameData()->GetZIZCombat().ZIZGlobals.GetInt("BattleLoggingClient", 0);
  if (options < 1) return;
  _battleLogger = Make<BattleLogger>(GetBackendUrl());
  _battleLogger->TestSessionStart(options, static_cast<BattleLogger::SenderType>(_playerID + 1), GetUserId());
  _battleLogger->BattleStart(_roomName);
}

void ClientController::OnSimulationRecovered() {
  if (_state == ConnectionState::ReconnectingFromLogin || _state == ConnectionState::ReconnectingWithoutReset)
    KT::Raise(KT::Events::ReconnectionEvent(_state == ConnectionState::ReconnectingFromLogin));
  if (ViewsManager::IsViewCreationDisabled()) {
    ViewsManager::SetReconnectionHasHappened(true);
    ViewsManager::SetDisableViewCreation(false);
    if (_lockstep->GetUpdateTime() >= 1) _match.SimulationRecovered();
  }
  if (_client) _state = ConnectionState::Connected;
}

void ClientController::OnSimulate(int milliseconds) {
  _match.Simulate(milliseconds);
  const int turn = _lockstep->GetCurrentTurnNumber();
  const auto& map = _match.GetMap();
  if (std::exchange(_lastTurnNumber, turn) == turn || !_battleLogger || !map) return;
  _battleLogger->Log(Format("CurrentTurnNumber: {0}, ElapsedTime: {1}", turn, map->GetElapsedTime()));
  _battleLogger->Log(map->ToString());
}

void ClientController::OnConnectionChanged() {
  if (!_lockstep->IsRunning() || _lockstep->IsRecovering() ||
      _currentStep != ClientConnectionStep::BattleStarted || _match.GetMap()->IsBattleEnded())
    return;
  Cancel(_steadiness);
  if (!_lockstep->IsConnected()) return ShowIsLate(true);
  // Where every turn comes a little late, the sign would flicker.
  StartTimer(_steadiness, kSteadyInterval, {this, [this] {
                                              Cancel(_steadiness);
                                              ShowIsLate(false);
                                            }});
}

void ClientController::ShowIsLate(bool isLate) {
  _isLate = isLate;
  OnConnectionStatusChanged(!isLate);
}

void ClientController::OnBattleEnded(const BattleManager::Results& results) {
  const auto outcome = Make<Quarrow::Attributes::AttrList>();
  for (const int value :
       {int{results.Player1Points}, int{results.Player2Points}, results.CastleHealth1, results.CastleHealth2})
    outcome->AddValue(value);
  _clientLockstep->SendPlayerFinish(outcome);
  SendMessage(*_client, {.MessageType = Messages::EndBattleMessage::MessageType},
              Messages::EndBattleMessage(results.Player1Points, results.Player2Points, results.CastleHealth1,
                                         results.CastleHealth2));
  OnBattleFinished();
  _awaitsResult = true;
  AwaitEnd();
  if (const auto logger = std::exchange(_battleLogger, nullptr)) {
    logger->BattleEnd();
    logger->TestSessionEnd("Match " + _roomName, Format("Simulation results for client #{0}", _playerID),
                           "ClientBattle_" + _roomName + ".txt");
  }
}

void ClientController::AwaitEnd() {
  // Once both battles have ended, the host may take its time to book the result, but isn't awaited for ever.
  StartEndTimeout(_answerTimeout, _hasOpponentEnded ? _limits.Return : _limits.BattleEnd);
}

void ClientController::StartEndTimeout(Timer& timer, int milliseconds) {
  StartTimeout(timer, milliseconds, {BattleEndServerTimeout, "Timed Out While Waiting For Battle End"});
}

void ClientController::OnEndReceived(const std::shared_ptr<Attr>& result) {
  _awaitsResult = false;
  _hasResult = true;
  // The battle is still loading, and its loading screen would stay in front of the result. The next login
  // tells it.
  if (!_isBattleReady) return OnReconnectionFailed();
  // No turn comes any more that would take the sign away.
  if (_isLate) ShowIsLate(false);
  Cancel(_resultTimeout);
  // A player who has returned asks for nothing more.
  Cancel(_playerReadyRepetition);
  KT::Raise(Events::BattleResultReceived(result ? result->AsDic() : Attr::InvalidDic()));
}

}  // namespace Game::Network::Controllers
