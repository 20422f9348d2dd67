#pragma once

#include <set>

#include "engine/core/Ref.h"
#include "framework/core/collections/OrderedMap.h"
#include "framework/sync/IMessageCenter.h"

namespace Quarrow::AppEvents {
class IAppEvents;
}
namespace Quarrow::ServerSync {
class CommandReceiver;
class ICommandQueue;
}  // namespace Quarrow::ServerSync

namespace Quarrow::ServerMessaging {

/// Keeps the inbox until the game restarts. It speaks through the command queue, and leaves it to others to
/// flush and send. New messages come when they are asked for, and by themselves with the reply to any packet.
class MessageCenter final : public IMessageCenter, public Engine::Watched {
 public:
  static constexpr const char* GetMessagesCommandName = "messages.get";
  static constexpr const char* SendMessagesCommandName = "messages.send";
  static constexpr const char* ReadMessagesCommandName = "messages.read";
  static constexpr const char* ReceivedMessagesCommandName = "messages.received";
  static constexpr const char* DeleteMessagesCommandName = "messages.delete";
  static constexpr const char* PendingMessagesCommandName = "messages.new";
  static constexpr int MsgDontExistError = 1;

  MessageCenter(ServerSync::ICommandQueue& commandQueue, ServerSync::CommandReceiver& commandReceiver,
                AppEvents::IAppEvents& appEvents);

  std::vector<Message> GetMessages() const override;
  void UpdateMessages(ErrorDelegate callback = {}) override;
  void SendMessage(const Message& message, ErrorDelegate callback = {}) override;
  void ReadMessages(const std::vector<Message>& messages, ErrorDelegate callback = {}) override;
  void DeleteMessages(const std::vector<Message>& messages, ErrorDelegate callback = {}) override;

  void Reset();
  void Dispose() override;

 private:
  void Receive(const AttrDic& data);
  /// Adds a command that waits for the next flush.
  void AddCommand(const char* name, std::shared_ptr<AttrDic> arguments, ErrorDelegate callback);

  Engine::Ref<ServerSync::ICommandQueue> _commandQueue;
  Engine::Ref<ServerSync::CommandReceiver> _commandReceiver;
  Engine::Ref<AppEvents::IAppEvents> _appEvents;
  Utils::OrderedMap<std::string, Message> _messages;
  /// The backend may send them again before it has heard of their end.
  std::set<std::string> _deletedMessages;
};

}  // namespace Quarrow::ServerMessaging
