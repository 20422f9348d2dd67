#pragma once

#include <memory>

#include "game/services/Forward.h"
#include "game/utils/EngineNames.h"
#include "game/utils/Service.h"

namespace Quarrow::Attributes {
class AttrDic;
}
namespace KT::BuildMap {
class MapServices;
}
namespace KT::BuildMap::Services {
class BattlePanels;
}
namespace KT::BuildMap::UI::HUD {
class HudScreenMaker;
}
namespace KT {
class BattleServices;
class ChestServices;
class TutorialServices;
}  // namespace KT
namespace KT::Model::User {
struct IShortagePrompts;
}
namespace KT::Common::Services::Providers {
class BackendLoginProvider;
}

namespace KT::Common::Services {

class AllianceServices;
class ConnectionScreens;

/// Owns the game's services from one start-up to the next restart, and provides them to the registry.
///
/// They come in three stages: with the constructor, before the login, and after it. `Cleanup` ends their work
/// and silences every callback that has this object as its guard. The object itself is destroyed once the old
/// scene has gone, whose screens may still point into the player's state.
class GameServices final : public Watched {
 public:
  /// The interface root goes on the host, which outlasts scenes.
  GameServices(Quarrow::Dependency::DependencyContainer& container, SceneObject& host);
  ~GameServices() override;

  /// Makes the login and the provider of the game's state, and the services that listen to the login.
  void SetupServicesForBackend();
  void InitializeGameStateDependantServices();
  /// The home map is about to give way to a battle, or to another player's.
  void LeaveMap();
  void Cleanup();

 private:
  using Dictionary = std::shared_ptr<Quarrow::Attributes::AttrDic>;

  void InitializeAlliance(const Dictionary& allianceAttr, const Dictionary& cardsInBox, int extraMana);
  void ListenToTheApp();
  void Update();
  void OnWasOnBackground();

  Quarrow::Dependency::DependencyContainer& _container;
  Provided<Quarrow::Locale::ILocalizationManager> _localizationManager;

  // They are destroyed from the last to the first: each may point at those before it.
  Owned<Quarrow::ScriptEvents::EventDispatcher> _eventDispatcher;
  std::shared_ptr<Providers::BackendLoginProvider> _loginProvider;
  Provided<ILoginService> _loginService;
  Owned<Providers::BackendGameStateProvider> _gameStateProvider;
  Owned<Quarrow::NotificationDispatcher> _notificationDispatcher;
  Owned<GameFunctionalityConfiguration> _gameFunctionalityConfiguration;
  Owned<AudioManager> _audioManager;
  Owned<ButtonManager> _buttonManager;
  Owned<BuildMap::Services::AchievementsManager> _achievementsManager;
  Owned<Model::User::IShortagePrompts> _shortagePrompts;
  Owned<TrackingManager> _trackingManager;
  Owned<PreloadManager> _preloadManager;
  Owned<EBLObjectPool> _objectPool;
  std::shared_ptr<ConnectionScreens> _connectionScreens;
  std::unique_ptr<BattleServices> _battleServices;
  Owned<::Game::Network::Controllers::NetworkConnectionsController> _networkConnectionsController;
  Ref<BuildMap::Services::GUIController> _guiComponent;
  Provided<BuildMap::Services::GUIController> _guiController;
  Owned<BuildMap::Services::MapHud> _mapHud;
  std::unique_ptr<BuildMap::Services::BattlePanels> _battlePanels;
  std::unique_ptr<BuildMap::UI::HUD::HudScreenMaker> _hudScreenMaker;
  std::shared_ptr<BuildMap::MapServices> _map;
  std::unique_ptr<ChestServices> _chests;
  Owned<InAppPurchaseManager> _inAppPurchaseManager;
  std::shared_ptr<TutorialServices> _tutorials;
  Owned<Model::Game::Missions::MissionsManager> _missionsManager;
  Owned<GoalsController> _goalsController;
  Owned<KTNotificationManager> _notificationManager;
  Owned<KTCrossPromotionManager> _crossPromotionManager;
  Owned<Quarrow::PerformanceSettings::KTPerformanceSettingsManager> _performanceSettingsManager;
  Owned<KT::Leagues::LeaguesManager> _leaguesManager;
  Owned<Social::SocialManager> _socialManager;
  std::unique_ptr<AllianceServices> _alliance;
};

}  // namespace KT::Common::Services
