#include "game/battle/driver/BattleController.h"

#include "engine/platform/Device.h"
#include "engine/resources/Preferences.h"
#include "engine/scene/Park.h"
#include "engine/scene/World.h"
#include "framework/core/text/Format.h"
#include "framework/services/appevents/IAppEvents.h"
#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/driver/AppliedDrops.h"
#include "game/battle/driver/BattleBoard.h"
#include "game/battle/driver/BattleCamera.h"
#include "game/battle/driver/BattleClock.h"
#include "game/battle/driver/BattleSceneAdapter.h"
#include "game/battle/driver/BoardTouch.h"
#include "game/battle/driver/CardDeployment.h"
#include "game/battle/driver/DefenseActivation.h"
#include "game/battle/net/BattleSimulator.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/popups/PopupBattleIntroController.h"
#include "game/battle/tools/BattlePerformanceReporter.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/services/KTPerformanceSettingsManager.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/preload/PreloadManager.h"
#include "game/services/scenes/IGameFlow.h"
#include "game/ui/loading/SceneTransitionManager.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

// From the load of the scene to the start of the battle.
namespace KT {
namespace {

using namespace ::Game::Network::Events;
namespace Steps = Events::MatchmakerSteps;

constexpr char kReconnectedKey[] = "PlayerReconnectedToBattle";

void RaiseStep(const Events::MatchmakerStep& step) {
  Raise(Events::MatckmakerStateChangedEvent(step));
}

/// Tells analytics that a battle which was found by matchmaking still runs.
Routine HeartbeatCoroutine() {
  const float interval = ServiceLocator::GetGameData()->GetGlobals().GetFloat("heartbeat_rate", 2);
  if (Tracking::GetConnectAttemptUID().empty()) co_return;
  while (true) {
    Raise(Events::BattleHeartbeatEvent());
    co_yield Seconds{interval};
  }
}

void PlayMusic() {
  const auto* league = ServiceLocator::GetUserData()->GetCurrentLeague();
  RaiseMusic(league && !league->MusicPlaylist.empty() ? league->MusicPlaylist : "BattleTheme1");
}

void ApplyShadowSettings() {
  if (ServiceLocator::GetPerformanceSettingsManager()->GetSettings().ShowShadows) {
    if (SceneObject* tiles = Engine::FindObject("ENV_ArenaBeginnerTiles_01"))
      tiles->SetLayerBelow(Engine::Layers::Find("Characters"));
  } else if (SceneObject* light = Engine::FindObject("Directional light")) {
    light->SetIsActive(false);
  }
}

void ShowMessageUp(const char* key) {
  if (IBattleHUD* hud = BattleController::GetHUD()) hud->ShowGenericMessageUp(Localize(key));
}

ENGINE_REGISTER([] { Engine::Register<BattleController>("KT.BattleController"); });

}  // namespace

BattleController::BattleController()
    : _previews(std::make_unique<CardPreviews>(*this)),
      _deployment(std::make_unique<CardDeployment>(*this)),
      _touch(std::make_unique<BoardTouch>(*this)),
      _enemyDrops(std::make_unique<EnemyDrops>(*this)),
      _clock(std::make_unique<BattleClock>()) {}

BattleController::~BattleController() = default;

void BattleController::OnWake() {
  _sceneAdapter = std::make_unique<SceneAdapter>(*this);
  Service<IGameFlow>()->RegisterSceneController(*this);
  auto& app = *ServiceLocator::GetAppEvents();
  app.GetWillGoBackground().Add(0, {this, &BattleController::OnApplicationWillPause});
  app.GetWasOnBackground().Add(0, {this, &BattleController::OnApplicationResumed});
  app.WasCovered.Add({this, &BattleController::OnApplicationResumed});
  _hasUserReconnectedToBattle = Engine::Preferences::Get().Has(kReconnectedKey);
  Engine::Preferences::Get().Delete(kReconnectedKey);
  Run(HeartbeatCoroutine());
}

void BattleController::OnDestroy() {
  Raise(Events::TimeScaleEvent(1));
  KeepScreenAwake(false);
  // A battle that ends while it catches up leaves the views switched off.
  BattleViews::DeterministicBattleViewsManager::SetDisableViewCreation(false);
  if (const auto network = ServiceLocator::GetNetworkConnectionsController()) {
    // The battle may have been left before its end.
    if (IsSinglePlayerMode()) network->SinglePlayerBattleEnded();
    network->SetIsSinglePlayerMode(false);
  }
  _tutorialAIBattle = nullptr;
  _sceneAdapter = nullptr;
  // Views that are destroyed after this object still point into it.
  Engine::Park(std::move(_map));
}

void BattleController::KeepScreenAwake(bool isAwake) {
  Engine::Device::Get().KeepAwake(isAwake);
}

void BattleController::CleanScene(Callback<void()> onCompletion) {
  if (const auto gui = ServiceLocator::GetGUIController()) gui->Uninitialize();
  onCompletion();
}

// ---- setting up ----

void BattleController::InitScene(Callback<void()> onCompletion) {
  if (_appliedDrops) return;
  StartInit();
  if (ServiceLocator::GetNetworkConnectionsController()->NeedsReset()) return;
  ServiceLocator::GetGUIController()->Init();
  PlayIntro();
  if (_assets == Assets::Loaded) Raise(Events::SceneLoadedEvent());
  onCompletion();
}

void BattleController::StartInit() {
  auto& player = *ServiceLocator::GetUserData();
  auto& network = *ServiceLocator::GetNetworkConnectionsController();
  _tutorialSpellArea->SetIsActive(false);
  KeepScreenAwake(true);
  _isMainTutorialActive = !player.IsMainTutorialCompleted();
  if (_isMainTutorialActive) network.SetIsSinglePlayerMode(true);
  _map = TakeMap();
  _sceneAdapter->Map.Reset(_map.get());
  RegisterListeners();

  if (player.IsBattleTrainingFinished() || IsMultiplayerMode()) {
    player.TrainingHQLife = 0;
  } else {
    player.SetTrainingBattle();
  }
  if (!IsReplayMatch()) FillDecks();
  _board->Init(*this);
  if (IsSinglePlayerMode()) {
    _playerTeam->GetTeamController().GetModel()->SetIsInvincible(_isMainTutorialActive);
    network.SinglePlayerBattleStarted();
  }
  // The sides are set up inside this call, and with their assets at hand the battle starts there too.
  Raise(Events::BattleSceneIsReadyEvent());
}

std::shared_ptr<MapController> BattleController::TakeMap() const {
  if (IsReplayMatch()) return ServiceLocator::GetBattleSimulator()->ShareMap();
  if (IsMultiplayerMode()) return ServiceLocator::GetNetworkConnectionsController()->GetNetworkMap();
  const auto map = std::make_shared<MapController>(
      Service<::Game::DeterministicBattle::Battle::ISimulatorHost>()->GetBattleContext(), MapController::KAll,
      nullptr);
  map->SeedRandom(GetBattleUID());
  return map;
}

void BattleController::RegisterListeners() {
  const auto on = [this]<class Event>(std::type_identity<Event>, auto act) {
    Listen<Event>({this, [act](const Event&) { act(); }});
  };
  using std::type_identity;
  _appliedDrops = std::make_unique<AppliedDrops>(*this);
  _defenses->Init(*this);
  Listen<BattleResultReceived>({this, &BattleController::OnBattleResult});
  Listen<PlayerInfoReceivedEvent>({this, &BattleController::PlayerInfoEventReceived});
  Listen<EmoteReceivedEvent>({this, &BattleController::OnEmoteReceived});
  on(type_identity<SimulationRecoveredEvent>(), [this] { SimulationRecovered(); });
  on(type_identity<Events::ShowTutorialSpellArea>(), [this] { _tutorialSpellArea->SetIsActive(true); });
  on(type_identity<Events::HideTutorialSpellArea>(), [this] { _tutorialSpellArea->SetIsActive(false); });
  on(type_identity<Events::EnemyReconnected>(), [] { ShowMessageUp(Keys::HUD_ENEMY_RECONNECTED); });
  on(type_identity<Events::EnemyDisconnected>(), [] { ShowMessageUp(Keys::HUD_ENEMY_DISCONNECTED); });
  on(type_identity<Events::PauseGame>(), [this] { PauseGame(); });
  on(type_identity<Events::ResumeGame>(), [this] { ResumeGame(); });

  if (_isMainTutorialActive) {
    on(type_identity<Events::BattleSceneIsReadyEvent>(), [this] { SetupTutorial(); });
  } else if (IsSinglePlayerMode()) {
    on(type_identity<Events::BattleSceneIsReadyEvent>(), [this] { SendPlayerData(); });
  } else if (IsReplayMatch()) {
    Listen<Events::SimulationEndedEvent>({this, &BattleController::OnSimulationEnded});
    Listen<PlayersSimulationInfoReceivedEvent>({this, &BattleController::ReceivedPlayersInfo});
    Listen<Events::PlayerSelectedCard>({this, &BattleController::OnPlayerSelectedCard});
  }
}

// ---- the cards' assets ----

void BattleController::LoadBattleAssets(const UnitCards& enemyCards, const TowerCards& enemyTowers) {
  Listen<Events::FinishedLoadingQueuedAssets>({this, &BattleController::FinishedPreDownload});
  ServiceLocator::GetPreloadManager()->LoadBattleAssets(
      _playerDragons, enemyCards, _playerTowers, enemyTowers, {this, &BattleController::ReturnToBuildmap});
}

void BattleController::SendPreloadingEvent() const {
  if (ServiceLocator::GetUserData()->IsBattleInTrainingCamp()) return;
  RaiseStep(IsMultiplayerMode() ? Steps::PreloadingAssetsReal : Steps::PreloadingAssetsAI);
}

void BattleController::FinishedPreDownload(const Events::FinishedLoadingQueuedAssets&) {
  StopListening<Events::FinishedLoadingQueuedAssets>({this, &BattleController::FinishedPreDownload});
  ApplyShadowSettings();
  SceneLoaded();
}

void BattleController::ReturnToBuildmap(const std::string& msg) {
  if (!SceneTransitionManager::IsError(msg)) return;
  _assets = Assets::Failed;
  RaiseStep(Steps::PreloadingFailed);
  SceneTransitionManager::ReturnToBuildmapScene(Common::Services::SceneNames::kBuildmap, true);
}

// ---- starting ----

void BattleController::SceneLoaded() {
  auto& network = *ServiceLocator::GetNetworkConnectionsController();
  const bool isLive = IsMultiplayerMode() && !IsReplayMatch();
  if (isLive && network.NeedsReset()) {
    PauseGame();
    return network.StopClient();
  }
  _map->OnEndCallback.Add({this, &BattleController::OnDeterministicBattleEnds});
  if (isLive) {
    _aiTeam->SetActiveAI(false);
    Listen<ReadyEventReceived>({this, &BattleController::OnReadyConfirmationReceived});
    Raise(SendReadyEvent(GetUserId(), true));
  } else if (_assets != Assets::Failed) {
    _assets = Assets::Loaded;
    Raise(Events::SceneLoadedEvent());
    StartBattle();
  }
}

void BattleController::OnReadyConfirmationReceived(const ReadyEventReceived& e) {
  if (e.playerID == GetUserId()) return;
  StopListening<ReadyEventReceived>({this, &BattleController::OnReadyConfirmationReceived});
  RaiseStep(Steps::PhotonReady);
  StartBattle();
  if (_assets != Assets::Failed) Raise(Events::SceneLoadedEvent());
}

void BattleController::StartBattle() {
  if (IsBattleStarted()) return;
  _phase = Phase::Running;
  // The simulation is in the middle of a step, which nothing on the screen may cut short.
  const auto showLife = [this](const auto&...) {
    Engine::Guarded("showing a hit", [this] { UpdateLife(); });
  };
  for (TeamController* team : _map->GetTeams()) {
    team->OnHit.Add({this, showLife});
    team->OnHeal.Add({this, showLife});
  }
  _performanceReporter = std::make_unique<::Game::ZIZ::BattlePerformanceReporter>();
  _performanceReporter->StartRecording(
      ServiceLocator::GetGameData()->GetGlobals().GetFloat("PerformanceSampleRate", 5));
}

void BattleController::PlayIntro() {
  _camera->AnimCamera();
  if (!ServiceLocator::GetUserData()->IsBattleTrainingFinished() || IsRecoveringMatch() || IsReplayMatch()) {
    _camera->AnimateCameraIn();
    PlayMusic();
    return OnIntroFinished();
  }
  using Step = Callback<void()>;
  Make<PopupBattleIntroController>(Step(this, &BattleController::OnIntroFinished), Step(this, &PlayMusic),
                                   Step(_camera.Get(), &BattleCamera::AnimateCameraIn))
      ->ShowView(IsBattleStarted());
}

void BattleController::OnIntroFinished() {
  ServiceLocator::GetGUIController()->InitZIZ();
  const auto& player = *ServiceLocator::GetUserData();
  if (player.IsBattleTrainingFinished() && !player.IsBattleInTrainingCamp()) SendBattleStartTrack();
  if (IBattleHUD* hud = GetHUD())
    hud->InitGUI({this, [this] { _defenses->ShowActivateDefenses(ETeamType::PLAYER, false, true); }});
}

void BattleController::SendBattleStartTrack() const {
  constexpr int kUnknown = -1000;
  const bool isKnown = _map && _playerTeam->GetMaxHealth() > 0;
  const int seconds = isKnown ? _map->GetElapsedTime() / 1000 : kUnknown;
  const int health = isKnown ? static_cast<int>(_playerTeam->GetPercentHealth() * 100) : kUnknown;
  Raise(Events::MatckmakerStateChangedEvent(Steps::kInBattle,
                                            Quarrow::Utils::Format("inbattle_{0}_{1}", seconds, health)));
}

// ---- what the other side does ----

void BattleController::OnEmoteReceived(const EmoteReceivedEvent& e) {
  // The player's own emotes are shown when they are picked.
  const bool isPlayers = e.Info.TeamIdx == _playerTeamIdx;
  if (GetHUD() && (!isPlayers || IsReplayMatch())) GetHUD()->ShowEmote(isPlayers ? 0 : 1, e.Info.EmoteID);
}

void BattleController::OnPlayerSelectedCard(const Events::PlayerSelectedCard& e) {
  BattleTeamController& side = e.TeamIdx == 0 ? *_playerTeam : *_aiTeam;
  IBattleHand* hand = GetPlayerPresenter(side.GetTeamType());
  const auto isIt = [&e](const UnitCard& card) { return card->BaseModelRef->Id == e.CardIdx; };
  if (!hand || std::ranges::none_of(side.GetCardsInHand(), isIt)) return;
  if (IHandCard* card = hand->GetDragonCardDeployedFromList(e.CardIdx)) hand->SelectCard(*card);
}

}  // namespace KT
