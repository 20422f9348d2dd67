#pragma once

#include <optional>
#include <vector>

#include "engine/core/Ref.h"
#include "framework/core/IDisposable.h"
#include "framework/services/notifications/INotificationServices.h"

namespace Quarrow::AppEvents {
class IAppEvents;
}
namespace Quarrow::ServerSync {
class ICommandQueue;
}
namespace Quarrow::Utils {
class ICoroutineRunner;
}

namespace Quarrow::Notifications {

/// Schedules the game's notifications when the app leaves, and clears them when it is back. It also tells the
/// backend the push token, whenever that or the player's permission has changed.
class NotificationManager : public virtual IDisposable, public Engine::Watched {
 public:
  /// With services of its own, which learn a token only after their `RequestPermissions`. Without a command
  /// queue no token is reported.
  NotificationManager(Utils::ICoroutineRunner* coroutineRunner, AppEvents::IAppEvents* appEvents,
                      ServerSync::ICommandQueue* commandQueue);
  NotificationManager(INotificationServices* services, AppEvents::IAppEvents* appEvents,
                      ServerSync::ICommandQueue* commandQueue);

  INotificationServices& GetServices() const { return *_services; }
  void SetServices(INotificationServices& services) { _services = &services; }

  /// For the next scheduling.
  void AddNotification(Notification notification) { _notifications.push_back(std::move(notification)); }
  /// Replaces all that are scheduled.
  void ScheduleNotifications();
  void ClearNotifications() { Reset(); }
  void Reset();
  void Dispose() override { _subscriptions.reset(); }

 protected:
  /// Called at each scheduling, for the game to add what is due.
  virtual void AddGameNotifications() {}

 private:
  void Init(AppEvents::IAppEvents* appEvents);
  void ReportPushToken();

  std::shared_ptr<INotificationServices> _ownServices;
  INotificationServices* _services;
  Engine::Ref<ServerSync::ICommandQueue> _commandQueue;
  /// Guards the listeners to the app's events, which end with it.
  std::optional<Engine::Watched> _subscriptions;
  std::vector<Notification> _notifications;
  bool _gameLoaded = false;
  std::optional<std::string> _pushToken;
};

}  // namespace Quarrow::Notifications
