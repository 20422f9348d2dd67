// Which of the backend's messages the player has read, and the badges that count the others.

#include "framework/attributes/AttrDic.h"
#include "framework/sync/IMessageCenter.h"
#include "game/model/inbox/InboxCategories.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/inbox/InboxItemCollection.h"
#include "game/utils/Service.h"

namespace KT::Model::User {

using Game::InboxCategories;
using Quarrow::ServerMessaging::Message;

namespace {

/// Counts the messages for which `counts(id, category)` holds. Those without a category are in no tab.
template <class Counts>
int CountMessages(Counts counts) {
  int count = 0;
  for (const Message& message : Service<Quarrow::ServerMessaging::IMessageCenter>()->GetMessages()) {
    const auto category = message.GetParams()->Get<std::string>(UserData::kCategoryId);
    if (!category.empty() && counts(message.GetId(), category)) count++;
  }
  return count;
}

bool IsAskedFor(std::string_view category, std::string_view wanted) {
  return wanted.empty() || category == wanted;
}

}  // namespace

int UserData::GetNewInboxMessagesCount() const {
  return _city->GetInboxItems().GetUnreadMessagesCount() + GetNewServerMessagesCount({});
}

int UserData::GetNewServerMessagesCount(std::string_view category) const {
  return CountMessages([&](std::string_view id, std::string_view tab) {
    return IsNewMessage(id) && IsAskedFor(tab, category);
  });
}

int UserData::GetNewsNewMessages() const {
  return GetNewServerMessagesCount(InboxCategories::kNewsCategory);
}

int UserData::GetInboxBadgeMessagesCount(std::string_view category) const {
  return CountMessages([&](std::string_view id, std::string_view tab) {
    return InboxCategories::IsPersonalCategory(tab) || (IsNewMessage(id) && IsAskedFor(tab, category));
  });
}

int UserData::GetPersonalMessagesCount() const {
  return CountMessages(
      [](std::string_view, std::string_view tab) { return InboxCategories::IsPersonalCategory(tab); });
}

void UserData::AddReadServerMessages(const std::vector<Message>& messages) {
  for (const Message& message : messages) {
    if (IsNewMessage(message.GetId())) ReadServerMessages.push_back(message.GetId());
  }
}

bool UserData::IsNewMessage(std::string_view id) const {
  return std::ranges::find(ReadServerMessages, id) == ReadServerMessages.end();
}

void UserData::RemoveUnusedServerInboxIds() {
  std::vector<std::string> stillThere;
  for (const Message& message : Service<Quarrow::ServerMessaging::IMessageCenter>()->GetMessages()) {
    if (!IsNewMessage(message.GetId())) stillThere.push_back(message.GetId());
  }
  ReadServerMessages = std::move(stillThere);
}

}  // namespace KT::Model::User
