#include "game/player/inbox/InboxItem.h"

#include "framework/core/TimeUtils.h"

namespace KT::Model::User::Inbox {
namespace {

int nextItemId = 1;

}  // namespace

InboxItem::InboxItem(std::string title, std::string description, std::string imageName,
                     std::optional<RewardModel> reward, Reason reason)
    : Id(nextItemId++),
      Title(std::move(title)),
      Description(std::move(description)),
      ImageName(std::move(imageName)),
      Reward(std::move(reward)),
      Category(std::move(reason.Category)),
      Subcategory(std::move(reason.Subcategory)) {}

LinkInboxItem::LinkInboxItem(std::string title, std::string description, std::string imageName,
                             std::string url, std::optional<RewardModel> reward)
    : InboxItem(std::move(title), std::move(description), std::move(imageName), std::move(reward)),
      LinkUrl(std::move(url)) {
  if (LinkUrl.empty()) throw Engine::ArgumentError("url");
}

UrlLinkInboxItem::UrlLinkInboxItem(std::string title, std::string description, std::string imageName,
                                   std::string url, std::int64_t expirationTS,
                                   std::optional<RewardModel> reward)
    : LinkInboxItem(std::move(title), std::move(description), std::move(imageName), std::move(url),
                    std::move(reward)),
      ExpirationTS(expirationTS) {}

bool UrlLinkInboxItem::HasExpired() const {
  return ExpirationTS < Quarrow::Utils::TimeUtils::GetTimestamp();
}

}  // namespace KT::Model::User::Inbox
