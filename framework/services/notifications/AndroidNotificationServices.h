#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "framework/core/IDisposable.h"
#include "framework/core/scheduling/ICoroutineRunner.h"
#include "framework/services/notifications/INotificationServices.h"

namespace Engine {
class PlatformObject;
}

namespace Quarrow::Notifications {

/// Keeps the push token, and those who wait for it.
class BaseNotificationServices : public INotificationServices,
                                 public virtual IDisposable,
                                 public Engine::Watched {
 public:
  explicit BaseNotificationServices(Utils::ICoroutineRunner* runner);

  void RegisterForRemoteToken(TokenDelegate callback) override;
  bool UserAllowsNofitication() const override;
  void Dispose() override {}

 protected:
  void OnRequestPermissionsSuccess(std::string token) { Announce(true, std::move(token)); }
  void OnRequestPermissionsFail() { Announce(false, {}); }

  Engine::Ref<Utils::ICoroutineRunner> _runner;

 private:
  void Announce(bool isValid, std::string token);

  /// Absent until a wait has ended; empty when it failed.
  std::optional<std::string> _pushToken;
  bool _isValid = false;
  std::vector<TokenDelegate> _tokenListeners;
};

/// Where the phone lacks the plugin, nothing is scheduled and no token is ever announced.
class AndroidNotificationServices final : public BaseNotificationServices {
 public:
  /// In seconds.
  static constexpr double PushTokenTimeout = 30;

  explicit AndroidNotificationServices(Utils::ICoroutineRunner* runner);

  void Schedule(const Notification& notification) override;
  void ClearReceived() override;
  void CancelPending() override;
  void RequestPermissions() override;
  void Dispose() override;

 private:
  Engine::Routine WaitForToken();

  Engine::Ref<Engine::PlatformObject> _plugin;
  std::shared_ptr<Engine::RunningRoutine> _tokenWait;
};

}  // namespace Quarrow::Notifications
