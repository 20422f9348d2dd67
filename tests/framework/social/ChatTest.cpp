#include "framework/services/locale/Localization.h"
#include "framework/social/members/IPlayerData.h"
#include "tests/framework/social/SocialFixture.h"

namespace Quarrow::Social {
namespace {

struct Author final : IPlayerData, Engine::Watched {
  std::string GetId() const override { return "42"; }
  std::string GetName() const override { return "{0}"; }
  int GetLevel() const override { return 6; }
};

class ChatTest : public SocialFixture {
 protected:
  static constexpr char kInfo[] =
      R"("message_info":{"uid":"7","uname":"Ann","ts":50,"msg":"","lvl":3,"ally_name":"","ally_id":"",)"
      R"("ally_avatar":0,"ally_role":0})";

  ChatTest() {
    Texts.SetIsDebug(false);
    for (const char* key : {"ChatAcceptedPlayer", "ChatPlayerJoined", "ChatPlayerKicked", "ChatPlayerLeft"})
      Texts.Set(std::string("socialFramework.") + key, std::string(key).substr(4) + " {0} {1}");
    Texts.Set("socialFramework.ChatPlayerPromoted", "{0}: {1} to {2}");
    Room.SetLocalization(&Texts);
    Manager.SetPlayerData(&Me);
    const auto note = [this](const char* what) {
      return Engine::Callback<void(int)>(
          this, [this, what](int number) { Log += what + std::to_string(number) + " "; });
    };
    Room.GetMessages().OnMessageAdded.Add(note("added"));
    Room.GetMessages().OnMessageEdited.Add(note("edited"));
    Room.OnMembersChanged.Add(note("members"));
    Room.GetMessages().OnMessagesCleared.Add({this, [this] { Log += "cleared "; }});
    Room.GetMessages().OnHistoryAdded.Add({this, [this] { Log += "history "; }});
    Chat.OnChatBanReceived.Add(
        {this, [this](std::int64_t end) { Log += "ban" + std::to_string(end) + " "; }});
  }
  std::string TakeTexts() {
    std::string texts;
    for (const auto& message : Room.GetCustomMessages().GetCustomMessages()) texts += message->Text + "|";
    Room.GetMessages().Clear();
    return texts;
  }

  Locale::Localization Texts;
  Author Me;
};

TEST_F(ChatTest, TurnsNotificationsIntoLinesAndDropsWhatMakesNoSense) {
  OpenChat();
  const std::pair<std::string, const char*> cases[] = {
      {R"({"type":100,)" + std::string(kInfo) + "}", "|"},
      {R"({"type":100,"message_info":{"msg":"Hi"}})", ""},
      {R"({"type":100,"message_info":"Hi"})", ""},
      {R"({"type":100})", ""},
      {R"({"type":101,"user_name":"{1}","accepted_user_name":"Bo","user_id":"8"})", "AcceptedPlayer {1} Bo|"},
      {R"({"type":101,"user_name":"Ann","accepted_user_name":"Bo"})", ""},
      {R"({"type":102,"user_name":"Bo"})", "PlayerJoined Bo |"},
      {R"({"type":102,"user_name":null})", ""},
      {R"({"type":103,"kicked_user_name":"Bo","admin_user_name":"Ann"})", "PlayerKicked Bo Ann|"},
      {R"({"type":103,"kicked_user_name":"עמר","admin_user_name":"עלי"})",
       "PlayerKicked \u2068עמר\u2069 \u2068עלי\u2069|"},
      {R"({"type":104,"user_name":"Bo"})", "PlayerLeft Bo |"},
      {R"({"type":106,"user_name":"Bo","old_role":2,"new_role":1})",
       "Bo: socialFramework.AlliancesSoldier to socialFramework.AlliancesColead|"},
      {R"({"type":106,"user_name":"Bo","old_role":1,"new_role":1})", ""},
      {R"({"type":106,"user_name":"Bo","old_role":-5,"new_role":99})", ""},
      {R"({"type":4})", "socialFramework.ChatJoinRequest|"},
      {R"({"type":105})", ""},
      {R"({"type":999})", ""},
      {"{}", ""},
  };
  for (const auto& [content, texts] : cases) {
    Broadcast(content);
    EXPECT_EQ(TakeTexts(), texts) << content;
  }
}

TEST_F(ChatTest, TheGameReadsWhatIsItsOwn) {
  Room.SetParseUnknownNotifications({this, [](const AttrDic& dic) {
                                       auto message = std::make_shared<BaseChatMessage>();
                                       message->Text = dic.Get<std::string>("own");
                                       return std::vector{message, message};
                                     }});
  Room.SetParseExtraInfo({this, [](BaseChatMessage& message, const AttrDic& dic) {
                            message.Text = dic.Get<std::string>("uname");
                          }});
  OpenChat();
  Broadcast(R"({"type":404,"own":"x"})");
  Broadcast(R"({"type":100,)" + std::string(kInfo) + "}");
  EXPECT_EQ(TakeTexts(), "x|x|Ann|");
}

TEST_F(ChatTest, ANewSessionBringsTheHistoryAndEndsTheOldTopic) {
  const std::string line = R"({"type":100,)" + std::string(kInfo) + "}";
  OpenChat(R"(,"history":[)" + line + R"(,{"type":308},null,)" + line + "]");
  EXPECT_EQ(Take(), "cleared history members3 ");
  EXPECT_EQ(TakeTexts(), "||socialFramework.ChatWarning|");
  Take();
  Room.GetFilteredMessageTypes().insert(99);
  // The same id again, as after a quick rejoin.
  OpenChat(R"(,"history":[])");
  Broadcast(R"({"type":308,"topic_members":5})");
  EXPECT_EQ(Take(), "cleared history members3 members5 ");

  Chat.DeleteSubscription(Room);
  Broadcast(line);
  EXPECT_EQ(Take(), "");
  OpenChat();
  EXPECT_TRUE(Room.IsSubscribed());
  Socket.Lose();
  EXPECT_FALSE(Room.IsSubscribed());
}

TEST_F(ChatTest, ASentLineIsSignedAndShownAtOnce) {
  OpenChat();
  Take();
  const auto message = std::make_shared<BaseChatMessage>();
  message->Text = "Hello";
  Room.SendMessage(message);
  EXPECT_TRUE(message->IsSending);
  const std::string sent = TakeSent();
  EXPECT_THAT(sent, testing::HasSubstr(R"("chat.a",[],{"type":100,"message_info":{"id":")" + message->Uuid +
                                       R"(","uid":"42","uname":"{0}","ts":)"));
  EXPECT_THAT(sent, testing::EndsWith(R"("msg":"Hello","lvl":6,"ally_name":"Owls","ally_id":"a",)"
                                      R"("ally_avatar":3,"ally_role":2}}])"));
  Socket.RaiseMessage("[17,1,5]");
  EXPECT_FALSE(message->IsSending);
  EXPECT_EQ(Take(), "added0 edited0 ");
  EXPECT_EQ(TakeTexts(), "Hello|");

  // One that the backend refuses stays, and says so.
  Room.OnRefused.Add({this, [this](const Base::Error& error) { Log += "refused " + error.Msg; }});
  Room.SendMessage(message);
  TakeSent();
  Socket.RaiseMessage(R"([8,16,2,{"code":409,"message":"Slowly"},"wamp.error.refused"])");
  EXPECT_TRUE(message->IsRefused);
  EXPECT_EQ(Take(), "cleared added0 edited0 refused Slowly");
  EXPECT_EQ(TakeTexts(), "Hello|");

  // One that is written without a connection comes behind the next session's history.
  Socket.Lose();
  Room.SendMessage(message);
  OpenChat(R"(,"history":[{"type":102,"user_name":"Bo"}])");
  EXPECT_EQ(TakeTexts(), "PlayerJoined Bo |socialFramework.ChatWarning|Hello|");
}

TEST_F(ChatTest, LinesThatASessionTookWithItGoOutAgainAsTheyWereWrittenUnlessTheyHaveArrived) {
  OpenChat();
  std::vector<std::string> ids;
  const auto write = [&](const char* text) {
    const auto line = std::make_shared<BaseChatMessage>();
    line->Text = text;
    Room.SendMessage(line);
    TakeSent();
    ids.push_back(line->Uuid);
  };
  write("Arrived");
  write("Lost");
  Socket.Lose();
  write("Late");
  EXPECT_TRUE(Room.GetMessages().GetMessage(1)->IsSending);

  Manager.Connect();
  std::string sent = Welcome();
  OpenChat(R"(,"history":[{"type":100,"message_info":{"id":")" + ids[0] +
           R"(","uid":"42","uname":"Me","ts":1,)"
           R"("msg":"Arrived","lvl":1,"ally_name":"","ally_id":"","ally_avatar":0,"ally_role":0}}])");
  sent += TakeSent();
  EXPECT_EQ(sent.find(ids[0]), std::string::npos);
  EXPECT_LT(sent.find(ids[1]), sent.find(ids[2]));
  Socket.RaiseMessage("[17,1,5]");
  EXPECT_FALSE(Room.GetMessages().GetMessage(2)->IsSending);
  EXPECT_EQ(TakeTexts(), "Arrived|socialFramework.ChatWarning|Lost|Late|");
}

TEST_F(ChatTest, WhatWasWrittenWithoutASessionGoesOutAlsoWhereTheTopicHasNoHistory) {
  OpenChat();
  Broadcast(R"({"type":102,"user_name":"Bo"})");
  Socket.Lose();
  const auto line = std::make_shared<BaseChatMessage>();
  line->Text = "Late";
  Room.SendMessage(line);
  Manager.Connect();
  Welcome();
  OpenChat();
  EXPECT_THAT(TakeSent(), testing::HasSubstr(line->Uuid));
  EXPECT_EQ(TakeTexts(), "PlayerJoined Bo |Late|");
}

TEST_F(ChatTest, OnlyTheBackendBansAndAReportCountsForADay) {
  OpenChat();
  Broadcast(R"({"type":307,"ban_end_time":5000000000})");
  EXPECT_EQ(Chat.GetChatBanEndTimestamp(), 0);
  Take();
  Notify(R"({"type":307,"ban_end_time":5000000000})");
  EXPECT_EQ(Take(), "ban5000000000 ");
  OpenChat();
  EXPECT_EQ(Chat.GetChatBanEndTimestamp(), 0);

  BaseChatMessage rude;
  rude.Text = "!";
  rude.MessageData.emplace().PlayerId = "7";
  Chat.ReportChatMessage(rude, nullptr);
  EXPECT_THAT(TakeSent(), testing::HasSubstr(R"("chat.report.user",[],{"reported_id":"7","ts":)"));
  EXPECT_FALSE(Chat.CanReportUser("7"));
  EXPECT_TRUE(Chat.CanReportUser("8"));
  Chat.SetReportUserCooldown(0);
  EXPECT_TRUE(Chat.CanReportUser("7"));
}

TEST_F(ChatTest, ATypeHasOneRoom) {
  ChatRoom<BaseChatMessage> second(ChatManager::AllianceRoomType);
  EXPECT_THROW(Chat.Register(second), Engine::InvalidOperationError);
  Chat.UnregisterAll();
  Chat.Register(second);
  EXPECT_TRUE(Chat.IsAllianceChat(second));
  second.MarkGone();
  EXPECT_EQ(Chat.GetAllianceRoom(), nullptr);
  Chat.Register(Room);
}

TEST(ChatMessageListTest, TakesOnlyItsOwnKind) {
  struct Fancy : BaseChatMessage {};
  ChatMessageList<Fancy> list;
  EXPECT_EQ(list.Add(std::make_shared<Fancy>()), 0);
  EXPECT_THROW(list.Add(std::make_shared<BaseChatMessage>()), Engine::InvalidOperationError);
  list.SetHistory({std::make_shared<BaseChatMessage>()});
  EXPECT_EQ(list.GetCount(), 1);
  EXPECT_EQ(list.GetMessage(-1), nullptr);
  // A walk over the entries meets those that it adds.
  int visited = 0;
  list.ProcessMessages({&list, [&](int index, const auto&) {
                          if (index < 3) list.Add(std::make_shared<Fancy>());
                          visited++;
                        }});
  EXPECT_EQ(visited, 4);
}

}  // namespace
}  // namespace Quarrow::Social
