#pragma once

#include "game/model/base/EntityCollection.h"
#include "game/player/inbox/InboxItem.h"

namespace KT::Model::User::Inbox {

/// The items from the oldest to the newest. When there are too many, the oldest go.
class InboxItemCollection : public Model::Base::EntityCollection<InboxItem> {
 public:
  explicit InboxItemCollection(const GameData& gameData) : _gameData(gameData) {}

  int GetMaxItems() const;
  InboxItem* GetById(int id) { return FindById(id); }
  /// A reward counts until it is claimed, read or not.
  int GetUnreadMessagesCount() const;

  // Null and expired items are ignored.
  void Add(std::shared_ptr<InboxItem> item) { Insert(GetCount(), std::move(item)); }
  void Insert(int index, std::shared_ptr<InboxItem> item);
  /// Appends to what is there.
  void SetInternalData(const Entities& newData);

  InboxItemCollection& FilterExpiredItems();
  void ClampItemsQuantity();

  /// Only rewards of resources are taken.
  void AddEntryToInbox(const RewardModel& reward, const Reason& reason);
  /// Adds one item for each of the reward's resources.
  void AddResourceInboxItems(const RewardModel& reward, const Reason& reason);
  /// A link that expires in a minute, to try the inbox with.
  void AddFakeUrlInboxItems();

 private:
  const GameData& _gameData;
};

}  // namespace KT::Model::User::Inbox
