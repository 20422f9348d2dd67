/*
 * Schedules notifications as the app leaves or quits, clears them on its return, and keeps the
 * backend informed of the push token. Both constructors end in Init, which subscribes to the app's
 * events and registers for the token. The loaded game and the token may come in either order, so
 * each arrival calls ReportPushToken and the later one gets through. Preferences hold what was
 * last accepted, which spares the backend an unchanged report.
 */
#include "framework/services/notifications/NotificationManager.h"

#include "engine/resources/Preferences.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/notifications/AndroidNotificationServices.h"
#include "framework/sync/ICommandQueue.h"
#include "framework/sync/StandardCommands.h"

namespace Quarrow::Notifications {
namespace {

// What the backend has last accepted.
constexpr const char* kPushTokenKey = "notifications_push_token";
constexpr const char* kAllowsKey = "player_allow_notification";

// Returns its argument, so that a null can be caught inside an initializer list, before the
// pointer is put to use.
template <class T>
T* Needed(T* argument, const std::string& name) {
  if (!argument) throw Engine::ArgumentError(name + " cannot be null or empty!");
  return argument;
}

}  // namespace

// The services made here are owned by _ownServices, which is declared ahead of _services and so is
// ready when its pointer is taken. The other constructor only borrows, and its caller must keep
// those services alive.
NotificationManager::NotificationManager(Utils::ICoroutineRunner* coroutineRunner,
                                         AppEvents::IAppEvents* appEvents,
                                         ServerSync::ICommandQueue* commandQueue)
    : _ownServices(Engine::Make<AndroidNotificationServices>(Needed(coroutineRunner, "coroutineRunner"))),
      _services(_ownServices.get()),
      _commandQueue(commandQueue) {
  Init(appEvents);
}

NotificationManager::NotificationManager(INotificationServices* services, AppEvents::IAppEvents* appEvents,
                                         ServerSync::ICommandQueue* commandQueue)
    : _services(Needed(services, "services")), _commandQueue(commandQueue) {
  Init(appEvents);
}

void NotificationManager::Init(AppEvents::IAppEvents* appEvents) {
  AppEvents::IAppEvents& events = *Needed(appEvents, "appEvents");
  // The event callbacks below share this guard, so one reset in Dispose ends them together. The
  // callbacks for the token and for the backend's reply are tied to the manager itself instead.
  Engine::Watched* guard = &_subscriptions.emplace();
  const Engine::Callback<void()> schedule{guard, [this] { ScheduleNotifications(); }};
  const Engine::Callback<void()> clear{guard, [this] { ClearNotifications(); }};
  events.GetGameWasLoaded().Add(0, {guard, [this] {
                                      _gameLoaded = true;
                                      ReportPushToken();
                                    }});
  // After the command queue has sent what the player did last.
  events.GetWillGoBackground().Add(-50, schedule);
  events.ApplicationQuit.Add(schedule);
  events.GetWasOnBackground().Add(0, clear);
  events.WasCovered.Add(clear);
  // This may call back before it returns, if a wait has already ended. The valid flag is ignored
  // on purpose of the report: a failed wait leaves an empty but known token, with which a
  // withdrawn permission can still be reported.
  _services->RegisterForRemoteToken({this, [this](bool, const std::string& token) {
                                       _pushToken = token;
                                       ReportPushToken();
                                     }});
  Reset();
}

void NotificationManager::Reset() {
  _services->CancelPending();
  _services->ClearReceived();
}

void NotificationManager::ScheduleNotifications() {
  // Clearing first keeps a second scheduling, such as going to the background and then quitting,
  // from adding duplicates.
  Reset();
  AddGameNotifications();
  // The list is swapped out, so each notification is handed over once and the next scheduling
  // starts from an empty list.
  for (const Notification& notification : std::exchange(_notifications, {}))
    _services->Schedule(notification);
}

void NotificationManager::ReportPushToken() {
  if (!_gameLoaded || !_pushToken || !_commandQueue) return;
  const std::string storedToken = Engine::Preferences::Get().GetText(kPushTokenKey);
  const bool allows = _services->UserAllowsNofitication();
  // Say "abc" was accepted with permission. The same token, still allowed, sends nothing; a new
  // token "def" sends "def" as allowed; a refusal sends "abc" as not allowed.
  if (*_pushToken == storedToken && allows == (Engine::Preferences::Get().GetInt(kAllowsKey) != 0)) return;

  // A permission is withdrawn for the token that the backend has.
  const std::string& token = allows ? *_pushToken : storedToken;
  // Happens when the player refuses and no token was ever accepted, or when permission is given
  // but the wait for a token failed.
  if (token.empty()) return;
  // The values are copied because the reply comes later, when the members may have changed.
  // Preferences are written only on success, so after an error the next call still sees a
  // difference and reports again.
  const auto onReply = [current = *_pushToken, allows](const std::shared_ptr<Attributes::Attr>&,
                                                       const Base::Error& error) {
    if (error.HasError()) return;
    Engine::Preferences& preferences = Engine::Preferences::Get();
    preferences.SetText(kPushTokenKey, current);
    preferences.SetInt(kAllowsKey, allows);
    preferences.Save();
  };
  _commandQueue->Add(ServerSync::PushEnabledCommand(token, allows), {this, onReply});
}

}  // namespace Quarrow::Notifications
