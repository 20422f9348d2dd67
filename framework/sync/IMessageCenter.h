#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "framework/core/Error.h"
#include "framework/core/IDisposable.h"
#include "framework/sync/Message.h"

namespace Quarrow::ServerMessaging {

using Base::ErrorDelegate;

/// An inbox that the backend keeps for the player.
class IMessageCenter : public virtual IDisposable {
 public:
  /// The inbox has changed.
  Engine::Event<IMessageCenter&> UpdatedEvent;

  /// A copy, in the order of arrival.
  virtual std::vector<Message> GetMessages() const = 0;

  // These three call back only when they fail.
  virtual void UpdateMessages(ErrorDelegate callback = {}) = 0;
  virtual void SendMessage(const Message& message, ErrorDelegate callback = {}) = 0;
  virtual void ReadMessages(const std::vector<Message>& messages, ErrorDelegate callback = {}) = 0;
  /// Deletes all or, where one of them is not in the inbox, none. Calls back on success too.
  virtual void DeleteMessages(const std::vector<Message>& messages, ErrorDelegate callback = {}) = 0;
};

inline namespace MessageCenterExtensions {

inline void ReadMessage(IMessageCenter& center, const Message& message, ErrorDelegate callback = {}) {
  center.ReadMessages({message}, std::move(callback));
}
inline void DeleteMessage(IMessageCenter& center, const Message& message, ErrorDelegate callback = {}) {
  center.DeleteMessages({message}, std::move(callback));
}

}  // namespace MessageCenterExtensions

/// An inbox that stays empty and never calls back.
class EmptyMessageCenter : public IMessageCenter, public Engine::Watched {
 public:
  std::vector<Message> GetMessages() const override { return {}; }
  void UpdateMessages(ErrorDelegate = {}) override {}
  void SendMessage(const Message&, ErrorDelegate = {}) override {}
  void ReadMessages(const std::vector<Message>&, ErrorDelegate = {}) override {}
  void DeleteMessages(const std::vector<Message>&, ErrorDelegate = {}) override {}
  void Dispose() override {}
};

}  // namespace Quarrow::ServerMessaging
