#pragma once

#include <initializer_list>
#include <set>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"
#include "framework/social/chat/ChatMessage.h"

namespace Quarrow::Attributes {
class AttrDic;
}
namespace Quarrow::Locale {
class Localization;
}

namespace Quarrow::Social {

using Attributes::AttrDic;

struct IRankManager;

/// Turns the notifications of a chat topic into entries of its room, and an entry of the local player into
/// what is published. A notification that lacks something is logged, and gives no entry.
class IFactoryChatMessages {
 public:
  using Entry = std::shared_ptr<BaseChatMessage>;

  virtual ~IFactoryChatMessages() = default;

  // Null for a type that is filtered.
  Entry Create(int type, std::string text) const;
  Entry CreateLocalized(int type, const std::string& tid) const;
  Entry CreateWarning(int type, std::string text) const;
  Entry CreateLocalizedWarning(int type, const std::string& tid) const;

  std::vector<Entry> ParseMessage(int type, const AttrDic& dic) const;
  /// The "message_info" of a publication.
  std::shared_ptr<AttrDic> SerializeMessage(const BaseChatMessage& message) const;

  /// Types that never become entries.
  std::set<int> FilteredMessageTypes;

  const std::shared_ptr<const IRankManager>& GetRankManager() const { return _rankManager; }
  void SetRankManager(std::shared_ptr<const IRankManager> value) { _rankManager = std::move(value); }
  void SetLocalization(Engine::Ref<Locale::Localization> value) { _localization = std::move(value); }

 protected:
  virtual Entry CreateEntry() const = 0;
  // The game's hooks.
  virtual std::vector<Entry> ParseUnknown(const AttrDic& dic) const = 0;
  virtual void ParseExtra(BaseChatMessage& message, const AttrDic& dic) const = 0;
  virtual void SerializeExtra(const BaseChatMessage& message, AttrDic& dic) const = 0;

 private:
  const Locale::Localization& GetLocalization() const;
  Entry ParseText(const AttrDic& dic) const;
  Entry ParseJoinRequest(const AttrDic& dic) const;
  /// The notification must have the keys. The values of the first two fill the text.
  Entry ParseAnnouncement(int type, const AttrDic& dic, std::initializer_list<const char*> keys,
                          const char* kind, const char* tid) const;
  Entry ParsePromotion(const AttrDic& dic) const;

  std::shared_ptr<const IRankManager> _rankManager;
  Engine::Ref<Locale::Localization> _localization;
};

/// Makes entries of the class `T`, and lets a game add what is its own.
template <class T>
class FactoryChatMessages final : public IFactoryChatMessages {
 public:
  using UnknownParser = Engine::Callback<std::vector<std::shared_ptr<T>>(const AttrDic&)>;
  using ExtraParser = Engine::Callback<void(T&, const AttrDic&)>;
  using ExtraSerializer = Engine::Callback<void(const T&, AttrDic&)>;

  /// Makes the entries of a type that the framework doesn't know.
  UnknownParser ParseUnknownNotifications;
  /// Adds to an entry of a player's text, with its "message_info", or of a request to join, with the
  /// notification.
  ExtraParser ParseExtraInfo;
  /// Adds to the "message_info" before the framework's keys are written.
  ExtraSerializer SerializeExtraInfo;

 private:
  Entry CreateEntry() const override { return std::make_shared<T>(); }
  std::vector<Entry> ParseUnknown(const AttrDic& dic) const override {
    const auto entries = ParseUnknownNotifications(dic);
    return {entries.begin(), entries.end()};
  }
  void ParseExtra(BaseChatMessage& message, const AttrDic& dic) const override {
    ParseExtraInfo(static_cast<T&>(message), dic);
  }
  void SerializeExtra(const BaseChatMessage& message, AttrDic& dic) const override {
    SerializeExtraInfo(static_cast<const T&>(message), dic);
  }
};

}  // namespace Quarrow::Social
