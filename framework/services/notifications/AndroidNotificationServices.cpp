/*
 * Passes notifications to a bridge class on the phone, and gets the push token by polling that
 * class from a coroutine. However the polling ends, Announce stores the outcome and answers those
 * who were waiting; anyone who registers later is answered from the stored outcome.
 */
#include "framework/services/notifications/AndroidNotificationServices.h"

#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "framework/core/platform/NativeUtils.h"

namespace Quarrow::Notifications {

BaseNotificationServices::BaseNotificationServices(Utils::ICoroutineRunner* runner) : _runner(runner) {
  if (!runner) throw Engine::ArgumentError("ICoroutineRunner cannot be null or empty!");
}

void BaseNotificationServices::RegisterForRemoteToken(TokenDelegate callback) {
  // Tests whether an outcome is present, not whether the token has text. After a failed wait the
  // callback therefore gets false and an empty token at once.
  if (_pushToken) {
    callback(_isValid, *_pushToken);
  } else {
    _tokenListeners.push_back(std::move(callback));
  }
}

bool BaseNotificationServices::UserAllowsNofitication() const {
  return Utils::NativeUtils::UserAllowNotification();
}

void BaseNotificationServices::Announce(bool isValid, std::string token) {
  _isValid = isValid;
  _pushToken = token;
  // The list is emptied before the first call, so a listener hears one outcome only. One that
  // registers again from inside its call is answered from the token stored above, and does not
  // alter the list being walked.
  for (const TokenDelegate& listener : std::exchange(_tokenListeners, {})) listener(isValid, token);
}

AndroidNotificationServices::AndroidNotificationServices(Utils::ICoroutineRunner* runner)
    : BaseNotificationServices(runner),
      _plugin(Engine::FindPlatformClass("es.quarrow.engine.notification.NotificationBridge")) {}

void AndroidNotificationServices::Schedule(const Notification& notification) {
  if (_plugin)
    _plugin->Call("schedule",
                  {0, notification.GetFireDelay(), notification.GetTitle(), notification.GetMessage()});
}

void AndroidNotificationServices::ClearReceived() {
  if (_plugin) _plugin->Call("clearReceived", {});
}

void AndroidNotificationServices::CancelPending() {
  if (_plugin) _plugin->Call("cancelPending", {});
}

void AndroidNotificationServices::RequestPermissions() {
  // A running wait is left alone, so repeated requests do not poll side by side. Once it is done,
  // a new request may start another, whose outcome replaces the stored one.
  if (!_plugin || (_tokenWait && !_tokenWait->IsDone())) return;
  _plugin->Call("registerForRemote", {});
  _tokenWait = _runner->StartCoroutine(WaitForToken());
}

Engine::Routine AndroidNotificationServices::WaitForToken() {
  const Engine::Time& time = Engine::World::Get().GetTime();
  // Unscaled time, like the pause in real seconds below, keeps the limit the same when the game's
  // time is slowed or stopped.
  const double start = time.GetUnscaledNow();
  std::string token;
  // Asks about once a second. A token found on the third query ends the wait after some two
  // seconds; with neither token nor error it gives up after 30.
  while (time.GetUnscaledNow() - start < PushTokenTimeout) {
    token = Engine::AsText(_plugin->Call("getNotificationToken", {}));
    const std::string error = Engine::AsText(_plugin->Call("getNotificationTokenError", {}));
    if (!token.empty() || !error.empty()) break;
    const Engine::RealSeconds pause{1};
    co_yield pause;
  }
  // The token alone decides: if one poll brings both a token and an error, it counts as success.
  if (token.empty()) {
    OnRequestPermissionsFail();
  } else {
    OnRequestPermissionsSuccess(token);
  }
}

void AndroidNotificationServices::Dispose() {
  // Cleared while being stopped, so a second call finds nothing to do.
  if (_tokenWait) std::exchange(_tokenWait, nullptr)->Stop();
}

}  // namespace Quarrow::Notifications
