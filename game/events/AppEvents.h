#pragma once

#include "engine/core/Console.h"
#include "game/events/GameEvent.h"

/// The app, its start and its scenes, and what goes wrong with them.
namespace KT::Common::Events {

struct AppSuspended : GameEvent {};
struct AppResumed : GameEvent {};
struct TryLoginEvent : GameEvent {};
struct GameDataLoadedEvent : GameEvent {};
struct PreFirstSceneLoadedEvent : GameEvent {};
struct PostFirstSceneLoadedEvent : GameEvent {};
/// The splash screen tells of it, and offers a restart.
struct FirstSceneFailedEvent : GameEvent {
  // In the player's language.
  std::string Title;
  std::string Text;
};
struct FinishedLoadingQueuedAssets : GameEvent {};
struct ChangedGameFunctionalityConfigurationEvent : GameEvent {};
struct IntroFinishedEvent : GameEvent {};
struct IntroFinishedAndShowSwitchAccountsEvent : GameEvent {};

/// Raised before and after a part of the game's state is read.
struct ParsingEvent : GameEvent {
  enum class ParsedElement : int {
    UserDataAttr,
    GameData,
    UserData,
    AllianceAttr,
    MsgsAttr,
    Alliance,
    Msgs,
    CardsInBox,
    Offers
  };
  ParsedElement Element = ParsedElement::UserDataAttr;
};
struct StartParsingEvent : ParsingEvent {};
struct EndParsingEvent : ParsingEvent {};

struct SceneLoadedEvent : GameEvent {
  explicit SceneLoadedEvent(std::string sceneName = {}) : SceneName(std::move(sceneName)) {}
  std::string SceneName;
};
struct SceneWasLoadedEvent : GameEvent {
  explicit SceneWasLoadedEvent(std::string sceneName = {}) : SceneName(std::move(sceneName)) {}
  std::string SceneName;
};

/// Sets the engine's time scale: 0 pauses, 1 is normal.
struct TimeScaleEvent : GameEvent {
  explicit TimeScaleEvent(int timeScale = 0) : TimeScale(timeScale) {}
  int TimeScale;
};

struct LoginErrorEvent : GameEvent {
  std::string ErrorType;
  std::string ErrorCode;
  std::string ErrorDescription;
};
struct GameConfigErrorEvent : GameEvent {
  int ItemId = 0;
  std::string ItemType;
  std::string ErrorType;
};
struct NetworkConnectionErrorEvent : GameEvent {
  int ErrorCode = 0;
  std::string ErrorDescription;
  std::string ErrorDetail;
};

/// A line of the engine's log.
struct EventLog : GameEvent {
  std::string LogString;
  std::string StackTrace;
  Engine::LogKind Type = Engine::LogKind::Error;
};
struct EngineExceptionEvent : GameEvent {
  std::string Os;
  std::string Device;
  std::string Uid;
  std::string Message;
  std::string Trace;
  int ExceptionType = 0;
};
struct MobileCrashTriggeredEvent : GameEvent {
  std::string Os;
  std::string Device;
  std::string Uid;
  std::string Uuid;
  int Crash_timestamp = 0;
  int ErrorType = 0;
};

struct FacebookLinkEvent : GameEvent {
  std::string Email;
  int AgeRange = 0;
  std::string Gender;
  std::string Locale;
  float Timezone = 0;
  std::int64_t Uid = 0;
  bool Confirm = false;
  std::string Decision;
  int LinkStatusCode = 0;
};
struct FacebookUnlinkEvent : GameEvent {};

struct VisitEvent : GameEvent {
  std::int64_t HostUid = 0;
  int HostRanking = 0;
  int UserRanking = 0;
  bool IsFriend = false;
};

/// A step of asking the player to rate the game.
struct RateAppEvent : GameEvent {
  int Order = 0;
  std::string Action;
  bool OpenPopup = false;
};
/// A step of asking the player to allow notifications.
struct ActivePushNotificationEvent : GameEvent {
  int Order = 0;
  bool Result = false;
  std::string Action;
};
struct NotificationPopupEvent : GameEvent {
  int Order = 0;
  bool Result = false;
  std::string Action;
};
struct NotificationsEvent : GameEvent {
  std::string Token;
  std::string Context;
};

}  // namespace KT::Common::Events

namespace KT::BuildMap::UI::SplashScreen::Controllers {
struct SplashScreenEndEvent : KT::Common::Events::GameEvent {};
}  // namespace KT::BuildMap::UI::SplashScreen::Controllers

namespace KT::BuildMap::UI::LoadingScreen::Controllers {
struct LoadingScreenEndEvent : KT::Common::Events::GameEvent {};
}  // namespace KT::BuildMap::UI::LoadingScreen::Controllers
