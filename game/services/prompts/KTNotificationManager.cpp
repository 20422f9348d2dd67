#include "game/services/prompts/KTNotificationManager.h"

#include "engine/resources/Preferences.h"
#include "framework/core/TimeUtils.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/BuildingInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/player/progress/DonationsModel.h"
#include "game/player/shop/ShopModel.h"
#include "game/utils/Service.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::Services {
namespace {

using Quarrow::Notifications::Notification;
using Quarrow::Utils::Format;

constexpr int kReminders = 3;
constexpr std::int64_t kHour = 3600;

std::int64_t GetNow() {
  return Quarrow::Utils::TimeUtils::GetTimestamp();
}

std::string GetReminderKey(int number) {
  return Format("LOCAL_NOT_INACTIVITY_{0}_KEY", number);
}

}  // namespace

void KTNotificationManager::Init(const Model::Game::GameData& gameData,
                                 const Model::User::UserData& userData) {
  _gameData = &gameData;
  _userData = &userData;
}

bool KTNotificationManager::AddLocalNotificationWithEndingTS(std::string title, std::string message,
                                                             std::int64_t endTimeStamp) {
  const std::int64_t now = GetNow();
  if (endTimeStamp <= now) return false;
  Notification notification(endTimeStamp - now, Notification::OffsetType::None);
  notification.SetTitle(std::move(title));
  notification.SetMessage(std::move(message));
  _longestDelay = std::max(_longestDelay, endTimeStamp - now);
  AddNotification(std::move(notification));
  return true;
}

void KTNotificationManager::Add(const std::string& titleKey, const std::string& messageKey,
                                std::int64_t time) {
  AddLocalNotificationWithEndingTS(Localize(titleKey), Localize(messageKey), time);
}

void KTNotificationManager::AddGameNotifications() {
  if (!IsInitialized()) return;
  _longestDelay = 0;
  AddTestNotifications();
  AddNotificationsChest();
  AddInactivityReminders();

  // These come last, so that they don't put the reminders off.
  const Service<Model::User::DonationsModel> donations;
  if (donations && Model::User::HasAlliance()) {
    Add("PUSH_NOTIFICATION_CARD_REQUEST_AVAILABLE_TITLE_KEY", "PUSH_NOTIFICATION_CARD_REQUEST_AVAILABLE_KEY",
        donations->TimeStampRequestCard);
  }
  if (_userData->IsMainTutorialCompleted()) {
    Add("PUSH_NOTIFICATION_NEW_CARDS_TITLE_KEY", "PUSH_NOTIFICATION_NEW_CARDS_DESCRIPTION_KEY",
        _userData->GetShopDataModel().GetShopCardsModel().GetExpirationTime());
  }
}

void KTNotificationManager::AddTestNotifications() {
  constexpr const char* kSwitch = "TestNotifications";
  if (!Engine::Preferences::Get().Has(kSwitch)) return;
  for (int i = 1; i <= kReminders; i++)
    Add("LOCAL_NOT_INACTIVITY_TITLE_KEY", GetReminderKey(i), GetNow() + 30 * i);
  Engine::Preferences::Get().Delete(kSwitch);
}

void KTNotificationManager::AddNotificationsChest() {
  for (const auto& chest : _userData->GetChests().GetTreasureChests())
    Add("PUSH_NOTIFICATION_CHEST_AVAILABLE_TITLE_KEY", "PUSH_NOTIFICATION_CHEST_AVAILABLE_KEY",
        chest->OpensAtTS);
  if (const auto chest = _userData->GetChests().GetDragonChest()) {
    Add("PUSH_NOTIFICATION_FLAG_CHEST_AVAILABLE_TITLE_KEY", "PUSH_NOTIFICATION_FLAG_CHEST_AVAILABLE_KEY",
        chest->OpensAtTS);
  }
  AddFreeChest();
}

/// Two free chests can wait for the player, one cool-down apart.
void KTNotificationManager::AddFreeChest() {
  const auto chest = _userData->GetChests().GetMysteryChest();
  if (!chest || chest->OpensAtTS <= 0) return;
  const auto add = [this](std::int64_t time) {
    Add("PUSH_NOTIFICATION_FREE_CHEST_AVAILABLE_TITLE_KEY", "PUSH_NOTIFICATION_FREE_CHEST_AVAILABLE_KEY",
        time);
  };
  const int coolDown = chest->GetChestModelRef()->CoolDown;
  if (chest->OpensAtTS > GetNow()) {
    add(chest->OpensAtTS);
    add(chest->OpensAtTS + coolDown);
  } else if (chest->LastChestOpenedTS >= chest->OpensAtTS) {
    add(chest->LastChestOpenedTS + coolDown);
  }
}

/// They count from the last of the other notifications.
void KTNotificationManager::AddInactivityReminders() {
  const std::int64_t base = GetNow() + _longestDelay;
  for (int i = 1; i <= kReminders; i++) {
    const int hours = _gameData->GetGlobals().GetInt(Format("NotificationReminderInactivity{0}", i), 24 * i);
    Add("LOCAL_NOT_INACTIVITY_TITLE_KEY", GetReminderKey(i), base + hours * kHour);
  }
}

void KTNotificationManager::AddNotificationsFinishUpgrading() {
  for (const auto& building : _userData->GetCity().GetBuildings()) {
    if (!building.IsUpgrading()) continue;
    const auto& model = *building.ModelRef;
    AddLocalNotificationWithEndingTS(Localize("LOCAL_FINISH_UPGRADING_KEY"),
                                     Localize("LOCAL_NOT_FINISH_UPGRADE_2ARGS_KEY", model.GetShopName(),
                                              Engine::Require(model.UpgradesTo)->Level),
                                     building.GetUpgradeEndTime());
    return;
  }
}

}  // namespace KT::Common::Services
