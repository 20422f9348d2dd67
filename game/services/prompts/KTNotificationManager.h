#pragma once

#include "framework/services/notifications/NotificationManager.h"
#include "game/services/Forward.h"

namespace KT::Common::Services {

/// Says what the device reminds the player of while the game is away: chests, card requests, the shop, and
/// after some days the game itself. Times are Unix seconds of the server's clock.
class KTNotificationManager final : public Quarrow::Notifications::NotificationManager {
 public:
  using NotificationManager::NotificationManager;

  /// Nothing is scheduled before this.
  void Init(const Model::Game::GameData& gameData, const Model::User::UserData& userData);
  bool IsInitialized() const { return _userData != nullptr; }
  void RequestPermissions() { GetServices().RequestPermissions(); }

  /// False for a time that isn't ahead.
  bool AddLocalNotificationWithEndingTS(std::string title, std::string message, std::int64_t endTimeStamp);
  void AddNotificationsChest();
  void AddNotificationsFinishUpgrading();

 private:
  void AddGameNotifications() override;
  void Add(const std::string& titleKey, const std::string& messageKey, std::int64_t time);
  void AddTestNotifications();
  void AddFreeChest();
  void AddInactivityReminders();

  const Model::Game::GameData* _gameData = nullptr;
  const Model::User::UserData* _userData = nullptr;
  /// Of the notifications that the present pass has added.
  std::int64_t _longestDelay = 0;
};

}  // namespace KT::Common::Services
