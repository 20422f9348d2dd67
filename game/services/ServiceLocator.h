#pragma once

#include <deque>
#include <vector>

#include "framework/core/scene/SceneBehaviourSingleton.h"
#include "game/services/Forward.h"
#include "game/utils/Service.h"

namespace KT {

/// The one place through which game code reaches the shared services:
///
///     ServiceLocator::GetEventDispatcher()->Raise(OpenShopEvent());
///     if (auto tutorials = ServiceLocator::GetTutorialManager()) …
///
/// It includes none of them, so a source pays only for the headers of those that it calls. A service is there
/// for as long as its owner holds a `Provided` for it.
class ServiceLocator final : public Quarrow::Utils::SceneBehaviourSingleton<ServiceLocator> {
 public:
  using Action = Engine::Callback<void()>;

  // The game's state. `GetUserData` is the visited player's while another island is shown.
  static Service<::KT::Model::Game::GameData> GetGameData() { return {}; }
  static Service<::KT::Model::User::UserData> GetUserData() { return {}; }
  static Service<::KT::Common::Services::Providers::BackendGameStateProvider> GetGameStateManager() {
    return {};
  }
  static Service<::Game::Model::Tournaments::SeasonWatcher> GetSeasonWatcher() { return {}; }

  // The framework's services, which belong to the dependency container.
  static Service<::Quarrow::Dependency::DependencyContainer> GetContainer() { return {}; }
  static Service<::Quarrow::Utils::EngineUpdateRunner> GetUpdateRunner() { return {}; }
  static Service<::Quarrow::ServerMessaging::IMessageCenter> GetMessageCenter() { return {}; }
  static Service<::Quarrow::Attributes::IAttrStorage> GetStorageInfo() { return {}; }
  static Service<::Quarrow::Hardware::IDeviceInfo> GetDeviceInfo() { return {}; }
  static Service<::Quarrow::AppEvents::IAppEvents> GetAppEvents() { return {}; }
  static Service<::Quarrow::Network::IHttpClient> GetHttpClient() { return {}; }
  static Service<::Quarrow::ServerSync::ICommandQueue> GetCommandQueue() { return {}; }
  static Service<::Quarrow::ServerSync::CommandReceiver> GetCommandReceiver() { return {}; }
  static Service<::Quarrow::ServerEvents::IEventTracker> GetEventTracker() { return {}; }
  static Service<::Quarrow::Crash::IBreadcrumbManager> GetBreadcrumbManager() { return {}; }
  static Service<::Quarrow::Crash::ICrashReporter> GetCrashReporter() { return {}; }
  static Service<::Quarrow::Purchase::IGamePurchaseStore> GetPurchaseStore() { return {}; }
  static Service<::Quarrow::Utils::NativeCallsHandler> GetNativeCallsHandler() { return {}; }
  static Service<::Quarrow::Locale::ILocalizationManager> GetLocalizationManager() { return {}; }
  static Service<::Quarrow::Social::IFacebook> GetFacebook() { return {}; }
  static Service<::Quarrow::QualityStats::QuarrowQualityStats> GetQuarrowQualityStats() { return {}; }
  static Service<::Quarrow::Helpshift::IHelpshift> GetHelpshift() { return {}; }
  static Service<::Quarrow::Marketing::IMarketingAttributionManager> GetMarketingManager() { return {}; }
  static Service<::Quarrow::Connection::ConnectionManager> GetConnectionManager() { return {}; }
  static Service<::Quarrow::Social::AlliancesManager> GetAlliancesManager() { return {}; }

  // The game's services, which are made anew at each restart.
  static Service<::Quarrow::ScriptEvents::EventDispatcher> GetEventDispatcher() { return {}; }
  static Service<::Quarrow::NotificationDispatcher> GetNotificationDispatcher() { return {}; }
  static Service<::KT::Common::Services::ILoginService> GetLoginService() { return {}; }
  static Service<::KT::BuildMap::Services::GUIController> GetGUIController() { return {}; }
  static Service<::KT::BuildMap::Services::MapHud> GetMapHud() { return {}; }
  static Service<::KT::Common::Services::GameFunctionalityConfiguration> GetGameFunctionalityConfiguration() {
    return {};
  }
  static Service<::KT::BuildMap::Services::TutorialManager> GetTutorialManager() { return {}; }
  static Service<::KT::Common::Services::AudioManager> GetAudioManager() { return {}; }
  static Service<::KT::Common::Services::ButtonManager> GetButtonManager() { return {}; }
  static Service<::KT::BuildMap::Services::AchievementsManager> GetAchievementsManager() { return {}; }
  static Service<::KT::TrackingManager> GetTrackingManager() { return {}; }
  static Service<::KT::Common::Services::PreloadManager> GetPreloadManager() { return {}; }
  static Service<::KT::Common::Services::EBLObjectPool> GetEBLObjectPool() { return {}; }
  static Service<::Quarrow::Touches::TouchDispatcher> GetTouchDispatcher() { return {}; }
  static Service<::KT::DragonManager> GetDragonManager() { return {}; }
  static Service<::KT::BuildMap::Services::BuildingManager> GetBuildingManager() { return {}; }
  static Service<::KT::InAppPurchaseManager> GetInAppPurchaseManager() { return {}; }
  static Service<::KT::Common::Services::Social::SocialManager> GetSocialManager() { return {}; }
  static Service<::KT::Common::Services::GoalsController> GetGoalsController() { return {}; }
  static Service<::KT::Common::Services::KTAppRater> GetAppRater() { return {}; }
  static Service<::KT::Common::Services::KTActiveNotifications> GetActiveNotifications() { return {}; }
  static Service<::KT::Common::Services::KTNotificationManager> GetNotificationManager() { return {}; }
  static Service<::KT::KTCrossPromotionManager> GetCrossPromotionManager() { return {}; }
  static Service<::Quarrow::PerformanceSettings::KTPerformanceSettingsManager>
  GetPerformanceSettingsManager() {
    return {};
  }
  static Service<::KT::Leagues::LeaguesManager> GetLeaguesManager() { return {}; }
  static Service<::KT::Common::Services::SocialService> GetSocialService() { return {}; }
  static Service<::KT::Model::Game::Missions::MissionsManager> GetMissionsManager() { return {}; }
  static Service<::Game::Network::Controllers::NetworkConnectionsController>
  GetNetworkConnectionsController() {
    return {};
  }
  static Service<::Game::DeterministicBattle::Battle::BattleSimulator> GetBattleSimulator() { return {}; }

  // Components of the home map, while its scene is loaded.
  static Service<::KT::BuildMap::BuildMapController> GetBuildMapController() { return {}; }
  static Service<::Quarrow::TileMap::Camera::CameraManager> GetCameraManager() { return {}; }

  // While a battle's scene is loaded. The map is the replay's while one plays.
  static Service<::KT::BattleController> GetBattleController() { return {}; }
  static Service<::Game::DeterministicBattle::Controller::MapController> GetMap() { return {}; }

  /// Runs at the end of the registry's next frame step, or of the running one.
  void CallMethodNextUpdate(Action method);
  void CallMethodNextFrame(Action method);
  /// The delay is in scaled time.
  void ExecuteDelayedAction(float delaySecs, Action action);
  /// Runs the action now and then after every `secs` of scaled time, until `StopRepeatedActions`.
  void UpdateEach(float secs, Action action);
  void StopRepeatedActions();

  /// Raised in each frame before the queued methods run, for services without a scheduler of their own.
  Engine::Event<> Updating;

  void OnFrame() override;

 private:
  std::deque<Action> _queuedMethods;
  std::vector<std::shared_ptr<Engine::RunningRoutine>> _activeCoroutines;

  BOOST_DESCRIBE_CLASS(ServiceLocator, (SingletonBehaviour), (), (), ())
};

}  // namespace KT
