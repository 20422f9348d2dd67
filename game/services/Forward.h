#pragma once

// The classes of the shared services, by name only.

namespace Game::DeterministicBattle::Battle {
class BattleSimulator;
}
namespace Game::DeterministicBattle::Controller {
class MapController;
}
namespace Game::Model::Tournaments {
class SeasonWatcher;
}
namespace Game::Network::Controllers {
class NetworkConnectionsController;
}
namespace KT {
class BattleController;
class DragonManager;
class InAppPurchaseManager;
class KTCrossPromotionManager;
class TrackingManager;
}  // namespace KT
namespace KT::BuildMap {
class BuildMapController;
}
namespace KT::BuildMap::Services {
class AchievementsManager;
class BuildingManager;
class GUIController;
class MapHud;
class TutorialManager;
}  // namespace KT::BuildMap::Services
namespace KT::Common::Services {
class AudioManager;
class ButtonManager;
class EBLObjectPool;
class GameFunctionalityConfiguration;
class GoalsController;
class ILoginService;
class KTActiveNotifications;
class KTAppRater;
class KTNotificationManager;
class PreloadManager;
class SocialService;
}  // namespace KT::Common::Services
namespace KT::Common::Services::Providers {
class BackendGameStateProvider;
}
namespace KT::Common::Services::Social {
class SocialManager;
}
namespace KT::Leagues {
class LeaguesManager;
}
namespace KT::Model::Game {
class GameData;
}
namespace KT::Model::Game::Missions {
class MissionsManager;
}
namespace KT::Model::User {
class UserData;
}
namespace Quarrow {
class NotificationDispatcher;
}
namespace Quarrow::AppEvents {
class IAppEvents;
}
namespace Quarrow::Attributes {
class IAttrStorage;
}
namespace Quarrow::Connection {
class ConnectionManager;
}
namespace Quarrow::Crash {
class IBreadcrumbManager;
class ICrashReporter;
}  // namespace Quarrow::Crash
namespace Quarrow::Dependency {
class DependencyContainer;
}
namespace Quarrow::Hardware {
struct IDeviceInfo;
}
namespace Quarrow::Helpshift {
class IHelpshift;
}
namespace Quarrow::Locale {
class ILocalizationManager;
}
namespace Quarrow::Marketing {
class IMarketingAttributionManager;
}
namespace Quarrow::Network {
class IHttpClient;
}
namespace Quarrow::PerformanceSettings {
class KTPerformanceSettingsManager;
}
namespace Quarrow::Purchase {
class IGamePurchaseStore;
}
namespace Quarrow::QualityStats {
class QuarrowQualityStats;
}
namespace Quarrow::ScriptEvents {
class EventDispatcher;
}
namespace Quarrow::ServerEvents {
class IEventTracker;
}
namespace Quarrow::ServerMessaging {
class IMessageCenter;
}
namespace Quarrow::ServerSync {
class CommandReceiver;
class ICommandQueue;
}  // namespace Quarrow::ServerSync
namespace Quarrow::Social {
class AlliancesManager;
class IFacebook;
}  // namespace Quarrow::Social
namespace Quarrow::TileMap::Camera {
class CameraManager;
}
namespace Quarrow::Touches {
class TouchDispatcher;
}
namespace Quarrow::Utils {
class EngineUpdateRunner;
class NativeCallsHandler;
}  // namespace Quarrow::Utils
