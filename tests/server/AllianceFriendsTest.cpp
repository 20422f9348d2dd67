#include "framework/backend/login/EmptyLogin.h"
#include "framework/core/scheduling/UpdateScheduler.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/connection/NotificationType.h"
#include "framework/realtime/websocket/WebSocketClient.h"
#include "framework/services/locale/Localization.h"
#include "framework/social/alliances/AllianceDataFactory.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "framework/social/chat/ChatManager.h"
#include "framework/social/chat/ChatRoom.h"
#include "framework/social/members/IPlayerData.h"
#include "framework/social/players/PlayersManager.h"
#include "framework/social/players/SocialManager.h"
#include "game/model/alliances/KTRankManager.h"
#include "tests/server/BackendTest.h"

/// Alliances and chat as the client's own classes see them, with several clients on one backend.
namespace Server::Testing {
namespace {

using namespace Quarrow::Social;
using KT::Social::Alliances::KTRankManager;
using Quarrow::Base::Error;

/// All that one player's client needs for alliances.
class Friend final : public Engine::Watched, public IPlayerData {
 public:
  Friend(const std::string& url, std::uint64_t id, std::string name)
      : Socket({url}, {"wamp.2.json"}, &Scheduler), _name(std::move(name)) {
    Login.SetUserId(id);
    Connection.SetLoginData(&Login);
    Connection.SetForcedUser({{id, "token"}});
    Connection.SetPlayerData(this);
    Connection.SetScheduler(&Scheduler);
    const auto factory = std::make_shared<AllianceDataFactory>();
    factory->SetRanks(Ranks);
    Alliances.SetFactory(factory);
    Alliances.SetRanks(Ranks);
    Alliances.SetAccessTypes(std::make_shared<DefaultAccessTypeManager>());
    Alliances.SetLoginData(&Login);
    Alliances.AllianceEvent.Add({this, [this](AllianceAction action, const AttrDic&) { Heard = action; }});
    Room.SetChatManager(&Chat);
    Room.SetRankManager(Ranks);
    Chat.Register(Room);
    Players.SetLocalPlayerData(*MakeDic(), *this);
    Connection.Connect();
  }

  std::string GetId() const override { return std::to_string(Login.GetUserId()); }
  std::string GetName() const override { return _name; }
  int GetLevel() const override { return 4; }
  /// The last entries, the newest last.
  std::string Read(int count) {
    std::string texts;
    auto& list = Room.GetCustomMessages();
    for (const auto& message : list.GetCustomMessagesInRange(list.GetCount() - count, count))
      texts += message->Text + "|";
    return texts;
  }

  Quarrow::Utils::UpdateScheduler Scheduler;
  Quarrow::Login::EmptyLogin Login;
  Quarrow::WebSockets::WebSocketClient Socket;
  Quarrow::Connection::ConnectionManager Connection{Socket};
  SocialManager Players;
  ChatManager Chat{Connection, Players};
  AlliancesManager Alliances{Connection, Players, &Chat};
  std::shared_ptr<KTRankManager> Ranks = std::make_shared<KTRankManager>();
  ChatRoom<BaseChatMessage> Room{ChatManager::AllianceRoomType};
  std::optional<AllianceAction> Heard;

 private:
  std::string _name;
};

class AllianceFriends : public BackendTest, public Engine::Watched {
 protected:
  Friend& Enter(const std::string& name) {
    const std::uint64_t id = 100 + _friends.size();
    Server.Prepare({id, "token", Progress::Trained, name});
    const Engine::Uri url(Server.GetUrl());
    Friend& added =
        _friends.emplace_back("ws://127.0.0.1:" + std::to_string(url.GetPort()) + "/wamp", id, name);
    Await([&] { return added.Connection.IsConnected(); });
    return added;
  }
  void Await(const std::function<bool()>& isDone) {
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!isDone()) {
      if (std::chrono::steady_clock::now() > deadline) throw std::runtime_error("It never happened");
      Server.Poll();
      for (Friend& one : _friends) one.Scheduler.Update(0.01f, 0.01f);
    }
  }
  /// Runs a request to its end, and gives its error.
  std::string Finish(const std::function<void(Quarrow::Base::ErrorDelegate)>& ask) {
    std::optional<std::string> outcome;
    ask({this, [&](const Error& error) { outcome = error.Msg; }});
    Await([&] { return outcome.has_value(); });
    return *outcome;
  }
  void AwaitEvent(Friend& one, AllianceAction action) {
    Await([&] { return one.Heard == action; });
    one.Heard.reset();
  }

  std::shared_ptr<AllianceBasicData> Find(Friend& by, const std::string& name) {
    std::shared_ptr<AlliancesSearchResult> result;
    AlliancesSearch search;
    search.Filter = name;
    by.Alliances.LoadSearch(search, {this, [&](const Error&, const auto& found) { result = found; }});
    Await([&] { return result != nullptr; });
    return Engine::At(result->Alliances, 0);
  }
  std::shared_ptr<Alliance> Load(Friend& by) {
    std::shared_ptr<Alliance> result;
    by.Alliances.LoadAllianceInfo(by.Alliances.GetLocalBasicData().Id,
                                  {this, [&](const Error&, const auto& found) { result = found; }});
    Await([&] { return result != nullptr; });
    return result;
  }
  void Found(Friend& by, const std::string& name, int accessType) {
    const auto wish = std::make_shared<Alliance>();
    wish->Name = name;
    wish->AccessType = accessType;
    ASSERT_EQ(Finish([&](auto done) { by.Alliances.CreateAlliance(wish, done); }), "");
  }
  std::string Join(Friend& by, const std::string& name) {
    const auto alliance = Find(by, name);
    return Finish([&](auto done) { by.Alliances.JoinAlliance(alliance, done, JoinExtraData("test")); });
  }

 private:
  std::deque<Friend> _friends;
};

TEST_F(AllianceFriends, AnOpenAllianceIsFoundJoinedTalkedInAndLeft) {
  Friend& lea = Enter("Lea");
  Friend& mem = Enter("Mem");
  Found(lea, "Gulls", 0);
  ASSERT_EQ(Join(mem, "gul"), "");
  AwaitEvent(lea, AllianceAction::MateJoinedPlayerAlliance);
  AwaitEvent(mem, AllianceAction::MateJoinedPlayerAlliance);
  for (Friend* one : {&lea, &mem}) {
    EXPECT_EQ(one->Alliances.GetLocalPrivateData().TotalMembers, 2);
    EXPECT_TRUE(one->Room.IsSubscribed());
  }
  EXPECT_EQ(mem.Alliances.GetLocalBasicData().Rank, 3);

  const auto line = std::make_shared<BaseChatMessage>();
  line->Text = "Hi {0}";
  const int before = mem.Room.GetMessages().GetCount();
  lea.Room.SendMessage(line);
  Await([&] { return !line->IsSending && mem.Room.GetMessages().GetCount() > before; });
  EXPECT_EQ(mem.Read(1), "Hi {0}|");
  EXPECT_EQ(mem.Room.GetCustomMessages().GetCustomMessage(before)->MessageData->PlayerName, "Lea");

  // A client whose connection dies meanwhile says it again.
  bool isAnswered = false;
  lea.Connection.Publish(lea.Room.GetId(), {},
                         MakeDic({{"type", Quarrow::Connection::NotificationType::TextMessage},
                                  {"message_info", MakeDic({{"id", line->Uuid}, {"msg", "Hi {0}"}})}}),
                         {this, [&](const Error&, const auto*) { isAnswered = true; }});
  Await([&] { return isAnswered; });
  EXPECT_EQ(mem.Room.GetMessages().GetCount(), before + 1);

  mem.Chat.ReportChatMessage(*mem.Room.GetMessages().GetMessage(before), nullptr);
  EXPECT_EQ(Load(mem)->GetMembers().size(), 2u);

  // Who comes back reads what was said, and goes on.
  mem.Connection.Disconnect();
  Await([&] { return !mem.Socket.IsConnected(); });
  EXPECT_FALSE(mem.Room.IsSubscribed());
  mem.Room.GetMessages().Clear();
  mem.Connection.Connect();
  Await([&] { return mem.Room.IsSubscribed(); });
  EXPECT_THAT(mem.Read(mem.Room.GetMessages().GetCount()), testing::HasSubstr("Hi {0}|"));
  EXPECT_FALSE(mem.Chat.CanReportUser(lea.GetId())) << "the backend keeps the reports";

  ASSERT_EQ(Finish([&](auto done) { mem.Alliances.LeaveAlliance(done, true); }), "");
  AwaitEvent(lea, AllianceAction::MateLeftPlayerAlliance);
  EXPECT_FALSE(mem.Alliances.GetLocalBasicData().IsInAlliance());
  EXPECT_FALSE(mem.Room.IsSubscribed());
  EXPECT_EQ(lea.Alliances.GetLocalPrivateData().TotalMembers, 1);
  EXPECT_NE(Finish([&](auto done) { mem.Alliances.LeaveAlliance(done, true); }), "");
}

TEST_F(AllianceFriends, AnApplicantIsAcceptedPromotedAndRemoved) {
  Friend& lea = Enter("Lea");
  Friend& mem = Enter("Mem");
  Found(lea, "Crows", 1);
  ASSERT_EQ(Join(mem, "Crows"), "");
  AwaitEvent(lea, AllianceAction::UserAppliedToPlayerAlliance);
  const std::string allianceId = lea.Alliances.GetLocalBasicData().Id;
  EXPECT_TRUE(mem.Alliances.GetLocalPrivateData().HasRequest(allianceId));
  const auto applied = Load(lea);
  ASSERT_TRUE(applied->HasCandidate(mem.GetId()));
  EXPECT_EQ(applied->GetCandidate(mem.GetId())->GetComponent<AlliancePlayerBasic>()->Rank, 3);

  ASSERT_EQ(Finish([&](auto done) { lea.Alliances.AcceptCandidate(mem.GetId(), done); }), "");
  Await([&] { return mem.Alliances.GetLocalPrivateData().TotalMembers == 2; });
  EXPECT_EQ(mem.Alliances.GetLocalBasicData().Id, allianceId);
  EXPECT_TRUE(mem.Room.IsSubscribed());

  ASSERT_EQ(Finish([&](auto done) { lea.Alliances.PromoteMember(mem.GetId(), 1, done); }), "");
  Await([&] { return mem.Alliances.GetLocalBasicData().Rank == 1; });
  EXPECT_EQ(Load(mem)->GetMember(mem.GetId())->GetComponent<AlliancePlayerBasic>()->Rank, 1);

  ASSERT_EQ(Finish([&](auto done) { lea.Alliances.KickMember(mem.GetId(), done); }), "");
  AwaitEvent(mem, AllianceAction::KickedFromAlliance);
  EXPECT_FALSE(mem.Alliances.GetLocalBasicData().IsInAlliance());
  EXPECT_FALSE(mem.Room.IsSubscribed());
  EXPECT_EQ(Load(lea)->GetMembers().size(), 1u);
}

TEST_F(AllianceFriends, TellsOfPlayersAndOfTheirRanking) {
  Friend& lea = Enter("Lea");
  PlayersManager players(lea.Connection, lea.Players);
  players.SetFactory(std::make_shared<PlayersDataFactory>());
  PlayerPtr player;
  players.LoadUserInfo(lea.GetId(), nullptr,
                       {this, [&](const Error&, const PlayerPtr& found) { player = found; }});
  Await([&] { return player != nullptr; });
  EXPECT_EQ(player->GetName(), "Lea");

  std::shared_ptr<PlayersRanking> ranking;
  players.LoadPlayersRanking(nullptr, {this, [&](const Error&, const auto& found) { ranking = found; }});
  Await([&] { return ranking != nullptr; });
  const auto place = static_cast<std::size_t>(ranking->GetPlayerPosition());
  EXPECT_EQ(Engine::At(ranking->GetPlayers(), place)->GetUid(), lea.GetId());

  std::shared_ptr<AlliancesRanking> alliances;
  lea.Alliances.LoadRanking({this, [&](const Error&, const auto& found) { alliances = found; }});
  Await([&] { return alliances != nullptr; });
  EXPECT_GT(alliances->Alliances.size(), 5u);
}

}  // namespace
}  // namespace Server::Testing
