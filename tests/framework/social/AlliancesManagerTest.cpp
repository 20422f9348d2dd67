#include <functional>

#include "framework/core/text/Format.h"
#include "framework/social/players/PlayersManager.h"
#include "tests/framework/social/SocialFixture.h"

namespace Quarrow::Social {
namespace {

class AlliancesManagerTest : public SocialFixture {
 protected:
  static std::shared_ptr<AllianceBasicData> Summary(int accessType) {
    auto alliance = std::make_shared<AllianceBasicData>();
    alliance->Id = "b", alliance->Name = "Crows", alliance->Avatar = 5;
    alliance->AccessType = accessType, alliance->Members = 9;
    return alliance;
  }
  static std::shared_ptr<Alliance> Whole() {
    auto alliance = std::make_shared<Alliance>();
    alliance->Name = "Crows", alliance->Avatar = 5;
    return alliance;
  }
  std::string Describe() {
    return Utils::Format("{0} {1} {2} rank {3}, {4} members", Own().Id, Own().Name, Own().Avatar, Own().Rank,
                         Private().TotalMembers);
  }
};

TEST_F(AlliancesManagerTest, ARequestSaysWhatItWantsAndChangesOnlyWhatTheBackendAccepts) {
  JoinExtraData join("map");
  join.Timestamp = 77;
  const std::string before = "a Owls 3 rank 2, 3 members";
  const struct {
    std::function<void()> Ask;
    const char* Sent;
    const char* Heard;
    std::string After;
  } cases[] = {
      {[&] { Alliances.CreateAlliance(Whole(), Note()); },
       R"("alliance.create",[],{"name":"Crows","description":"","welcome_message":"","minimum_score":0,"type":0,"avatar":5,"user_id":"42"}])",
       "done event0 ", "new Crows 5 rank 0, 1 members"},
      {[&] { Alliances.JoinAlliance(Summary(0), Note(), join); },
       R"("alliance.join",[],{"user_id":"42","alliance_id":"b","timestamp":77,"origin":"map","message":""}])",
       "done event2 ", "b Crows 5 rank 2, 9 members"},
      {[&] { Alliances.JoinAlliance(Summary(1), Note(), join); },
       R"("alliance.request.join",[],{"user_id":"42","alliance_id":"b","timestamp":77,"origin":"map","message":""}])",
       "done event1 ", before},
      {[&] { Alliances.AcceptInvite("m", "42", Summary(0), join, Note()); },
       R"("alliance.invite.accept",[],{"message_id":"m","user_id":"42"}])", "done ",
       "b Crows 5 rank 2, 9 members"},
      {[&] { Alliances.EditAlliance(Whole(), Whole(), Note()); },
       R"("alliance.edit",[],{"user_id":"42","properties":{}}])", "done event5 ",
       "a Crows 5 rank 2, 3 members"},
      {[&] { Alliances.LeaveAlliance(Note(), true); },
       R"("alliance.member.leave",[],{"user_id":"42","alliance_id":"a"}])", "event15 done event4 ",
       "  0 rank 0, 0 members"},
      {[&] { Alliances.LeaveAlliance(Note(), false); },
       R"("alliance.member.leave",[],{"user_id":"42","alliance_id":"a"}])", "event15 done ",
       "  0 rank 0, 0 members"},
      {[&] { Alliances.AcceptCandidate("7", Note()); },
       R"("alliance.member.accept",[],{"user_id":"42","new_member_id":"7"}])", "done event11 ", before},
      {[&] { Alliances.DeclineCandidate("7", Note()); },
       R"("alliance.member.decline",[],{"user_id":"42","denied_user_id":"7"}])", "done ", before},
      {[&] { Alliances.KickMember("7", Note()); },
       R"("alliance.member.kickoff",[],{"user_id":"42","kicked_user_id":"7","alliance_id":"a"}])",
       "done event13 ", before},
      {[&] { Alliances.PromoteMember("7", 1, Note()); },
       R"("alliance.member.promote",[],{"user_id":"42","promoted_user_id":"7","new_role":1}])",
       "done event11 ", before},
      {[&] { Alliances.InviteMemberToAlliance("7", "a", Note()); },
       R"("alliance.invite.send",[],{"receiver_id":"7","sender_id":"42","alliance_id":"a"}])", "done ",
       before},
      {[&] { Alliances.RejectInvite("m", "42", Note()); },
       R"("alliance.invite.decline",[],{"message_id":"m","user_id":"42"}])", "done ", before},
  };
  for (const auto& [ask, sent, heard, after] : cases) {
    Own() = {}, Own().Id = "a", Own().Name = "Owls", Own().Avatar = 3, Own().Rank = 2;
    Private().TotalMembers = 3;
    ask();
    EXPECT_THAT(TakeSent(), testing::EndsWith(sent));
    Refuse();
    EXPECT_EQ(Take(), "no ") << sent;
    EXPECT_EQ(Describe(), before) << sent;
    ask();
    Reply(R"({"result":{"id":"new"}})");
    EXPECT_EQ(Take(), heard) << sent;
    EXPECT_EQ(Describe(), after) << sent;
  }
  Alliances.JoinAlliance(Summary(2), Note(), join);
  EXPECT_EQ(Take(), "Cannot join the alliance ");
  EXPECT_EQ(TakeSent(), "");
}

TEST_F(AlliancesManagerTest, LoadsAlliancesWithTheirPlayers) {
  std::shared_ptr<Alliance> loaded;
  Alliances.LoadAllianceInfo("b",
                             {this, [&](const Base::Error&, const auto& alliance) { loaded = alliance; }});
  Reply(R"({"result": {"alliance_info": {"name": "Crows", "allianceType": 1, "minLevel": 200,
    "candidates": [{"id": "9", "memberType": 0, "allianceId": "other"}],
    "members": [{"id": "3", "name": "Z", "power": 5, "memberType": 1}, {"id": "2", "name": "A", "power": 5},
                {"id": "10", "name": "A", "power": 5}, {"id": "1", "power": 4}]}}})");
  ASSERT_TRUE(loaded);
  EXPECT_EQ(loaded->GetScore(), 19);
  EXPECT_EQ(loaded->Avatar, 1);
  std::string members;
  for (const PlayerPtr& member : loaded->GetMembers()) members += member->GetUid() + " ";
  EXPECT_EQ(members, "1 10 2 3 ");
  EXPECT_EQ(loaded->GetMember("3")->GetComponent<AlliancePlayerBasic>()->Rank, 1);
  const auto& candidate = *loaded->GetCandidate("9")->GetComponent<AlliancePlayerBasic>();
  EXPECT_EQ(candidate.Id + candidate.Name, "bCrows");
  EXPECT_EQ(candidate.Rank, 2);

  loaded->AcceptCandidate("9");
  EXPECT_EQ(loaded->GetMembers().front()->GetUid(), "9");
  EXPECT_TRUE(loaded->GetCandidates().empty());
  EXPECT_EQ(Alliances.GetBasicDataFromAlliance(*loaded)->Members, 5);

  // An edit sends what differs, and the message is kept with the rest.
  const auto changed = std::make_shared<Alliance>(*loaded);
  changed->Message = "Hi";
  Alliances.EditAlliance(loaded, changed, Note());
  EXPECT_THAT(TakeSent(), testing::EndsWith(R"("properties":{"welcome_message":"Hi"}}])"));
  Reply("{}");
  EXPECT_EQ(loaded->Message, "Hi");
}

TEST_F(AlliancesManagerTest, ALoadEndsAlsoWhereTheGameCannotReadTheReply) {
  struct Picky final : AllianceDataFactory {
    std::shared_ptr<Alliance> CreateCustomAlliance() const override { throw Engine::FormatError("odd"); }
  };
  Alliances.SetFactory(std::make_shared<Picky>());
  std::string failure;
  Alliances.LoadAllianceInfo("b", {this, [&](const Base::Error& error, const auto& alliance) {
                                     failure = alliance ? "" : error.Msg;
                                   }});
  Reply("{}");
  EXPECT_EQ(failure, "odd");
}

TEST_F(AlliancesManagerTest, FindsAndRanksAlliances) {
  std::string found;
  const auto note = [&](const Base::Error&, const auto& result) {
    for (const auto& alliance : result->Alliances)
      found += alliance->Name + std::to_string(alliance->Members) + " ";
    found += std::to_string(result->Score);
  };
  AlliancesSearch search;
  search.Filter = "o";
  Alliances.LoadSearch(search, {this, note});
  EXPECT_THAT(TakeSent(), testing::EndsWith(R"("alliance.search",[],{"filter_name":"o","user_id":"42"}])"));
  Reply(R"({"result":{"search":[{"name":"Owls","member_count":3},{"name":"Crows"}],"monster_power":8}})");
  EXPECT_EQ(std::exchange(found, {}), "Owls3 Crows0 8");

  Alliances.LoadRanking({this, note});
  EXPECT_THAT(TakeSent(), testing::EndsWith(R"([],{"alliance_id":"a","user_id":"42","ranking_type":""}])"));
  Reply(R"({"result":{"ranking":{"x":{"name":"Crows"}},"me":{"rank":4,"name":"Owls"}}})");
  EXPECT_EQ(found, "Crows0 0");
}

TEST_F(AlliancesManagerTest, NotificationsKeepTheMembershipUpToDate) {
  OpenChat();
  const struct {
    const char* Content;
    const char* Heard;
    const char* After;
  } cases[] = {
      {R"({"type":102,"user_id":"7"})", "event8 ", "a Owls 3 rank 2, 4 members"},
      {R"({"type":103})", "event10 ", "a Owls 3 rank 2, 3 members"},
      {R"({"type":104})", "event9 ", "a Owls 3 rank 2, 2 members"},
      {R"({"type":105,"properties":{"name":"Bats","avatar":null}})", "event5 ", "a Owls 3 rank 2, 2 members"},
      {R"({"type":105,"properties":{"avatar":8}})", "event5 ", "a Owls 8 rank 2, 2 members"},
      {R"({"type":106})", "event11 ", "a Owls 8 rank 2, 2 members"},
      {R"({"type":107})", "", "a Owls 8 rank 2, 2 members"},
      {R"({"type":4})", "event12 ", "a Owls 8 rank 2, 2 members"},
      {R"({"type":3,"new_role":1})", "event6 ", "a Owls 8 rank 1, 2 members"},
      {R"({"type":110,"new_role":2,"notification_id":"n"})", "event7 ", "a Owls 8 rank 2, 2 members"},
      {R"({"type":2})", "event15 event13 ", "  0 rank 0, 0 members"},
      {R"({"type":1,"alliance_id":"b","alliance_name":"Crows","alliance_symbol":5,"total_members":9,)"
       R"("join_ts":5000000000})",
       "event3 ", "b Crows 5 rank 2, 9 members"},
  };
  for (const auto& [content, heard, after] : cases) {
    Notify(content);
    EXPECT_EQ(Take(), heard) << content;
    EXPECT_EQ(Describe(), after) << content;
  }
  EXPECT_EQ(Private().JoinTimestamp, 5000000000);
  EXPECT_FALSE(Room.IsSubscribed()) << "the old alliance's chat is left behind";
  EXPECT_THAT(TakeSent(), testing::HasSubstr(R"({"user_id":"42","type":110,"notification_id":"n"})"));
}

TEST_F(AlliancesManagerTest, NobodyElseDecidesOverThePlayer) {
  OpenChat();
  for (const int type : {1, 2, 3, 109, 110}) {
    Broadcast(R"({"new_role":0,"alliance_id":"evil","type":)" + std::to_string(type) + "}");
    EXPECT_EQ(Take(), "") << type;
  }
  EXPECT_EQ(Describe(), "a Owls 3 rank 2, 3 members");
  EXPECT_EQ(TakeSent(), "");
  Broadcast(R"({"type":104})");
  EXPECT_EQ(Take(), "event9 ");
}

TEST(PlayersRankingTest, PutsTheLocalPlayerWhereTheBackendSays) {
  for (const auto& [position, place] : {std::pair(1, 1), std::pair(7, 3), std::pair(-4, 0)}) {
    PlayersRanking ranking;
    for (int i = 0; i < 3; i++) ranking.Add(std::make_shared<SocialPlayer>());
    const auto own = std::make_shared<SocialPlayer>();
    ranking.InsertLocalPlayerInRanking(own, position);
    EXPECT_EQ(ranking.GetPlayers().at(static_cast<std::size_t>(place)), own) << position;
  }
}

TEST_F(AlliancesManagerTest, KeepsTheNewestApplications) {
  AlliancePlayerPrivate player;
  player.MaxRequests = 2;
  for (const char* id : {"a", "b", "c", "d"}) player.AddRequest(id);
  EXPECT_EQ(player.Requests.size(), 3u);
  EXPECT_FALSE(player.HasRequest("a"));
  EXPECT_EQ(Private().MaxRequests, 0) << "unless the game wants more";
}

}  // namespace
}  // namespace Quarrow::Social
