#include "framework/social/chat/ChatRoom.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/connection/NotificationType.h"
#include "framework/services/locale/Localization.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "framework/social/chat/ChatManager.h"
#include "framework/social/members/IPlayerData.h"
#include "framework/social/players/SocialManager.h"

namespace Quarrow::Social {

using namespace Connection::NotificationType;

bool IChatRoom::IsSubscribed() const {
  return _chatManager && _chatManager->IsSubscribedToChat(*this);
}

void IChatRoom::SetLocalization(Engine::Ref<Locale::Localization> value) {
  GetFactory().SetLocalization(std::move(value));
}
void IChatRoom::SetRankManager(std::shared_ptr<const IRankManager> value) {
  GetFactory().SetRankManager(std::move(value));
}

void IChatRoom::SetMembers(int value) {
  _members = value;
  OnMembersChanged(value);
}

void IChatRoom::ParseInitialInfo(const AttrDic& dic) {
  const auto id = dic.Get<std::string>("id");
  if (std::exchange(_id, id) != id) {
    // What was meant for another alliance ends with its chat.
    for (const auto& line : std::exchange(_interrupted, {})) line->IsSending = false;
  }
  if (dic.ContainsKey("history")) ParseHistory(*dic.Get("history")->AsList());
  for (const auto& line : std::exchange(_interrupted, {})) Publish(line);
  _name = dic.Get<std::string>("name");
  SetMembers(dic.Get<int>("topic_members"));
}

void IChatRoom::ParseHistory(const Attributes::AttrList& history) {
  std::vector<IMessageList::Entry> messages;
  std::set<std::string> arrived;
  for (const auto& element : history.GetElements()) {
    const auto dic = element->AsDic();
    arrived.insert(dic->Get("message_info")->AsDic()->Get<std::string>("id"));
    for (auto& message : GetFactory().ParseMessage(dic->Get<int>("type"), *dic))
      messages.push_back(std::move(message));
  }
  if (auto notice = GetFactory().CreateLocalizedWarning(ChatWarning, "socialFramework.ChatWarning"))
    messages.push_back(std::move(notice));
  const auto isOnItsWay = [&arrived](const IMessageList::Entry& line) {
    return line->IsSending && !arrived.contains(line->Uuid);
  };
  std::ranges::copy_if(GetMessages().GetMessages(), std::back_inserter(messages), isOnItsWay);
  std::erase_if(_interrupted, std::not_fn(isOnItsWay));
  GetMessages().SetHistory(std::move(messages));
}

void IChatRoom::AddNotificationMessage(int type, const AttrDic& dic) {
  if (type == BroadcastAllianceOnlineMember) SetMembers(dic.Get<int>("topic_members"));
  for (auto& message : GetFactory().ParseMessage(type, dic)) GetMessages().Add(std::move(message));
}

void IChatRoom::SendDebugMessage(std::string text) {
  if (const auto message = GetFactory().Create(TextMessage, std::move(text))) Send(message);
}

void IChatRoom::Sign(BaseChatMessage& message) const {
  const IPlayerData& player = *Engine::Require(_chatManager->GetConnection().GetPlayerData());
  message.Uuid = Utils::RandomUtils::GetUuid();
  MessageData& sender = message.MessageData.emplace();
  sender.PlayerId = player.GetId();
  sender.PlayerName = player.GetName();
  sender.PlayerLevel = player.GetLevel();
  const PlayerPtr& local = _chatManager->GetSocialManager().GetLocalPlayer();
  if (const auto* alliance = local ? local->GetComponent<AlliancePlayerBasic>() : nullptr) {
    sender.AllianceName = alliance->Name;
    sender.AllianceId = alliance->Id;
    sender.AllianceAvatarId = alliance->Avatar;
    sender.RankInAlliance = alliance->Rank;
  }
  message.Timestamp = Utils::TimeUtils::GetTimestamp();
  message.IsSending = true;
}

void IChatRoom::Send(const IMessageList::Entry& message) {
  Sign(*message);
  GetMessages().Add(message);
  Publish(message);
}

void IChatRoom::Publish(const IMessageList::Entry& message) {
  // Behind those that went with the last session: they go out as they were written.
  if (!IsSubscribed()) return _interrupted.push_back(message);
  const auto publication =
      Attributes::MakeDic({{"type", TextMessage}, {"message_info", GetFactory().SerializeMessage(*message)}});
  // A new history may have moved it meanwhile.
  const auto finish = [this, message](int index, const IMessageList::Entry& present) {
    if (present == message)
      GetMessages().Edit(index, {this, [](BaseChatMessage& sent) { sent.IsSending = false; }});
  };
  const auto onPublished = [this, message, finish](const Base::Error& error, const WAMP::Publication*) {
    using namespace WAMP::ErrorCodes;
    if (error.Code == ConnectionClosed || error.Code == NoSession) {
      _interrupted.push_back(message);
      return;
    }
    message->IsRefused = error.HasError();
    GetMessages().ProcessMessages({this, finish});
    if (error.HasError()) OnRefused(error);
  };
  _chatManager->GetConnection().Publish(_id, {}, publication, {this, onPublished});
}

}  // namespace Quarrow::Social
