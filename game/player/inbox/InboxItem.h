#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "game/model/rewards/RewardModel.h"
#include "game/player/Forward.h"
#include "game/player/Reason.h"

/// The part of the inbox that is saved with the player; the server's messages are the message center's.
namespace KT::Model::User::Inbox {

/// Saved items use the names.
enum class EInboxElementType : int { None = -1, Resource, Update, Link };
BOOST_DESCRIBE_ENUM(EInboxElementType, None, Resource, Update, Link)

/// Made with `Make`.
class InboxItem : public std::enable_shared_from_this<InboxItem> {
 public:
  InboxItem(std::string title, std::string description, std::string imageName,
            std::optional<RewardModel> reward, Reason reason = {});
  virtual ~InboxItem() = default;

  virtual bool HasExpired() const { return false; }
  virtual std::string GetType() const = 0;

  /// Counts from 1 in each run of the game, and isn't saved.
  int Id;
  std::string Title;
  std::string Description;
  std::string ImageName;
  std::optional<RewardModel> Reward;
  /// What analytics are told when the reward is claimed.
  std::string Category;
  std::string Subcategory;
  bool IsRead = false;
};

class RewardInboxItem : public InboxItem {
 public:
  using InboxItem::InboxItem;
};

/// Claiming it grants the first resource of its reward.
class ResourceRewardItem final : public RewardInboxItem {
 public:
  using RewardInboxItem::RewardInboxItem;
  std::string GetType() const override { return "Resource"; }
};

class LinkInboxItem : public InboxItem {
 public:
  /// An empty address throws.
  LinkInboxItem(std::string title, std::string description, std::string imageName, std::string url,
                std::optional<RewardModel> reward);

  std::string LinkUrl;
};

class AppUpdateLinkInboxItem final : public LinkInboxItem {
 public:
  using LinkInboxItem::LinkInboxItem;
  std::string GetType() const override { return "AppUpdateLink"; }
};

class UrlLinkInboxItem final : public LinkInboxItem {
 public:
  UrlLinkInboxItem(std::string title, std::string description, std::string imageName, std::string url,
                   std::int64_t expirationTS, std::optional<RewardModel> reward);

  bool HasExpired() const override;
  std::string GetType() const override { return "Link"; }

  /// The last Unix second in which it is valid.
  std::int64_t ExpirationTS;
};

}  // namespace KT::Model::User::Inbox
