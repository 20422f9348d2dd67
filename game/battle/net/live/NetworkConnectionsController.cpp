#include "game/battle/net/live/NetworkConnectionsController.h"

#include "engine/scene/Park.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/backend/login/GenericData.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/matchmaking/StoredMatchmaking.h"
#include "framework/realtime/matchmaking/WampMatchmakingClient.h"
#include "framework/realtime/rooms/PhotonNetworkClient.h"
#include "framework/realtime/transport/NetworkStats.h"
#include "framework/services/appevents/IAppEvents.h"
#include "game/battle/net/BattleMessages.h"
#include "game/battle/net/live/ClientController.h"
#include "game/battle/net/live/LiveBattleInterfaces.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/events/AppEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/services/ServiceLocator.h"
#include "game/utils/texts/Localize.h"

namespace Game::Network::Controllers {

using namespace Quarrow::Matchmaking;
using Engine::Make;
using KT::Localize;
using KT::ServiceLocator;
using Quarrow::AppEvents::LevelListener;
using Quarrow::Base::Error;
namespace Keys = KT::Keys;
namespace ViewsManager = DeterministicBattle::View::DeterministicBattleViewsManager;

namespace {

constexpr float kRetrySeconds = 3;
/// For so long does the host keep a match whose players aren't in its room.
constexpr float kArrivalSeconds = 25;
constexpr KT::Service<IBattleScene> kScene;
constexpr KT::Service<IConnectionScreens> kScreens;

std::string Load(const char* key) {
  const auto storage = ServiceLocator::GetStorageInfo();
  const auto stored = storage && storage->Has(key) ? storage->Load(key) : nullptr;
  return stored ? stored->ToString() : "";
}

void Save(const char* key, const std::string& text) {
  ServiceLocator::GetStorageInfo()->Save(key, Quarrow::Attributes::AttrString(text));
}

void Forget(const char* key) {
  ServiceLocator::GetStorageInfo()->Remove(key);
}

Quarrow::Login::ILoginData* FindLogin() {
  const auto connection = ServiceLocator::GetConnectionManager();
  return connection ? connection->GetLoginData() : nullptr;
}

bool IsDeviceOffline() {
  const auto device = ServiceLocator::GetDeviceInfo();
  const auto* network = device ? device->GetNetworkInfo() : nullptr;
  return network && network->GetConnectivity() == Quarrow::Hardware::INetworkInfoStatus::NotReachable;
}

void Restart() {
  ServiceLocator::GetAppEvents()->TriggerGameWillRestart();
}

void ShowConnection(bool isConnected, bool showErrorMessageIfTimesOut) {
  if (!kScreens) return;
  isConnected ? kScreens->ShowConnectedIcon() : kScreens->ShowNotConnectedIcon(showErrorMessageIfTimesOut);
}

/// Its button restarts the game, unless there is another way on.
void ShowError(IConnectionScreens::ErrorPopup popup) {
  popup.ButtonText = Localize(Keys::HUD_BUTTON_OK_KEY);
  popup.OnButton = &Restart;
  if (kScreens) kScreens->ShowError(popup);
}

IConnectionScreens::ErrorPopup Explain(const Error& error) {
  const std::string problem = Localize(Keys::RTMP_CONNECTION_PROBLEM_TITLE);
  switch (error.Code) {
    case ClientControllerErrorCode::ConfigChanges:
      return {Localize(Keys::CONFIG_CHANGES_TITLE), Localize(Keys::CONFIG_CHANGES_DESCRIPTION)};
    case ClientControllerErrorCode::PlayerReadyTimeout:
    case ClientControllerErrorCode::ConnectionTimeout:
      return {problem, Localize(Keys::RTMP_COULD_NOT_START_BATTLE)};
    case ClientControllerErrorCode::BattleEndServerTimeout:
      return {problem, Localize(Keys::RTMP_BATTLE_END_NO_RESPONSE_FROM_SERVER)};
    case ClientControllerErrorCode::GameDoesNotExist:
      return {problem, Localize(Keys::RTMP_GAME_DOES_NOT_EXIST)};
    case Messages::kPlayedElsewhere:
      return {Localize("RTMP_PLAYED_ELSEWHERE_TITLE"), Localize("RTMP_PLAYED_ELSEWHERE")};
    default:
      return {Localize(Keys::RTMP_UNEXPECTED_ERROR_TITLE), error.Msg};
  }
}

void CurrentStepChanged(int step) {
  const std::array keys{Keys::HUD_BATTLE_PROGRESS_INITIALIZING, Keys::HUD_BATTLE_PROGRESS_PRELOADING,
                        Keys::HUD_BATTLE_PROGRESS_PLAYER_READY};
  // The later steps come when the loading screen has gone, and would bring it back.
  if (!kScreens || step > ClientController::ProgressMax) return;
  kScreens->SetLoadingProgress(Localize(Engine::At(keys, step)),
                               static_cast<float>(step) / ClientController::ProgressMax);
}

void OnEnemyConnectionStatusChanged(bool connected) {
  connected ? KT::Raise(KT::Events::EnemyReconnected()) : KT::Raise(KT::Events::EnemyDisconnected());
}

}  // namespace

NetworkConnectionsController::NetworkConnectionsController()
    : _updateScheduler(&*ServiceLocator::GetUpdateRunner()),
      _retries(_updateScheduler.Get(), {this, &NetworkConnectionsController::RetryConnection}),
      _arrival(_updateScheduler.Get(), {this, &NetworkConnectionsController::CheckArrival}) {
  Engine::SceneObject* object =
      Engine::Create("PhotonClient", Engine::Require(ServiceLocator::GetInstance())->GetObject());
  _photonClient = object->Add<Quarrow::Network::PhotonNetworkClient>();
  _networkClient = Make<Quarrow::Network::NetworkStatsClient>(*_photonClient, _updateScheduler.Get());
  Commands::RegisterBattleCommands(_commandFactory);
  ServiceLocator::GetAppEvents()->GetGameWillRestart().Add(
      LevelListener(this, &NetworkConnectionsController::OnGameWillRestart));
}

NetworkConnectionsController::~NetworkConnectionsController() {
  if (_photonClient) Engine::Destroy(_photonClient->GetObject());
}

void NetworkConnectionsController::Dispose() {
  if (!_photonClient) return;
  if (const auto events = ServiceLocator::GetAppEvents())
    events->GetGameWillRestart().Remove(
        LevelListener(this, &NetworkConnectionsController::OnGameWillRestart));
  _retries.Dispose();
  _arrival.Dispose();
  DropClient();
  // Without a dispatcher nobody listens for commands any more.
  if (ServiceLocator::GetEventDispatcher()) _lockstepCommandsController.StopLockstepClient();
  // The restart may have come from a message that it is delivering.
  Engine::Park(std::move(_networkClient));
  Engine::Destroy(_photonClient->GetObject());
}

// ---- starting and stopping ----

void NetworkConnectionsController::StartClient(const SearchCallbacks& callbacks,
                                               const std::string& roomName) {
  Start(callbacks, roomName, nullptr);
}

void NetworkConnectionsController::Reconnect(const std::shared_ptr<AttrDic>& matchData) {
  Start({}, {}, matchData);
}

void NetworkConnectionsController::Start(const SearchCallbacks& callbacks, const std::string& roomName,
                                         const std::shared_ptr<AttrDic>& matchData) {
  if (kScreens) kScreens->PrepareForBattle();
  Save(kMMLastRoomNameKey, roomName);
  InitClient(callbacks);
  _photonClient->Disconnect();
  if (matchData) {
    _state = ConnectionState::ReconnectingFromLogin;
    _connectAttemptUID = matchData->Get<std::string>("connect_id");
    _matchmaking = Make<AttrMatchmakingClient>(std::make_unique<LogicGenericDataMatchStorage>(matchData));
  } else {
    CreateSearch(roomName);
  }
  _client->Start(*_networkClient, *_matchmaking);
}

void NetworkConnectionsController::InitClient(const SearchCallbacks& callbacks) {
  DropClient();
  KT::Listen<KT::Events::BattleSceneIsReadyEvent>({this, &NetworkConnectionsController::LoadedBattleMap});
  _lockstepCommandsController.InitializeLockstepClient(_updateScheduler.Get(), false);
  _maximumReconnectionTimeout =
      ServiceLocator::GetGameData()->GetGlobals().GetInt("NoConnectionTimeoutDuration", 80);
  _retries.Stop();
  _attempt = Attempt::None;
  _disconnectedAt.reset();
  _matchStarted = _isSinglePlayerMode = false;

  _client = Make<ClientController>(GetLockstepClient(), *_updateScheduler, _commandFactory, _state);
  ClientController* client = _client.get();
  // The caller's callback may already have started the next search, which must go on.
  const auto stop = [this, client] {
    if (_client.get() == client) StopClient();
  };
  client->OnReconnectionFailed.Add({this, &NetworkConnectionsController::ReturnToMap});
  client->OnDisconnectedByClientTimeout.Add({this, &NetworkConnectionsController::DisconnectedByTimeout});
  client->OnMatchFound.Add(callbacks.MatchFound);
  client->OnMatchFound.Add({this, &NetworkConnectionsController::OnMatchFound});
  client->OnMatchStart.Add({this, &NetworkConnectionsController::OnMatchStart});
  client->OnMatchmakingStopped.Add(callbacks.MatchmakingStopped);
  client->OnMatchmakingStopped.Add({this, [stop](bool successful) {
                                      if (successful) stop();
                                    }});
  client->OnSaveCliendId.Add({this, &NetworkConnectionsController::SaveClientID});
  client->OnTimeOut.Add(callbacks.Timeout);
  client->OnTimeOut.Add({this, [stop](bool) { stop(); }});
  client->OnEstimatedTimeReceived.Add(callbacks.EstimatedTime);
  client->OnServerError.Add({this, &NetworkConnectionsController::OnConnectionError});
  client->OnBattleFinished.Add({this, &NetworkConnectionsController::BattleEnd});
  client->OnEnemyStatusChanged.Add(&OnEnemyConnectionStatusChanged);
  client->OnChangedStep.Add(&CurrentStepChanged);
  client->OnConnectionStatusChanged.Add([](bool connected) { ShowConnection(connected, false); });
  client->SetPlayerToken(GetPlayerID());
}

void NetworkConnectionsController::CreateSearch(const std::string& roomName) {
  ClearClientID();
  ViewsManager::SetDisableViewCreation(false);
  const auto search = Make<WampMatchmakingClient>(
      *Engine::Require(FindLogin()), *ServiceLocator::GetConnectionManager(), GetConnectAttemptUID());
  search->SetRoom(roomName);
  search->StateChanged.Add([](int step, const std::string& description) {
    KT::Raise(KT::Events::MatckmakerStateChangedEvent(step, description));
  });
  search->Cancelled.Add({this, &NetworkConnectionsController::ClearConnectID});
  _matchmaking = search;
}

void NetworkConnectionsController::DropClient() {
  KT::StopListening<KT::Events::BattleSceneIsReadyEvent>(
      {this, &NetworkConnectionsController::LoadedBattleMap});
  _arrival.Stop();
  if (auto* search = dynamic_cast<WampMatchmakingClient*>(_matchmaking.get())) search->Dispose();
  if (_client) _client->Dispose();
  // Either may be in the middle of telling what has led here.
  Engine::Park(std::move(_client));
  Engine::Park(std::move(_matchmaking));
}

void NetworkConnectionsController::StopMatchmaking() {
  if (_client) _client->StopMatchmaking();
}

void NetworkConnectionsController::StopClient() {
  if (std::exchange(_wasLagging, false)) ShowConnection(true, false);
  // The result may have come before the next retry could notice that the connection is back.
  OnMatchConnectionSuccess();
  ForgetMatch();
  _state = ConnectionState::Disconnected;
  DropClient();
}

/// Nobody returns to it, whether it was found here or the login told of it.
void NetworkConnectionsController::ForgetMatch() {
  ClearClientID();
  if (auto* login = FindLogin()) login->ClearMatchData();
}

void NetworkConnectionsController::ReturnToMap() {
  if (IsReconnectingFromLogin()) {
    StopClient();
    return Restart();
  }
  if (HasNotBegun()) return CancelBattle("RTMP_NO_OPPONENT_TITLE", "RTMP_NO_OPPONENT");
  ForgetMatch();
  // Otherwise the error would pass for one of a retry.
  _attempt = Attempt::None;
  OnConnectionError(Error(ClientControllerErrorCode::GameDoesNotExist));
}

void NetworkConnectionsController::StopLocalMode() {
  DropClient();
  _isSinglePlayerMode = false;
}

void NetworkConnectionsController::SinglePlayerBattleStarted() {
  _lockstepCommandsController.InitializeLockstepClient(_updateScheduler.Get(), true);
}

void NetworkConnectionsController::LoadedBattleMap(const KT::Events::BattleSceneIsReadyEvent&) {
  KT::StopListening<KT::Events::BattleSceneIsReadyEvent>(
      {this, &NetworkConnectionsController::LoadedBattleMap});
  if (kScreens) kScreens->RenewIndicator();
  if (_client) _client->OnEnemyInfoReceived(_client->GetEnemyInfo());
}

void NetworkConnectionsController::OnMatchFound() {
  if (!IsReconnectingFromLogin()) _arrival.Start(kArrivalSeconds);
}

bool NetworkConnectionsController::HasNotBegun() const {
  return !_matchStarted && _client && !_client->IsReturning() && !_client->HasResult();
}

void NetworkConnectionsController::CheckArrival() {
  if (!IsClientConnected() && HasNotBegun())
    CancelBattle(Keys::RTMP_CONNECTION_PROBLEM_TITLE, Keys::RTMP_COULD_NOT_START_BATTLE);
}

void NetworkConnectionsController::CancelBattle(const std::string& titleKey, const std::string& textKey) {
  StopClient();
  // An attempt to enter the room would go on, and its end would pass for one of the next battle's.
  _photonClient->GetService().Disconnect();
  // A scene that is still to come has no battle to show.
  _needsReset = true;
  const auto returnToLeagues = [this] {
    _needsReset = false;
    if (kScreens) kScreens->ReturnToLeagues();
  };
  ShowError({.Title = Localize(titleKey),
             .Description = Localize(textKey),
             .WayOn = {this, returnToLeagues},
             .IsAboveLoadingScreen = true});
}

void NetworkConnectionsController::OnMatchStart() {
  _arrival.Stop();
  _matchStarted = true;
  OnMatchConnectionSuccess();
}

void NetworkConnectionsController::BattleEnd() {
  ForgetMatch();
  _lockstepCommandsController.StopLockstepClient();
}

// ---- what outlasts a restart ----

std::string NetworkConnectionsController::GetConnectAttemptUID() const {
  return _connectAttemptUID.empty() ? Load(kConnectIdStorageKey) : _connectAttemptUID;
}

void NetworkConnectionsController::GenerateConnectID() {
  _connectAttemptUID = Quarrow::Utils::RandomUtils::GetUuid();
  Save(kConnectIdStorageKey, _connectAttemptUID);
}

void NetworkConnectionsController::ClearConnectID() {
  Forget(kConnectIdStorageKey);
  _connectAttemptUID.clear();
}

std::string NetworkConnectionsController::GetPlayerID() const {
  return Load(kMMPlayerIDKey);
}

void NetworkConnectionsController::SaveClientID(const std::string& clientId) {
  if (!ShouldReconnect()) Save(kMMPlayerIDKey, clientId);
}

void NetworkConnectionsController::ClearClientID() {
  Forget(kMMPlayerIDKey);
}

// ---- how things stand ----

std::shared_ptr<NetworkConnectionsController::MapController> NetworkConnectionsController::GetNetworkMap()
    const {
  return _client ? _client->GetMatch().GetMap() : nullptr;
}

NetworkConnectionsController::MapController* NetworkConnectionsController::GetMap() {
  return kScene ? kScene->GetMap() : GetNetworkMap().get();
}

Quarrow::ScriptEvents::IEventDispatcher& NetworkConnectionsController::GetEventDispatcher() {
  return *ServiceLocator::GetEventDispatcher();
}

void NetworkConnectionsController::ChargeDeployment(int teamIdx, int cost, bool isPending) {
  if (kScene) kScene->ChargeDeployment(teamIdx, cost, isPending);
}

int NetworkConnectionsController::GetCurrentSimulationStep() const {
  return _client ? _client->GetCurrentSimulationStep() : 0;
}

int NetworkConnectionsController::GetTurnTime() const {
  return Engine::Require(_client)->GetTurnTime();
}

bool NetworkConnectionsController::IsClientConnected() const {
  return _client && _client->IsClientConnected();
}

bool NetworkConnectionsController::IsClientReadyToConnect() const {
  return _client && _client->IsBattleReady();
}

bool NetworkConnectionsController::ShouldReconnect() const {
  const auto* login = FindLogin();
  const auto data = login ? login->GetData() : nullptr;
  return data && data->MatchData;
}

void NetworkConnectionsController::RecheckLag() {
  if (_wasLagging && IsClientConnected()) IsClientLagging();
}

bool NetworkConnectionsController::IsClientLagging() {
  const bool isLagging = IsDeviceOffline() || (_client && _client->IsClientLagging());
  if (std::exchange(_wasLagging, isLagging) != isLagging) ShowConnection(!isLagging, true);
  return isLagging;
}

// ---- a lost room ----

void NetworkConnectionsController::DisconnectedByTimeout() {
  // The battle may have gone on, and be lost again, before the next retry could notice.
  if (_state == ConnectionState::Connected) _disconnectedAt.reset();
  // Who returns from a login has seen nothing of the battle until it has caught up.
  if (!IsReconnectingFromLogin()) _state = ConnectionState::ReconnectingWithoutReset;
  _attempt = Attempt::None;
  if (!_disconnectedAt) {
    _disconnectedAt = Quarrow::Utils::TimeUtils::GetNow();
    ShowConnection(false, true);
    if (kScene) kScene->CancelUnitsDeployment();
  }
  _retries.Start(kRetrySeconds);
}

bool NetworkConnectionsController::IsOutOfTime() const {
  return _disconnectedAt && Quarrow::Utils::TimeUtils::GetNow() - *_disconnectedAt >=
                                std::chrono::seconds(_maximumReconnectionTimeout);
}

void NetworkConnectionsController::RetryConnection() {
  // The battle was given up before its scene was there.
  if (!_client && !kScene) return _retries.Stop();
  const bool canStillReconnect = _attempt != Attempt::Succeeded && !IsClientConnected() && !IsOutOfTime();
  if (!canStillReconnect && _attempt != Attempt::Checking) {
    _retries.Stop();
    if (IsOutOfTime()) FinishedTryingToReconnect();
    return;
  }
  if (IsDeviceOffline() || !_client) return;
  if (_attempt == Attempt::Checking) {
    if (!IsClientConnected()) return;
    _attempt = Attempt::Succeeded;
    if (_matchStarted) OnMatchConnectionSuccess();
  } else if (!_client->IsDisconnecting()) {
    _attempt = Attempt::Checking;
    // What was missed is caught up with unseen.
    ViewsManager::SetDisableViewCreation(true);
    _client->ConnectClient();
  }
}

void NetworkConnectionsController::OnMatchConnectionSuccess() {
  const bool wasLost = std::exchange(_disconnectedAt, std::nullopt).has_value();
  _retries.Stop();
  // Otherwise the next error would pass for one of this attempt, and show no popup.
  if (_attempt == Attempt::Checking) _attempt = Attempt::Succeeded;
  // The battle may have caught up before the next retry notices, and count as connected already.
  if (kScreens && kScreens->IsIndicatorShown() && wasLost) kScreens->ShowConnectedIcon();
}

void NetworkConnectionsController::FinishedTryingToReconnect() {
  if (HasNotBegun())
    return CancelBattle(Keys::RTMP_CONNECTION_PROBLEM_TITLE, Keys::RTMP_COULD_NOT_START_BATTLE);
  // A scene that is still to come has no battle to show.
  if (!kScene) _needsReset = true;
  _disconnectedAt.reset();
  ShowConnection(true, false);
  StopClient();
  ShowError({.Title = Localize(Keys::RTMP_NO_CONNECTION_ERROR_TITLE),
             .Description = Localize(Keys::RTMP_NO_CONNECTION_ERROR_MESSAGE),
             .IsAboveLoadingScreen = !_matchStarted});
}

void NetworkConnectionsController::OnConnectionError(const Error& error) {
  KT::Events::NetworkConnectionErrorEvent event;
  event.ErrorCode = error.Code;
  event.ErrorDescription = error.Msg;
  event.ErrorDetail = error.Detail;
  KT::Raise(event);

  const bool isOfAnAttempt =
      _attempt == Attempt::Checking || error.Msg.find("ExceptionOnConnect") != std::string::npos;
  const bool isTimeout = error.Code == ClientControllerErrorCode::ConnectionTimeout;
  const bool isOver = error.Code == ClientControllerErrorCode::GameDoesNotExist;
  // The opponent has come and gone while the player was on the phone.
  if (isOver && HasNotBegun()) return CancelBattle("RTMP_NO_OPPONENT_TITLE", "RTMP_TOO_LATE");
  // Any other error is told by the popup that ends the retries.
  const bool isFinal = isTimeout || isOver || error.Code == Messages::kPlayedElsewhere || !isOfAnAttempt;
  // The result may still come when the connection is back.
  if (!isFinal && error.Code == ClientControllerErrorCode::BattleEndServerTimeout) return;
  if (_attempt == Attempt::Checking) _attempt = Attempt::None;
  if (isTimeout || (isFinal && _disconnectedAt)) {
    _retries.Stop();
    ShowConnection(true, false);
  }
  if (isFinal) {
    IConnectionScreens::ErrorPopup popup = Explain(error);
    popup.IsReconnectingFromLogin = IsReconnectingFromLogin() && !isTimeout;
    popup.IsAboveLoadingScreen = !kScene || !_matchStarted;
    ShowError(std::move(popup));
  }
  if (!kScene) {
    _needsReset = true;
    return;
  }
  kScene->PauseGame();
  if (isFinal) return StopClient();
  // `ClientController` repeats by itself what may succeed.
  _retries.Stop();
  FinishedTryingToReconnect();
}

}  // namespace Game::Network::Controllers
