#pragma once

#include "framework/social/chat/ChatMessageList.h"
#include "framework/social/chat/FactoryChatMessages.h"

namespace Quarrow::Attributes {
class AttrList;
}
namespace Quarrow::Base {
struct Error;
}

namespace Quarrow::Social {

class ChatManager;

/// The client's side of one chat topic, whatever the class of its entries. The chat manager feeds it with the
/// topic's notifications for as long as it is registered there; the list keeps its entries in between.
class IChatRoom : public Engine::Watched {
 public:
  /// How many are on the topic now; raised with every report, changed or not.
  Engine::Event<int> OnMembersChanged;
  /// The backend has refused a line of the local player, which stays in the list.
  Engine::Event<const Base::Error&> OnRefused;

  IMessageList& GetMessages() { return GetList(); }
  std::set<int>& GetFilteredMessageTypes() { return GetFactory().FilteredMessageTypes; }
  /// The kind of topic: "public" or "alliance".
  const std::string& GetType() const { return _type; }
  /// The topic's address and its name for people, from the backend.
  const std::string& GetId() const { return _id; }
  const std::string& GetName() const { return _name; }
  int GetMembers() const { return _members; }
  bool IsSubscribed() const;

  void SetChatManager(Engine::Ref<ChatManager> value) { _chatManager = std::move(value); }
  void SetLocalization(Engine::Ref<Locale::Localization> value);
  void SetRankManager(std::shared_ptr<const IRankManager> value);

  /// Takes the backend's description of the topic, with its history.
  void ParseInitialInfo(const AttrDic& dic);
  void AddNotificationMessage(int type, const AttrDic& dic);
  void SendDebugMessage(std::string text);

 protected:
  explicit IChatRoom(std::string type) : _type(std::move(type)) {}
  virtual IMessageList& GetList() = 0;
  virtual IFactoryChatMessages& GetFactory() = 0;

  /// Signs the entry, adds it to the list and publishes it.
  void Send(const IMessageList::Entry& message);

 private:
  void SetMembers(int value);
  void ParseHistory(const Attributes::AttrList& history);
  void Publish(const IMessageList::Entry& message);
  /// Says who sends it, and when.
  void Sign(BaseChatMessage& message) const;

  std::string _type;
  std::string _id;
  std::string _name;
  int _members = 0;
  /// Lines that a session took with it, and those that were written since. They go out with the next one,
  /// except those that its history holds already.
  std::vector<IMessageList::Entry> _interrupted;
  Engine::Ref<ChatManager> _chatManager;
};

/// A room whose entries are of the class `T`.
template <class T>
class ChatRoom final : public IChatRoom {
 public:
  explicit ChatRoom(std::string type) : IChatRoom(std::move(type)) {}

  ChatMessageList<T>& GetCustomMessages() { return _messages; }
  /// For an entry whose text is set.
  void SendMessage(const std::shared_ptr<T>& message) { Send(message); }

  // See `FactoryChatMessages`.
  void SetParseUnknownNotifications(typename FactoryChatMessages<T>::UnknownParser value) {
    _factory.ParseUnknownNotifications = std::move(value);
  }
  void SetParseExtraInfo(typename FactoryChatMessages<T>::ExtraParser value) {
    _factory.ParseExtraInfo = std::move(value);
  }
  void SetSerializeExtraInfo(typename FactoryChatMessages<T>::ExtraSerializer value) {
    _factory.SerializeExtraInfo = std::move(value);
  }

 private:
  IMessageList& GetList() override { return _messages; }
  IFactoryChatMessages& GetFactory() override { return _factory; }

  ChatMessageList<T> _messages;
  FactoryChatMessages<T> _factory;
};

}  // namespace Quarrow::Social
