#pragma once

#include <memory>
#include <typeinfo>
#include <vector>

#include "engine/core/Event.h"
#include "framework/social/chat/ChatMessage.h"

namespace Quarrow::Social {

/// The entries of a chat room, the oldest first, whatever their class. An entry's index stays valid until the
/// next `Clear` or `SetHistory`.
class IMessageList : public Engine::Watched {
 public:
  using Entry = std::shared_ptr<BaseChatMessage>;

  Engine::Event<> OnMessagesCleared;
  Engine::Event<> OnHistoryAdded;
  // With the entry's index.
  Engine::Event<int> OnMessageAdded;
  Engine::Event<int> OnMessageEdited;

  int GetCount() const { return static_cast<int>(_messages.size()); }
  bool HasMessages() const { return !_messages.empty(); }
  /// Null, and an error in the log, for an index outside the list.
  Entry GetMessage(int index) const;
  /// As they are now.
  const std::vector<Entry>& GetMessages() const { return _messages; }
  /// Calls back with each index and its entry, also with those that are added meanwhile.
  void ProcessMessages(const Engine::Callback<void(int, const Entry&)>& processCallback) const;

  /// Gives the index. Throws for an entry of another class than the list's.
  int Add(Entry message);
  /// Calls back with the entry, and then tells of the change.
  void Edit(int index, const Engine::Callback<void(BaseChatMessage&)>& editCallback);
  /// Puts these in the place of all entries. With one of another class, nothing happens.
  void SetHistory(std::vector<Entry> historic);
  void Clear();

 protected:
  virtual const std::type_info& GetEntryType() const = 0;
  /// Null isn't.
  virtual bool IsCompatible(const BaseChatMessage* message) const = 0;

 private:
  bool CheckIndex(int index, const char* purpose) const;

  std::vector<Entry> _messages;
};

/// The same, for those who know the class of the entries.
template <class T>
class ChatMessageList final : public IMessageList {
 public:
  std::shared_ptr<T> GetCustomMessage(int index) const {
    return std::static_pointer_cast<T>(GetMessage(index));
  }
  /// A copy: entries may come and go while somebody walks over it.
  std::vector<std::shared_ptr<T>> GetCustomMessages() const {
    return GetCustomMessagesInRange(0, GetCount());
  }
  /// The range lies in the list.
  std::vector<std::shared_ptr<T>> GetCustomMessagesInRange(int start, int count) const {
    std::vector<std::shared_ptr<T>> messages;
    for (int index = start; index < start + count; index++) messages.push_back(GetCustomMessage(index));
    return messages;
  }

 private:
  const std::type_info& GetEntryType() const override { return typeid(T); }
  bool IsCompatible(const BaseChatMessage* message) const override {
    return dynamic_cast<const T*>(message) != nullptr;
  }
};

}  // namespace Quarrow::Social
