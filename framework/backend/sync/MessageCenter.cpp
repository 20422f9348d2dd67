#include "framework/backend/sync/MessageCenter.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/sync/CommandReceiver.h"
#include "framework/sync/ICommandQueue.h"

namespace Quarrow::ServerMessaging {

using Attributes::Attr;
using Base::Error;
using ServerSync::Command;

namespace {

std::shared_ptr<AttrDic> ListIds(const std::vector<Message>& messages) {
  const auto ids = Engine::Make<Attributes::AttrList>();
  for (const Message& message : messages) ids->AddValue(message.GetId());
  return Attributes::MakeDic({{"ids", ids}});
}

ErrorDelegate OnFailure(Engine::Watched* guard, ErrorDelegate callback) {
  return {guard, [callback](const Error& error) {
            if (error.HasError()) callback(error);
          }};
}

}  // namespace

MessageCenter::MessageCenter(ServerSync::ICommandQueue& commandQueue,
                             ServerSync::CommandReceiver& commandReceiver, AppEvents::IAppEvents& appEvents)
    : _commandQueue(&commandQueue), _commandReceiver(&commandReceiver), _appEvents(&appEvents) {
  const auto onPush = [this](const ServerSync::STCCommand& command) { Receive(*command.GetArgs()); };
  commandReceiver.RegisterCommand(PendingMessagesCommandName,
                                  ServerSync::CommandReceiver::CommandCallback(this, onPush));
  appEvents.GetGameWillRestart().Add(0, {this, &MessageCenter::Reset});
}

std::vector<Message> MessageCenter::GetMessages() const {
  std::vector<Message> messages;
  for (const auto& [id, message] : _messages) messages.push_back(message);
  return messages;
}

void MessageCenter::UpdateMessages(ErrorDelegate callback) {
  const auto onReply = [this, callback](const std::shared_ptr<Attr>& reply, const Error& error) {
    if (error.HasError()) return callback(error);
    if (reply) Receive(*reply->AsDic());
  };
  _commandQueue->Add(Command(GetMessagesCommandName), {this, onReply});
}

void MessageCenter::SendMessage(const Message& message, ErrorDelegate callback) {
  AddCommand(SendMessagesCommandName, message.ToAttr(), OnFailure(this, std::move(callback)));
}

void MessageCenter::ReadMessages(const std::vector<Message>& messages, ErrorDelegate callback) {
  AddCommand(ReadMessagesCommandName, ListIds(messages), OnFailure(this, std::move(callback)));
}

void MessageCenter::DeleteMessages(const std::vector<Message>& messages, ErrorDelegate callback) {
  for (const Message& message : messages) {
    if (!_messages.ContainsKey(message.GetId()))
      return callback(Error(MsgDontExistError, "message " + message.GetId() + " doesn't exist"));
  }
  // Before the listeners run, who may change the caller's list.
  const std::shared_ptr<AttrDic> ids = ListIds(messages);
  for (const Message& message : messages) {
    _messages.Remove(message.GetId());
    _deletedMessages.insert(message.GetId());
  }
  UpdatedEvent(*this);
  AddCommand(DeleteMessagesCommandName, ids, std::move(callback));
}

void MessageCenter::Receive(const AttrDic& data) {
  std::vector<Message> received;
  for (const auto& record : data.Get("msgs")->AsList()->GetElements()) {
    const Message message(*record->AsDic());
    if (_messages.ContainsKey(message.GetId()) || _deletedMessages.contains(message.GetId())) continue;
    received.push_back(_messages.Add(message.GetId(), message));
  }
  if (received.empty()) return;
  AddCommand(ReceivedMessagesCommandName, ListIds(received), {});
  UpdatedEvent(*this);
}

void MessageCenter::AddCommand(const char* name, std::shared_ptr<AttrDic> arguments, ErrorDelegate callback) {
  _commandQueue->Add(
      Command(name, std::move(arguments), /*unique=*/false, /*atomic=*/false),
      {this, [callback](const std::shared_ptr<Attr>&, const Error& error) { callback(error); }});
}

void MessageCenter::Reset() {
  _messages.Clear();
  _deletedMessages.clear();
}

void MessageCenter::Dispose() {
  if (_commandReceiver) _commandReceiver->UnregisterCommand(PendingMessagesCommandName);
  if (_appEvents) _appEvents->GetGameWillRestart().Remove(AppEvents::Action(this, &MessageCenter::Reset));
}

}  // namespace Quarrow::ServerMessaging
