#pragma once

#include <string>
#include <vector>

#include "engine/core/Ref.h"

namespace Quarrow {

class NotificationPanel;

/// The notices that are on the screen or wait for it, the oldest first. Those of a scene that has gone drop
/// out.
class NotificationDispatcher {
 public:
  struct Notice {
    Engine::Ref<NotificationPanel> Panel;
    std::string Message;
  };
  using Notices = std::vector<Notice>;

  /// A panel that is listed already keeps its message.
  void AddNotification(NotificationPanel& notPanel, std::string message);
  void RemoveNotification(const NotificationPanel& notPanel);
  const Notices& GetNotificationMessages();
  /// All of them, so far to the right of the map's middle.
  void StandOverMap(float shift);
  /// They go for a screen that opens, which may then bring some of its own.
  void MakeWay();

  void AddBattleNotification(NotificationPanel& notPanel, std::string message);
  void RemoveBattleNotification(const NotificationPanel& notPanel);
  const Notices& GetBattleNotificationMessages();

 private:
  Notices _notifications;
  Notices _battleNotifications;
};

}  // namespace Quarrow
