#include "game/boot/GameManager.h"

#include "engine/resources/Bundles.h"
#include "engine/resources/Preferences.h"
#include "engine/scene/World.h"
#include "framework/backend/login/GenericData.h"
#include "framework/core/Log.h"
#include "framework/core/platform/BackendEnvironment.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/crash/ICrashReporter.h"
#include "framework/sync/ICommandQueue.h"
#include "game/assets/AssetManager.h"
#include "game/assets/DownloadManager.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/boot/AfterLogin.h"
#include "game/boot/FailureHandler.h"
#include "game/boot/FrameworkServices.h"
#include "game/boot/GameServices.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/TutorialEvents.h"
#include "game/goals/queues/GoalsController.h"
#include "game/leagues/matchmaking/LeagueUtils.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/backend/BackendGameStateProvider.h"
#include "game/services/prompts/KTActiveNotifications.h"
#include "game/services/prompts/KTAppRater.h"
#include "game/services/scenes/SceneManager.h"
#include "game/social/service/SocialService.h"
#include "game/tutorials/manager/TutorialManager.h"
#include "game/ui/loading/SceneTransitionManager.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/splash/SplashViewController.h"

namespace KT::Common::Services {
namespace {

namespace LogCallbackHandler = Quarrow::Utils::LogCallbackHandler;

bool IsInitialScene(const std::string& name) {
  return name == SceneNames::kSplash || name == SceneNames::kIntro;
}

/// Saving and pinging by themselves, as on one's own map once the main tutorial is over.
void SetIsSyncing(bool isSyncing) {
  ServiceLocator::GetCommandQueue()->SetAutoSyncEnabled(isSyncing);
  ServiceLocator::GetCommandQueue()->SetPingEnabled(isSyncing);
}

bool HasCompletedMainTutorial() {
  const auto state = ServiceLocator::GetGameStateManager();
  return state && state->HasLoadedPlayer() && state->GetUserData().IsMainTutorialCompleted();
}

bool HasToLoadArena() {
  return !ServiceLocator::GetTutorialManager()->IsFinished(Model::Game::Tutorials::Tutorial::kMainBattle1Id);
}

/// Except for the log's own lines, each of which is an event too.
void PrintEvent(const Quarrow::ScriptEvents::AnyEvent& event) {
  if (!event.As<Events::EventLog>())
    Quarrow::Base::Log::i("Raised Event of type " + Engine::Readable(event.GetType().name()));
}

ENGINE_REGISTER([] { Engine::Register<GameManager>("KT.Common.Services.GameManager"); });

}  // namespace

GameManager::GameManager() = default;
GameManager::~GameManager() = default;

// ---- from the start to the login ----

Routine GameManager::StartTheGame() {
  InitServices();
  while (SceneManager::GetInstance()->IsLoadingScene()) co_yield NextFrame{};
  if (!_splash) {
    ServiceLocator::GetLoginService()->TryLogin();
    co_return;
  }
  _splash->ViewShown.Add([] { ServiceLocator::GetLoginService()->TryLogin(); });
  _splash->ShowView();
}

void GameManager::InitServices() {
  auto& container = *ServiceLocator::GetContainer();
  if (!_frameworkServices) {
    _frameworkServices = std::make_unique<FrameworkServices>(container);
    // It reads the list of shipped bundles, which the configuration is held against.
    DownloadManager::GetInstance();
  }
  _services = Make<GameServices>(container, *ServiceLocator::GetInstance()->GetObject());
  if (_printEventsTrace) ServiceLocator::GetEventDispatcher()->AddDefaultListener(&PrintEvent);
  LogCallbackHandler::RegisterLogCallback({this, &GameManager::HandleLog});
  if (IsInitialScene(SceneManager::GetInstance()->GetInitialSceneName())) {
    _splash = Make<Splash>();
    _splash->SetVersionText(Engine::Require(ServiceLocator::GetDeviceInfo()->GetAppInfo())->GetVersion());
  }
  _services->SetupServicesForBackend();
  RegisterEvents();
}

void GameManager::RegisterEvents() {
  SceneManager& scenes = *SceneManager::GetInstance();
  scenes.SceneWillLoad.Add({_services.get(), [this](const SceneLoadingArgs& e) { OnSceneWillLoad(e); }});
  scenes.SceneDidLoad.Add({_services.get(), [](const SceneLoadingArgs& e) {
                             Raise(Events::SceneWasLoadedEvent(e.GetSceneName()));
                           }});
  ILoginService& login = *ServiceLocator::GetLoginService();
  login.LoginNewUser.Add({_services.get(), [this](const LoggedUserData&) { OnSuccessfullLogin(); }});
  // From here on a kill loses no more than some seconds.
  Listen<Events::MainTutorialFinishedEvent>(
      {_services.get(), [](const Events::MainTutorialFinishedEvent&) { SetIsSyncing(true); }});
  _failures = Make<FailureHandler>(login, *ServiceLocator::GetGameStateManager(), _splash.get());
  // A listener of every level comes before all of the restart's actions; the clean-up silences it.
  ServiceLocator::GetAppEvents()->GetGameWillRestart().Add(
      Quarrow::AppEvents::LevelListener(_services.get(), [this](int) { ReloadGame(); }));
}

void GameManager::HandleLog(const std::string& logString, const std::string& stackTrace,
                            Engine::LogKind type) {
  Events::EventLog event;
  event.LogString = logString;
  event.StackTrace = stackTrace;
  event.Type = type;
  Raise(event);
}

// ---- from the login to the first scene ----

void GameManager::OnSuccessfullLogin() {
  if (_splash) _splash->NotifySuccessfulLogin();
  _services->InitializeGameStateDependantServices();
  SetIsSyncing(HasCompletedMainTutorial());
  InitializePrompts();
  AfterLogin::CatchUp();
  Raise(Events::PreFirstSceneLoadedEvent());

  if (RejoinMatch()) return;
  AfterLogin::SurrenderInterruptedTrainingBattle();
  ServiceLocator::GetNetworkConnectionsController()->ClearConnectID();
  LoadFirstScene();
  AfterLogin::StartPreloading();
}

void GameManager::InitializePrompts() {
  if (_appRater) return;
  const auto& device = *ServiceLocator::GetDeviceInfo();
  auto& storage = *ServiceLocator::GetStorageInfo();
  _appRater.Make(device, storage).Init(*ServiceLocator::GetGameData());
  _activeNotifications.Make(device, storage).Init(*ServiceLocator::GetGameData());
}

bool GameManager::RejoinMatch() {
  const auto login = ServiceLocator::GetLoginService()->GetQuarrowLogin().GetData();
  if (!login || !login->MatchData) return false;
  const auto network = ServiceLocator::GetNetworkConnectionsController();
  network->SetIsSinglePlayerMode(false);
  network->Reconnect(login->MatchData);

  Model::Game::Leagues::LeagueUtils::ChooseArena();
  const auto player = ServiceLocator::GetUserData();
  player->SendPlayerBattleData({_services.get(), [this, arena = player->BattleSceneBundle] {
                                  DownloadSceneAsyncUpdatingSplashscreen(arena);
                                }});
  return true;
}

void GameManager::LoadFirstScene() {
  if (HasCompletedMainTutorial() || !HasToLoadArena())
    return LoadSceneAsyncUpdatingSplashscreen(SceneNames::kBuildmap);
  const auto* training = ServiceLocator::GetGameData()->GetLeagues().GetTrainingLeagueModel();
  DownloadSceneAsyncUpdatingSplashscreen(Engine::Require(training)->BattleSceneBundle);
}

void GameManager::DownloadSceneAsyncUpdatingSplashscreen(const std::string& sceneName) {
  Run(SceneTransitionManager::DownloadAndGoToSceneWithoutTransition(
      sceneName, {_services.get(), [this](const std::string& message) {
                    if (SceneTransitionManager::IsError(message)) return _failures->OnFirstSceneFailed();
                    LoadSceneAsyncUpdatingSplashscreen(message);
                  }}));
}

void GameManager::LoadSceneAsyncUpdatingSplashscreen(const std::string& sceneName) {
  SceneManager::GetInstance()->AddSceneAsync(
      sceneName, {_services.get(), [this](SceneLoadingArgs& load) {
                    if (_splash) _splash->UpdateBuildmapLoadProgress(load.GetLoadingProgress());
                    if (!load.IsSceneActivated()) return;
                    if (_splash) _splash->NotifyBuildmapLoadFinished();
                    LoadGameScene(load.GetSceneName());
                  }});
}

// ---- scenes ----

void GameManager::LoadGameScene(const std::string& sceneName) {
  if (IsInitialScene(sceneName)) {
    LoadFirstScene();
  } else if (sceneName == SceneNames::kBuildmap) {
    _leavingPlayerUserData = nullptr;
    SetIsSyncing(HasCompletedMainTutorial() && !IsVisitingOtherPlayers());
    AddScenes(SceneNames::kBuildmapUI, SceneNames::kBuildmapIslands, {this, &GameManager::InitSceneBuildmap});
  } else if (sceneName.find("Arena") != sceneName.npos) {
    SetIsSyncing(false);
    AddScenes(SceneNames::kBattle, SceneNames::kBattleUI, {this, &GameManager::InitSceneZIZ});
  }
}

void GameManager::AddScenes(const char* first, const char* second, Callback<void()> then) {
  const SceneManager::StepCallback finish(_services.get(), [then](SceneLoadingArgs&) { then(); });
  SceneManager::GetInstance()->AddScene(first, {_services.get(), [second, finish](SceneLoadingArgs&) {
                                                  SceneManager::GetInstance()->AddScene(second, finish);
                                                }});
}

void GameManager::InitSceneBuildmap() {
  ServiceLocator::GetGUIController()->FindUI();
  GetNewestSceneController().InitScene({_services.get(), [] {
                                          ServiceLocator::GetGUIController()->InitBuildmap();
                                          AudioManager::ApplySwitches();
                                          RaiseMusic(Sounds::MusicBuildmap);
                                        }});
}

void GameManager::InitSceneZIZ() {
  Raise(Events::PostFirstSceneLoadedEvent());
  _services->LeaveMap();
  if (const auto alliance = ServiceLocator::GetSocialService()) alliance->Uninitialize();
  GetNewestSceneController().InitScene({_services.get(), [] { AudioManager::ApplySwitches(); }});
}

void GameManager::RegisterSceneController(ISceneController& controller) {
  UnregisterSceneController(controller);
  _sceneControllers.emplace_back(&controller);
}

void GameManager::UnregisterSceneController(const ISceneController& controller) {
  std::erase_if(_sceneControllers,
                [&](const auto& listed) { return !listed || listed.Get() == &controller; });
}

ISceneController& GameManager::GetNewestSceneController() const {
  if (_sceneControllers.empty()) throw Engine::InvalidOperationError("The scene has no controller");
  return *_sceneControllers.back();
}

void GameManager::OnSceneWillLoad(const SceneLoadingArgs& e) {
  if (e.IsLoadingAdditive()) return;
  for (const Ref<ISceneController>& controller : std::vector(_sceneControllers)) {
    if (controller && controller->GetSceneName() != e.GetSceneName()) controller->CleanScene({});
  }
}

// ---- other players' islands ----

void GameManager::VisitOtherPlayersIsland(const Quarrow::Attributes::Attr& userDataAttr) {
  const auto visited =
      Make<Model::User::UserData>(*ServiceLocator::GetGameData(), *ServiceLocator::GetEventDispatcher());
  visited->Load(userDataAttr);
  ServiceLocator::GetTutorialManager()->Uninitialize();
  ServiceLocator::GetGoalsController()->Uninitialize();
  _services->LeaveMap();
  EndVisit();
  _otherPlayerUserData.Reset(visited);
  visited->SetupForVisiting();
  SetIsSyncing(false);
  SceneTransitionManager::SwitchToScene(SceneNames::kBuildmap);
}

void GameManager::ReturnToIsland() {
  _services->LeaveMap();
  EndVisit();
  ServiceLocator::GetTutorialManager()->Init(*ServiceLocator::GetGameData(), *ServiceLocator::GetUserData());
  SetIsSyncing(HasCompletedMainTutorial());
  SceneTransitionManager::SwitchToScene(SceneNames::kBuildmap);
}

void GameManager::EndVisit() {
  if (!IsVisitingOtherPlayers()) return;
  _leavingPlayerUserData = _otherPlayerUserData.Reset();
  ServiceLocator::GetGameStateManager()->ProvideUserData();
}

// ---- restarts ----

void GameManager::ReloadGame() {
  if (!_services || _services->IsGone()) return;
  Cleanup();
  Run(Restart());
}

void GameManager::Cleanup() {
  EndVisit();
  StopRoutines();
  LogCallbackHandler::UnregisterLogCallback({this, &GameManager::HandleLog});
  _failures->MarkGone();
  _services->Cleanup();
}

void GameManager::ReleaseServices() {
  _failures = nullptr;
  _splash = nullptr;
  _leavingPlayerUserData = nullptr;
  _services = nullptr;
}

Routine GameManager::Restart() {
  SceneManager& scenes = *SceneManager::GetInstance();
  while (scenes.IsLoadingScene()) co_yield NextFrame{};
  const std::string& initial = scenes.GetInitialSceneName();
  scenes.ChangeSceneTo(initial == SceneNames::kIntro ? SceneNames::kSplash : initial);
  // The old screens are freed at the end of the frame in which their scene went, and the old state after
  // them.
  while (scenes.IsLoadingScene()) co_yield NextFrame{};
  co_yield NextFrame{};
  ReleaseServices();
  Routine start = StartTheGame();
  co_yield start;
}

void GameManager::ResetGame() {
  constexpr const char* kEnvironment =
      Quarrow::Base::PersistentBackendEnvironmentStorage::SelectedBackendEnvPrefsKey;
  if (_appRater) _appRater->RemoveKeys();
  if (_activeNotifications) _activeNotifications->RemoveKeys();
  Engine::Preferences& preferences = Engine::Preferences::Get();
  const std::string environment = preferences.GetText(kEnvironment);
  preferences.DeleteAll();
  preferences.SetText(kEnvironment, environment);
  EndVisit();
  ServiceLocator::GetGameStateManager()->ResetGameState();
}

void GameManager::CleanCache() {
  DownloadManager::GetInstance().DisposeAll();
  AssetManager::GetInstance().Dispose();
  Engine::BundleCache::Get().Clear();
}

// ---- the app's life ----

void GameManager::OnPause(bool isPaused) {
  if (isPaused) {
    Raise(Events::AppSuspended());
  } else {
    Raise(Events::AppResumed());
  }
  if (const auto state = ServiceLocator::GetGameStateManager()) state->SaveUserData();
}

void GameManager::FinishSending(Callback<void()> finish) {
  const auto queue = ServiceLocator::GetCommandQueue();
  if (!queue) return finish();
  const auto state = ServiceLocator::GetGameStateManager();
  // Before the login, a restart may still owe the backend what was played last.
  if (!state || !state->HasLoadedPlayer())
    return queue->SendLeftovers({this, [finish](const auto&) { finish(); }});
  queue->Flush();
  queue->Send(std::move(finish));
  // Without a line the next start sends it, before it logs in.
  queue->KeepUnanswered();
}

void GameManager::SaveAndFinishSending(Callback<void()> finish) {
  if (HasCompletedMainTutorial()) ServiceLocator::GetGameStateManager()->ForceSaveUserData();
  FinishSending(std::move(finish));
}

void GameManager::CloseScenes() {
  if (_services && !_services->IsGone()) Cleanup();
  StopRoutines();
  Engine::Scenes& scenes = Engine::World::Get().GetScenes();
  for (const Engine::Scene* scene : scenes.GetLoaded()) scenes.Unload(scene->GetName());
}

void GameManager::DestroyServices() {
  ReleaseServices();
  _activeNotifications.Reset();
  _appRater.Reset();
  _frameworkServices = nullptr;
}

void GameManager::OnQuit() {
  if (const auto reporter = ServiceLocator::GetCrashReporter()) reporter->Disable();
}

void GameManager::SingletonDestroyed() {
  Engine::Preferences::Get().Delete("CurrentLanguageDebug");
}

void GameManager::NotifyInstanceRepeated() {
  PrintLog("Found repeated instance of singleton {0} in gameobject {1} Destroying ", "GameManager",
           GetObject()->GetName());
  Engine::Destroy(GetObject());
}

}  // namespace KT::Common::Services
