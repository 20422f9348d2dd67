#include "game/ui/notifications/NotificationDispatcher.h"

#include <ranges>
#include <set>

#include "game/ui/notifications/NotificationPanel.h"

namespace Quarrow {
namespace {

using Notices = NotificationDispatcher::Notices;

// In shares of the screen's height. Three notices of one line have room above the newest, and ten end above
// the chests.
constexpr float kHighestRise = 0.15f;
constexpr float kLargestDrop = 0.525f;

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

void NotificationDispatcher::StandOverMap(float shift) {
  const Notices& notices = GetNotificationMessages();
  // Those whose message comes again, after impatient taps, may leave the screen.
  std::set<std::string_view> messages;
  float rise = 0;
  for (const Notice& notice : std::views::reverse(notices)) {
    if (messages.insert(notice.Message).second) rise = notice.Panel->GetRise();
  }
  const float drop = std::clamp(rise - kHighestRise, 0.f, kLargestDrop);
  for (const Notice& notice : notices) notice.Panel->StandOverMap(shift, drop);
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
