#include "game/boot/GameServices.h"

#include "engine/platform/Device.h"
#include "engine/scene/Park.h"
#include "engine/scene/World.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/platform/BackendEnvironment.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/crash/ICrashReporter.h"
#include "framework/services/locale/ILocalizationManager.h"
#include "framework/social/facebook/IFacebook.h"
#include "framework/social/google/IGoogle.h"
#include "framework/social/links/GooglePlayLink.h"
#include "game/battle/driver/BattleServices.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/screen/hud/BattlePanels.h"
#include "game/battle/screen/notices/ConnectionScreens.h"
#include "game/boot/HudScreenMaker.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/goals/achievements/AchievementsManager.h"
#include "game/goals/queues/GoalsController.h"
#include "game/hud/MapHud.h"
#include "game/hud/crosspromotion/KTCrossPromotionManager.h"
#include "game/leagues/LeaguesManager.h"
#include "game/map/MapServices.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/progress/MissionsManager.h"
#include "game/popups/resources/ResourcePopups.h"
#include "game/rewards/opening/ChestServices.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/services/KTPerformanceSettingsManager.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/backend/BackendGameStateProvider.h"
#include "game/services/backend/BackendLoginProvider.h"
#include "game/services/preload/EBLObjectPool.h"
#include "game/services/preload/PreloadManager.h"
#include "game/services/prompts/KTNotificationManager.h"
#include "game/shop/InAppPurchaseManager.h"
#include "game/social/accounts/SocialManager.h"
#include "game/social/service/AllianceServices.h"
#include "game/tracking/TrackingManager.h"
#include "game/tutorials/TutorialServices.h"
#include "game/ui/input/ButtonManager.h"
#include "game/ui/loading/SceneTransitionManager.h"
#include "game/ui/notifications/NotificationDispatcher.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Common::Services {

using Quarrow::Dependency::Resolve;

GameServices::GameServices(Quarrow::Dependency::DependencyContainer& container, SceneObject& host)
    : _container(container), _localizationManager(Resolve<Quarrow::Locale::ILocalizationManager>(container)) {
  Quarrow::Locale::LocalizationUtils::SetLookup(
      {this, [](const std::string& key, const std::string& fallback, bool forceNotDebug) {
         return ServiceLocator::GetLocalizationManager()->GetLocalization().Get(key, fallback, forceNotDebug);
       }});

  auto& dispatcher = _eventDispatcher.Make();
  _notificationDispatcher.Make();
  _gameFunctionalityConfiguration.Make();
  _audioManager.Make(dispatcher);
  _buttonManager.Make(dispatcher, *ServiceLocator::GetUpdateRunner());
  _achievementsManager.Make(dispatcher);
  _shortagePrompts.Reset(Make<ShortagePrompts>());
  _trackingManager.Make();
  _preloadManager.Make(dispatcher);
  _objectPool.Make();
  Listen<Events::TimeScaleEvent>([](const Events::TimeScaleEvent& e) {
    Engine::World::Get().GetTime().SetScale(static_cast<float>(e.TimeScale));
  });
  _connectionScreens = Make<ConnectionScreens>();
  _battleServices = std::make_unique<BattleServices>();
  _networkConnectionsController.Make();
  _guiComponent = host.Add<GUIController>();
  _guiController.Reset(_guiComponent.Get());
  _mapHud.Make();
  _battlePanels = std::make_unique<BattlePanels>();
  _hudScreenMaker = std::make_unique<BuildMap::UI::HUD::HudScreenMaker>();
  _map = Make<BuildMap::MapServices>();
  _chests = std::make_unique<ChestServices>();
  ServiceLocator::GetCrashReporter()->SendCrashesBeforeLogin();
  SceneTransitionManager::ResetRegisteredEvents();
  _inAppPurchaseManager.Make(*ServiceLocator::GetPurchaseStore());
  _tutorials = Make<TutorialServices>(dispatcher);
  _missionsManager.Make(dispatcher);
  _socialManager.Make(Resolve<Quarrow::Social::IGoogle>(container),
                      Resolve<Quarrow::Login::GooglePlayLink>(container));
  _socialManager->Connected.Add({&*_achievementsManager, &AchievementsManager::UpdateAllSocialAchievements});
  ServiceLocator::GetFacebook()->GetLoginPermissions() = {"public_profile", "user_friends"};
  ListenToTheApp();
}

GameServices::~GameServices() = default;

void GameServices::ListenToTheApp() {
  ServiceLocator::GetInstance()->Updating.Add({this, &GameServices::Update});
  ServiceLocator::GetAppEvents()->GetWasOnBackground().Add(std::numeric_limits<int>::max(),
                                                           {this, &GameServices::OnWasOnBackground});
}

void GameServices::SetupServicesForBackend() {
  auto& login = *Engine::Require(Resolve<Quarrow::Login::ILogin>(_container));
  const std::string url = Engine::Require(Resolve<Quarrow::Base::IBackendEnvironment>(_container))->GetUrl();
  _loginProvider = Make<Providers::BackendLoginProvider>(url, login, *_eventDispatcher);
  auto& state =
      _gameStateProvider.Make(*_eventDispatcher, *_loginProvider, *ServiceLocator::GetCommandQueue(),
                              *ServiceLocator::GetHttpClient(), *ServiceLocator::GetDeviceInfo());
  state.AllianceDataRead.Add({this, &GameServices::InitializeAlliance});
  _loginProvider->SetGameStateService(&state);
  _loginService.Reset(_loginProvider.get());
  _trackingManager->Init(state.GameStateLoaded, *_eventDispatcher, *ServiceLocator::GetEventTracker());

  _notificationManager
      .Make(ServiceLocator::GetUpdateRunner().Get(), ServiceLocator::GetAppEvents().Get(),
            ServiceLocator::GetCommandQueue().Get())
      .RequestPermissions();
  _crossPromotionManager.Make(*ServiceLocator::GetUpdateRunner(), *ServiceLocator::GetEventTracker(),
                              *_loginProvider, state.GameStateLoaded);
  _performanceSettingsManager.Make(login, ServiceLocator::GetStorageInfo().Get());
  _leaguesManager.Make(login, *_eventDispatcher);
}

void GameServices::InitializeAlliance(const Dictionary& allianceAttr, const Dictionary& cardsInBox,
                                      int extraMana) {
  if (_alliance) _alliance->Dispose();
  _alliance = std::make_unique<AllianceServices>(_container, _gameStateProvider->GetGameData(),
                                                 _gameStateProvider->GetUserData(), allianceAttr, cardsInBox,
                                                 extraMana);
}

void GameServices::InitializeGameStateDependantServices() {
  auto& gameData = _gameStateProvider->GetGameData();
  auto& userData = _gameStateProvider->GetUserData();
  _achievementsManager->Init(gameData, userData);
  _audioManager->Init(&userData);
  _notificationManager->Init(gameData, userData);
  _preloadManager->Init(gameData, userData);
  _objectPool->SetInstancesDivisor(_performanceSettingsManager->GetSettings().ObjectPoolInstancesDivisor);
  _map->InitAfterLogin();
  _tutorials->GetManager().Init(gameData, userData);
  _goalsController.Make(userData, *_eventDispatcher);
  _missionsManager->Init(gameData, userData);
  _socialManager->Init(userData, *_loginProvider);
}

void GameServices::Update() {
  _tutorials->GetManager().Update();
  if (_goalsController) _goalsController->Update();
  if (_alliance) _alliance->Update();
  _map->UpdateTouches();
  _missionsManager->Update();
  _map->UpdateDetail();
}

void GameServices::LeaveMap() {
  _map->LeaveMap();
}

/// The bars catch up with the gold that was made meanwhile.
void GameServices::OnWasOnBackground() {
  if (!_gameStateProvider || !_gameStateProvider->HasLoadedPlayer()) return;
  const auto& city = ServiceLocator::GetUserData()->GetCity();
  Events::ResourceUpdateEvent update;
  update.ResourceType = Model::Game::Resource::Type::GOLD;
  update.Amount = city.GetCurrentCapacityForResource(update.ResourceType);
  update.IsCityFull = city.GetRemainingCapacityForResource(update.ResourceType) == 0;
  Raise(update);
}

void GameServices::Cleanup() {
  MarkGone();
  _loginProvider->Dispose();
  _gameStateProvider->StopSaving();
  ServiceLocator::GetInstance()->StopRepeatedActions();
  SceneTransitionManager::CancelSwitch();
  // A battle may have been paused, or an opponent been searched.
  Engine::World::Get().GetTime().SetScale(1);
  Engine::Device::Get().KeepAwake(false);

  _tutorials->GetManager().Uninitialize();
  _map->LeaveMap();
  _map->MarkGone();
  _audioManager->Uninitialize();
  _achievementsManager->Uninitialize();
  if (_goalsController) _goalsController->Uninitialize();
  _buttonManager->Destroy();
  _inAppPurchaseManager->Uninitialize();
  _guiComponent->Uninitialize();
  _guiController.Reset();
  Engine::Park(_mapHud.Reset());
  Engine::Destroy(_guiComponent);
  _eventDispatcher->Clear();
  ServiceLocator::GetLocalizationManager()->Dispose();
  _notificationManager->Dispose();
  if (_alliance) _alliance->Dispose();
  _networkConnectionsController->Dispose();
  _battleServices->Dispose();
  _gameStateProvider->GetUserData().Dispose();
  _crossPromotionManager->Dispose();
  _leaguesManager->Dispose();
  _performanceSettingsManager->Dispose();
  _missionsManager->Dispose();

  _loginService.Reset();
  _gameStateProvider.Withdraw();
}

}  // namespace KT::Common::Services
