#pragma once

#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/social/alliances/AllianceDataFactory.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "framework/social/chat/ChatManager.h"
#include "framework/social/chat/ChatRoom.h"
#include "framework/social/members/DefaultRanks.h"
#include "framework/social/players/SocialManager.h"
#include "tests/framework/realtime/SessionFixture.h"

namespace Quarrow::Social {

/// Player 42 in a joined session, a plain member of the alliance "a" with three members, and a chat room of
/// the alliance. The numbers of the alliance's events go into the log.
class SocialFixture : public Connection::SessionFixture {
 protected:
  SocialFixture() {
    Alliances.SetRanks(std::make_shared<DefaultRankManager>());
    Alliances.SetAccessTypes(std::make_shared<DefaultAccessTypeManager>());
    const auto factory = std::make_shared<AllianceDataFactory>();
    factory->SetRanks(Alliances.GetRanks());
    Alliances.SetFactory(factory);
    Alliances.SetLoginData(&Login);
    Room.SetChatManager(&Chat);
    Room.SetRankManager(Alliances.GetRanks());
    Chat.Register(Room);
    Social.SetLocalPlayerData(*Parse(
        R"({"id": 42, "name": "Me",
            "alliance": {"id": "a", "name": "Owls", "avatar": 3, "role": 2, "total_members": 3}})"));
    Alliances.AllianceEvent.Add({this, [this](AllianceAction action, const AttrDic&) {
                                   Log += "event" + std::to_string(static_cast<int>(action)) + " ";
                                 }});
    Manager.Connect();
    // Its pending notification changes the rank, and is acknowledged with the first request.
    Welcome();
    Own().Rank = 2;
    Take();
  }

  static std::shared_ptr<AttrDic> Parse(std::string json) {
    return Attributes::JsonAttrParser().ParseString(std::move(json))->AsDic();
  }
  static std::string Write(const AttrDic& dic) {
    return Attributes::JsonAttrSerializer().SerializeString(dic);
  }

  /// A callback that logs its error, or "done".
  Base::ErrorDelegate Note() {
    return {this, [this](const Base::Error& error) { Log += (error.HasError() ? error.Msg : "done") + " "; }};
  }
  /// What the session sends, up to the number of the request and from its name on.
  std::string TakeSent() {
    Manager.Update();
    return Socket.Take();
  }
  void Reply(const std::string& content) {
    TakeSent();
    Socket.RaiseMessage("[50," + std::to_string(_requests++) + ",{},[]," + content + "]");
  }
  void Refuse() {
    TakeSent();
    Socket.RaiseMessage("[8,48," + std::to_string(_requests++) + R"(,{"message":"no","code":7},"e"])");
  }
  /// On the topic of the alliance's chat, which the backend has named.
  void Broadcast(const std::string& content) { Socket.RaiseMessage("[36,6,1,{},[]," + content + "]"); }
  void OpenChat(const std::string& more = "") {
    Chat.ProcessChatServices(*Parse(R"({"chat": {"topics": [{"type": "unknown"}, {"type": "alliance",)"
                                    R"("subscription_id": 6, "id": "chat.a", "topic_members": 3)" +
                                    more + "}]}}"));
  }

  AlliancePlayerBasic& Own() { return Alliances.GetLocalBasicData(); }
  AlliancePlayerPrivate& Private() { return Alliances.GetLocalPrivateData(); }

  SocialManager Social;
  ChatManager Chat{Manager, Social};
  AlliancesManager Alliances{Manager, Social, &Chat};
  ChatRoom<BaseChatMessage> Room{ChatManager::AllianceRoomType};

 private:
  int _requests = 1;
};

}  // namespace Quarrow::Social
