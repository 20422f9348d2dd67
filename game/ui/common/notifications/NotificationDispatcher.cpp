#include "game/ui/common/notifications/NotificationDispatcher.h"

#include "game/ui/common/notifications/NotificationPanel.h"

namespace Quarrow {
namespace {

using Notices = NotificationDispatcher::Notices;

void Add(Notices& notices, NotificationPanel& panel, std::string message) {
  if (std::ranges::none_of(notices, [&](const auto& notice) { return notice.Panel.Get() == &panel; }))
    notices.push_back({&panel, std::move(message)});
}

/// Null removes the panels that are gone.
const Notices& Remove(Notices& notices, const NotificationPanel* panel) {
  std::erase_if(notices, [&](const auto& notice) { return notice.Panel.Get() == panel; });
  return notices;
}

}  // namespace

void NotificationDispatcher::AddNotification(NotificationPanel& notPanel, std::string message) {
  Add(_notifications, notPanel, std::move(message));
}

void NotificationDispatcher::RemoveNotification(const NotificationPanel& notPanel) {
  Remove(_notifications, &notPanel);
}

const Notices& NotificationDispatcher::GetNotificationMessages() {
  return Remove(_notifications, nullptr);
}

void NotificationDispatcher::MakeWay() {
  for (const Notice& notice : GetNotificationMessages()) notice.Panel->MakeWay();
}

void NotificationDispatcher::AddBattleNotification(NotificationPanel& notPanel, std::string message) {
  Add(_battleNotifications, notPanel, std::move(message));
}

void NotificationDispatcher::RemoveBattleNotification(const NotificationPanel& notPanel) {
  Remove(_battleNotifications, &notPanel);
}

const Notices& NotificationDispatcher::GetBattleNotificationMessages() {
  return Remove(_battleNotifications, nullptr);
}

}  // namespace Quarrow
