#include "game/player/inbox/InboxItemCollection.h"

#include "framework/core/TimeUtils.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::User::Inbox {

using Quarrow::Locale::LocalizationUtils::GetLocalizedString;

int InboxItemCollection::GetMaxItems() const {
  return _gameData.GetGlobals().GetInt("MaxInboxRewards", 100);
}

int InboxItemCollection::GetUnreadMessagesCount() const {
  return static_cast<int>(std::count_if(begin(), end(), [](const InboxItem& item) {
    return !item.IsRead || dynamic_cast<const ResourceRewardItem*>(&item);
  }));
}

void InboxItemCollection::Insert(int index, std::shared_ptr<InboxItem> item) {
  if (!item || item->HasExpired()) return;
  EntityCollection::Insert(index, std::move(item));
  ClampItemsQuantity();
}

void InboxItemCollection::SetInternalData(const Entities& newData) {
  for (const auto& item : newData) EntityCollection::Add(item);
  FilterExpiredItems();
  ClampItemsQuantity();
}

InboxItemCollection& InboxItemCollection::FilterExpiredItems() {
  for (int index = GetCount() - 1; index >= 0; index--) {
    if ((*this)[index].HasExpired()) RemoveAt(index);
  }
  return *this;
}

void InboxItemCollection::ClampItemsQuantity() {
  const int limit = std::max(GetMaxItems(), 0);
  while (GetCount() > limit) RemoveAt(0);
}

void InboxItemCollection::AddEntryToInbox(const RewardModel& reward, const Reason& reason) {
  if (reward.RewardType == Game::Rewards::RewardType::Resource) {
    AddResourceInboxItems(reward, reason);
  }
}

void InboxItemCollection::AddResourceInboxItems(const RewardModel& reward, const Reason& reason) {
  if (!reward.Resources) return;
  for (const Resource& resource : *reward.Resources) {
    // Claiming pays the first resource of an item's reward, so each item gets a reward of its own.
    RewardModel share = reward;
    share.Resources = ResourceList({resource});
    Add(Engine::Make<ResourceRewardItem>(resource.Describe(),
                                         GetLocalizedString("HUD_INBOX_RESOURCE_DESCRIPTION_KEY"),
                                         share.GetInboxThumbnailName(), share, reason));
  }
}

void InboxItemCollection::AddFakeUrlInboxItems() {
  Add(Engine::Make<UrlLinkInboxItem>("Test link", "This link expires in a minute.", "", "https://example.com",
                                     Quarrow::Utils::TimeUtils::GetTimestamp() + 60, std::nullopt));
}

}  // namespace KT::Model::User::Inbox
