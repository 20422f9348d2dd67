#pragma once

#include <vector>

#include "game/player/inbox/InboxItem.h"

namespace KT::Model::User::Inbox {

/// An item of any kind, as it is saved.
struct InboxItemJsonModel {
  EInboxElementType Type = EInboxElementType::Resource;
  std::string Title;
  bool IsRead = false;
  std::string Description;
  std::string ImageName;
  std::string Category;
  std::string Subcategory;
  std::int64_t ExpirationTS = 0;
  std::string Url;
  std::optional<RewardModel> Reward;

  std::string ToString() const;
};

namespace InboxItemFactory {

/// A saved kind by its name; without one it is a resource. No value for a kind that only a newer client
/// knows.
std::optional<EInboxElementType> FindType(std::string_view name);

/// Null for a record of no kind, and for a link without an address.
std::shared_ptr<InboxItem> CreateFromJsonModel(const InboxItemJsonModel& jsonModel);
/// Leaves those records out.
std::vector<std::shared_ptr<InboxItem>> CreateFromJsonModel(
    const std::vector<InboxItemJsonModel>& jsonModelList);

/// The kind, the texts that are shown and the address: not enough to save the item.
InboxItemJsonModel ToJsonModel(const InboxItem& inboxItem);
std::vector<InboxItemJsonModel> ToJsonModel(const std::vector<std::shared_ptr<InboxItem>>& inboxItems);

}  // namespace InboxItemFactory

}  // namespace KT::Model::User::Inbox
