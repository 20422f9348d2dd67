#include "framework/social/chat/ChatManager.h"

#include <algorithm>

#include "engine/core/Console.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/text/Format.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/connection/NotificationType.h"
#include "framework/social/chat/ChatRoom.h"
#include "framework/social/players/SocialManager.h"

namespace Quarrow::Social {

using Connection::ConnectionManager;

// ---- reports ----

ChatReport ChatReport::Parse(const AttrDic& dic) {
  const auto message = dic.Get("message")->AsDic();
  return {dic.Get<std::string>("reported_id"), dic.Get<std::int64_t>("ts"), message->Get<std::string>("id"),
          message->Get<std::string>("text"), dic.Get("extra_data")->AsDic()};
}

std::shared_ptr<AttrDic> ChatReport::Serialize() const {
  using Attributes::MakeDic;
  return MakeDic({{"reported_id", ReportedUid},
                  {"ts", Ts},
                  {"extra_data", ExtraData ? ExtraData : MakeDic()},
                  {"message", MakeDic({{"id", MessageId}, {"text", MessageText}})}});
}

std::string ChatReport::ToString() const {
  return Utils::Format("[ChatReport: ReportedUid={0}, Ts={1}, MessageId={2}, MessageText={3}, ExtraData={4}]",
                       ReportedUid, Ts, MessageId, MessageText, ExtraData ? ExtraData->ToString() : "");
}

void ChatManager::ReportChatMessage(const BaseChatMessage& message, std::shared_ptr<AttrDic> extraData) {
  const ChatReport report{message.MessageData.value_or(MessageData()).PlayerId,
                          Utils::TimeUtils::GetTimestamp(), message.Uuid, message.Text, std::move(extraData)};
  _reports.push_back(report);
  const auto arguments = report.Serialize();
  arguments->SetValue("user_id", Engine::Require(_socialManager.GetLocalPlayer())->GetUid());
  _connection.Call("chat.report.user", {}, arguments, {});
}

bool ChatManager::CanReportUser(const std::string& userId) const {
  const std::int64_t now = Utils::TimeUtils::GetTimestamp();
  return std::none_of(_reports.begin(), _reports.end(), [&](const ChatReport& report) {
    return report.ReportedUid == userId && report.Ts + _reportUserCooldown > now;
  });
}

// ---- rooms ----

ChatManager::ChatManager(ConnectionManager& connection, SocialManager& socialManager)
    : _connection(connection), _socialManager(socialManager) {
  _connection.OnClosed.Add({this, &ChatManager::OnConnectionClosed});
  _connection.OnNotificationReceived.Add({this, &ChatManager::OnNotificationReceived});
  _connection.OnProcessServices.Add({this, &ChatManager::OnProcessServices});
}

void ChatManager::Dispose() {
  UnregisterAll();
  _connection.OnClosed.Remove({this, &ChatManager::OnConnectionClosed});
  _connection.OnNotificationReceived.Remove({this, &ChatManager::OnNotificationReceived});
  _connection.OnProcessServices.Remove({this, &ChatManager::OnProcessServices});
}

void ChatManager::Register(IChatRoom& room) {
  if (GetRoom(room.GetType()))
    throw Engine::InvalidOperationError("A Chat Room is already registered for the topic type " +
                                        room.GetType());
  // One that is gone leaves its place.
  Unregister(room.GetType());
  _rooms[room.GetType()].Room = &room;
}

void ChatManager::Register(const std::vector<IChatRoom*>& rooms) {
  for (IChatRoom* room : rooms) Register(*room);
}

void ChatManager::Unregister(const std::string& type) {
  const auto found = _rooms.find(type);
  if (found == _rooms.end()) return;
  DropSubscription(found->second);
  _rooms.erase(found);
}

void ChatManager::UnregisterAll() {
  for (auto& [type, registered] : _rooms) DropSubscription(registered);
  _rooms.clear();
  _reports.clear();
}

std::vector<IChatRoom*> ChatManager::GetRooms() const {
  std::vector<IChatRoom*> rooms;
  for (const auto& [type, registered] : _rooms) {
    if (registered.Room) rooms.push_back(registered.Room.Get());
  }
  return rooms;
}

IChatRoom* ChatManager::GetRoom(const std::string& type) const {
  const auto found = _rooms.find(type);
  return found == _rooms.end() ? nullptr : found->second.Room.Get();
}

// ---- subscriptions ----

bool ChatManager::IsSubscribedToChat(const IChatRoom& room) const {
  return GetRoom(room.GetType()) == &room && _rooms.at(room.GetType()).Subscription.has_value();
}

void ChatManager::DeleteSubscription(const IChatRoom& room) {
  if (IsSubscribedToChat(room)) DropSubscription(_rooms.at(room.GetType()));
}

void ChatManager::DropSubscription(Registered& registered) {
  if (const auto id = std::exchange(registered.Subscription, {})) _connection.ForgetSubscription(*id);
}

void ChatManager::OnConnectionClosed() {
  // The connection has forgotten them already.
  for (auto& [type, registered] : _rooms) registered.Subscription = {};
  _reports.clear();
}

void ChatManager::ProcessChatServices(const AttrDic& servicesDic) {
  const auto chat = servicesDic.Get("chat")->AsDic();
  const auto topics = chat->Get("topics")->AsList();
  for (const auto& topic : topics->GetElements())
    Engine::Guarded("Chat: a topic", [&] { ProcessChatTopic(*topic->AsDic()); });
  _chatBanEndTimestamp = chat->Get<std::int64_t>("banEndTimestamp");
  const auto reports = chat->Get("reports")->AsList();
  for (const auto& report : reports->GetElements()) _reports.push_back(ChatReport::Parse(*report->AsDic()));
}

void ChatManager::ProcessChatTopic(const AttrDic& dic) {
  const auto found = _rooms.find(dic.Get<std::string>("type"));
  if (found == _rooms.end() || !found->second.Room) return;
  auto& [room, subscription] = found->second;
  DropSubscription(found->second);
  const WAMP::Subscription topic{dic.Get<std::int64_t>("subscription_id"), dic.Get<std::string>("id")};
  _connection.AutosubscribeToTopic(found->first, topic);
  subscription = topic.Id;
  room->ParseInitialInfo(dic);
}

void ChatManager::OnNotificationReceived(int type, const std::string& topic, const WAMP::Kwargs& dic) {
  // Players publish on the other topics.
  if (type == Connection::NotificationType::NotificationUserChatBan &&
      topic == ConnectionManager::NotificationTopicType) {
    _chatBanEndTimestamp = dic->Get<std::int64_t>("ban_end_time");
    OnChatBanReceived(_chatBanEndTimestamp);
  }
  if (IChatRoom* room = GetRoom(topic)) room->AddNotificationMessage(type, *dic);
}

}  // namespace Quarrow::Social
