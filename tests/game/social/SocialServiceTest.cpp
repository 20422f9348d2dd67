#include "game/model/leagues/LeagueModelList.h"
#include "game/social/AllianceUtils.h"
#include "game/ui/presenters/MemberContributionPresenter.h"
#include "tests/game/social/AllianceFixture.h"

namespace KT {
namespace {

using Quarrow::Social::AlliancePlayerBasic;

class AllianceService : public AllianceFixture {
 protected:
  /// Lets the service's events write their names into `Log`.
  void Note(SocialService& service) {
    const auto note = [this](Event<>& event, const char* name) {
      event.Add({this, [this, name] { Log += name; }});
    };
    note(service.EventInitAlliance, "init ");
    note(service.EventAfterBackground, "after ");
    note(service.EventRefreshAlliance, "refresh ");
    const auto noteChange = [this](SocialService::AllianceEventChangeDelegate& event, const char* name) {
      event.Add({this, [this, name](const AlliancePtr& alliance) {
                   Log += name + (alliance ? alliance->Name : "nothing") + " ";
                 }});
    };
    noteChange(service.EventChangeAllianceMember, "members of ");
    noteChange(service.EventEditAllianceInfo, "edited ");
    service.EventAllianceLoaded.Add(
        {this, [this](const Error& error, const AlliancePtr& alliance) {
           Log += "loaded " + (error.HasError() ? error.Msg : alliance ? alliance->Id : "nothing") + " ";
         }});
    service.EventKickMember.Add({this, [this](const AlliancePtr& alliance, const std::string& id) {
                                   Log += "kicked " + id + (alliance ? " " : " out ");
                                 }});
    service.EventChangedRank.Add({this, [this](const AlliancePtr&, bool isNewLeader) {
                                    Log += isNewLeader ? "new leader " : "new rank ";
                                  }});
    service.EventAllianceNotify.Add({this, [this](AllianceAction action, const auto&) {
                                       if (action == AllianceAction::JoinPrivateAlliance) Log += "joined ";
                                     }});
  }
  std::string Take() { return std::exchange(Log, {}); }

  std::string Log;
};

TEST_F(AllianceService, TheCheckOfTheConnectionFindsWhatHappenedMeanwhile) {
  const struct {
    std::string Before, Backend, Heard;
  } cases[] = {
      {"", "0", ""},
      {kAlliance, "7", "loaded 7 init after "},
      {"", "8", "loaded 8 init after joined "},
      {kAlliance, "0", "kicked 42 out "},
      {kAlliance, "8", "loaded 8 init after joined "},
  };
  for (const auto& [before, backend, heard] : cases) {
    SocialService& service = Start(before);
    Note(service);
    Connect();
    if (backend == "0") {
      Answer("alliance.id", "{'alliance_id': '0'}");
    } else {
      LoadAlliance(backend);
    }
    EXPECT_EQ(Take(), heard) << before;
    EXPECT_EQ(service.GetAllianceId(), backend == "0" ? "" : backend);
    EXPECT_EQ(service.HaveAllianceLoaded(), backend != "0");
    EXPECT_EQ(service.GetPlayerRank(), backend == "0" ? 0 : 3);
    EXPECT_TRUE(service.CanOpenAlliance());
    Disconnect();
  }
}

TEST_F(AllianceService, AConnectionThatEndsDuringTheCheckIsNoReasonToRestart) {
  SocialService& service = Start(kAlliance);
  Note(service);
  Connect();
  for (int i = 0; i < 5; i++) Refuse("alliance.id");
  Disconnect();
  EXPECT_FALSE(service.CanOpenAlliance());
  Connect();
  Answer("alliance.id", "{'alliance_id': '7'}");
  Disconnect();
  EXPECT_EQ(Take(), "loaded Connection reset ");
  Connect();
  LoadAlliance();
  EXPECT_EQ(Take(), "loaded 7 init after ");
}

TEST_F(AllianceService, ALoadWithoutAConnectionLeavesTheAllianceAsItWas) {
  SocialService& service = StartAsMember();
  Note(service);
  Disconnect();
  Alliances.NotifyAllianceEvent(AllianceAction::MateLeftPlayerAlliance, *Read("{'user_id': '5'}"));
  Alliances.NotifyAllianceEvent(AllianceAction::KickedFromAlliance, *Read("{'user_id': '5'}"));
  EXPECT_EQ(Take(), "loaded nothing loaded nothing ");
  EXPECT_TRUE(service.HaveAllianceLoaded());
}

TEST_F(AllianceService, NewsChangeTheAllianceAndTellTheScreens) {
  SocialService& service = StartAsMember();
  const AlliancePtr alliance = service.GetAllianceData();
  Note(service);
  const auto getRank = [&](const char* id) {
    return alliance->GetMember(id)->GetComponent<AlliancePlayerBasic>()->Rank;
  };

  Notify("{'type': 106, 'user_id': '6', 'user_name': 'Ben', 'old_role': 2, 'new_role': 1}");
  EXPECT_EQ(Take(), "new rank ");
  EXPECT_EQ(getRank("6"), 1);
  Notify("{'type': 106, 'user_id': '42', 'user_name': 'Me', 'old_role': 3, 'new_role': 0}");
  EXPECT_EQ(Take(), "new leader ");
  EXPECT_EQ(getRank("5"), 1);
  EXPECT_EQ(service.GetPlayerRank(), 0);

  Notify("{'type': 105, 'properties': {'description': 'New', 'avatar': 0}}");
  EXPECT_EQ(Take(), "edited Flock ");
  EXPECT_EQ(alliance->Description, "New");
  EXPECT_EQ(alliance->Avatar, 0);
  alliance->AccessType = 2;
  for (const char* properties : {"{'description': 'New', 'type': null}", "null"}) {
    Notify("{'type': 105, 'properties': " + std::string(properties) + "}");
    EXPECT_EQ(Take(), "edited Flock ");
    EXPECT_EQ(alliance->AccessType, 2) << properties;
  }
  // Any mate can publish here.
  Notify("{'type': 105, 'result': ['name']}");
  EXPECT_EQ(Take(), "edited Flock ");
  EXPECT_EQ(alliance->Description, "New");

  Player->CurrentAllianceChestContributions = 12;
  Notify(R"({'type': 421, 'alliance_id': '7', 'user_id': '5', 'flags': 3, 'score': 950, 'alliance_level': 4,
             'alliance_contributions': 5})");
  EXPECT_EQ(Take(), "refresh ");
  EXPECT_EQ(Player->CurrentAllianceChestContributions, 5);
  EXPECT_EQ(alliance->Level, 4);
  EXPECT_EQ(Player->AllianceTierShop, 4);
  EXPECT_EQ(alliance->GetMember("5")->GetScore(), 950);

  Notify("{'type': 104, 'user_id': '6', 'user_name': 'Ben'}");
  EXPECT_EQ(Take(), "");
  Answer("alliance.info", kMembers);
  Answer("alliance_chest.info");
  EXPECT_EQ(Take(), "loaded 7 members of Flock ");
  Notify("{'type': 2, 'user_id': '42'}", 1);
  EXPECT_EQ(Take(), "kicked 42 out ");
  EXPECT_FALSE(service.HaveAlliance() || service.HaveAllianceLoaded());
}

TEST_F(AllianceService, WhoLeavesWhileTheChestIsAwaitedIsMissedFromTheNextLoadOn) {
  Note(StartAsMember());
  Notify("{'type': 104, 'user_id': '6', 'user_name': 'Ben'}");
  Answer("alliance.info", kMembers);
  Notify("{'type': 104, 'user_id': '5', 'user_name': 'Ann'}");
  Answer("alliance_chest.info");
  EXPECT_EQ(Take(), "loaded 7 ");
  Answer("alliance.info", kMembers);
  Answer("alliance_chest.info");
  EXPECT_EQ(Take(), "loaded 7 members of Flock members of Flock ");
}

TEST_F(AllianceService, WhatHappensDuringABattleIsFoundOnTheMap) {
  SocialService& service = StartAsMember();
  Note(service);
  service.Uninitialize();
  Notify("{'type': 2, 'user_id': '42'}", 1);
  EXPECT_EQ(Take(), "");
  service.Initialize();
  EXPECT_FALSE(service.HaveAllianceLoaded());
  LoadAlliance("8");
  EXPECT_EQ(Take(), "loaded 8 init after joined ");

  SocialService& alone = Start();
  Note(alone);
  alone.Uninitialize();
  Notify("{'type': 1, 'alliance_id': '7', 'alliance_name': 'Flock', 'user_id': '42'}", 1);
  EXPECT_TRUE(alone.HaveAlliance());
  alone.Initialize();
  LoadAlliance();
  EXPECT_EQ(Take(), "loaded 7 init after joined ");
}

TEST_F(AllianceService, WhoCouldNotLeaveHasTheAllianceBack) {
  SocialService& service = StartAsMember();
  service.EventLeaveAlliance.Add({this, [&] { service.RegisterAlliance({}, nullptr); }});
  service.LeaveAlliance(true, {});
  Refuse("alliance.member.leave");
  Answer("alliance.info", kMembers);
  EXPECT_TRUE(service.HaveAllianceLoaded());
}

TEST_F(AllianceService, OnlyTheBackendEndsASeason) {
  StartAsMember();
  const int before = Player->GetTrophies();
  const std::string end = "{'type': 500, 'resources': {'score': 1500, 'league': ''}}";
  Notify(end);
  EXPECT_EQ(Player->GetTrophies(), before);
  Notify(end, 1);
  EXPECT_EQ(Player->GetTrophies(), 1500);
  EXPECT_EQ(Player->GetCurrentLeague(), Config.GetLeagues().GetLeagueForTrophies(1500, false));
}

TEST_F(AllianceService, WhoWaitsForTheNextChestHearsThatThereIsNone) {
  SocialService& service = StartAsMember();
  int reloads = 0, refusals = 0;
  service.EventAllianceChestReloadEvent.Add({this, [&](const Error&) { reloads++; }});
  Now = 1700000100;
  const auto follow = [&] {
    for (int frame = 0; frame < 3; frame++) service.FollowChest();
  };
  follow();
  EXPECT_THAT(GetCalls(), testing::Contains("alliance.chest.process").Times(1));
  Refuse("alliance.chest.process");
  follow();
  EXPECT_THAT(GetCalls(), testing::Not(testing::Contains("alliance.chest.process"))) << "not in each frame";
  service.RefreshChestLobby({this, [&] { refusals++; }});
  Refuse("alliance.chest.process");
  EXPECT_EQ(refusals, 1);
  EXPECT_EQ(reloads, 0) << "the player would read that it failed";
}

TEST_F(AllianceService, ASearchTakesThePlaceOfALoad) {
  SocialService& service = StartAsMember();
  Note(service);
  service.SearchAllianceByMember("9");
  service.LoadAlliance("7");
  EXPECT_THAT(GetCalls(), testing::Contains("alliance.info").Times(1)) << "one at a time";
  int found = 0;
  service.SearchAlliances({}, {this, [&](const Error&, const auto& result) {
                                 found = static_cast<int>(result->Alliances.size());
                               }});
  Answer("alliance.info", kMembers);
  EXPECT_TRUE(service.IsPendingAllianceInfo());
  Answer("alliance.search", "{'search': [{'id': '1'}, {'id': '2'}]}");
  EXPECT_EQ(found, 2);
  EXPECT_FALSE(service.IsPendingAllianceInfo());
  EXPECT_EQ(Take(), "");
}

TEST_F(AllianceService, ALookAtAnotherAllianceOnlyDelaysTheOwnOne) {
  SocialService& service = Start(kAlliance);
  Connect();
  service.SearchAllianceByMember("9");
  Answer("alliance.id", "{'alliance_id': '7'}");
  Answer("alliance.info", "{'alliance_info': {'name': 'Others'}}");
  EXPECT_FALSE(service.HaveAllianceLoaded());
  Answer("alliance.info", kMembers);
  EXPECT_TRUE(service.HaveAllianceLoaded());
}

TEST_F(AllianceService, WhoFollowsAnInvitationWaitsForNoOlderLoad) {
  SocialService& service = StartAsMember();
  service.LoadAlliance("7");
  service.AcceptInvite("message", "42", std::make_shared<Quarrow::Social::AllianceBasicData>(),
                       Quarrow::Social::JoinExtraData(),
                       {this, [&](const Error&) { service.LoadAlliance("8"); }});
  Answer("alliance.invite.accept");
  EXPECT_THAT(GetCalls(), testing::Contains("alliance.info").Times(2));
}

TEST_F(AllianceService, AFoundedAllianceIsPaidForWhateverBecomesOfTheScreen) {
  Player->SkipTutorial(1100);
  SocialService& service = Start();
  Connect();
  Home().AddResources(Model::Game::Resource::Type::GOLD, 5000, {});
  const int gold = Home().GetGold();
  {
    Watched screen;
    const auto alliance = std::make_shared<KTAlliance>();
    alliance->Name = "New";
    service.CreateAlliance(alliance, {&screen, [](const Error&) { FAIL() << "the screen has gone"; }});
  }
  EXPECT_EQ(Answer("alliance.create", "{'id': '9'}")->Get<std::string>("name"), "New");
  EXPECT_EQ(gold - Home().GetGold(), 1000);
  EXPECT_EQ(service.GetAllianceId(), "9");
}

TEST_F(AllianceService, AnAllianceIsPaidForWhenTheAnswerToItsFoundingWasLost) {
  Player->SkipTutorial(1100);
  SocialService& service = Start();
  Home().AddResources(Model::Game::Resource::Type::GOLD, 5000, {});
  const int gold = Home().GetGold();
  Connect();
  service.CreateAlliance(std::make_shared<KTAlliance>(), {});
  GetCalls();
  const auto reconnect = [&](const std::string& answer) {
    Disconnect();
    Connect();
    Answer("alliance.id", answer);
    return gold - Home().GetGold();
  };
  EXPECT_EQ(reconnect("{'alliance_id': '0', 'bills': []}"), 0);
  const std::string founded = "{'alliance_id': '9', 'bills': [{'id': 'b', 'type': 'alliance'}]}";
  EXPECT_EQ(reconnect(founded), 1000);
  EXPECT_EQ(reconnect(founded), 1000) << "the backend has not been told yet";
  EXPECT_THAT(Player->PaidBills, testing::ElementsAre("b"));
}

TEST_F(AllianceService, JoiningLeavesThePresentAllianceFirst) {
  SocialService& service = StartAsMember();
  KTAlliance other;
  other.Id = "8";
  std::string heard;
  service.JoinAlliance(other, "", {this, [&](const std::string& text) { heard += text; }},
                       {this, [&] { heard += "joined"; }});
  Answer("alliance.info", kMembers);
  const auto calls = GetCalls();
  EXPECT_LT(std::ranges::find(calls, "alliance.member.leave"), std::ranges::find(calls, "alliance.join"));
  Answer("alliance.member.leave");
  EXPECT_FALSE(service.HaveAllianceLoaded());
  Answer("alliance.join");
  EXPECT_EQ(heard, "joined");
  EXPECT_EQ(Answer("alliance.info", kMembers)->Get<std::string>("alliance_id"), "8");

  other.AccessType = 2;
  service.SendJoinRequest("9", other.AccessType, "", {this, [&](const std::string& text) { heard = text; }},
                          {});
  EXPECT_EQ(heard, "Cannot join the alliance");
}

TEST_F(AllianceService, NobodyLeavesAnAllianceForOneThatHasClosedMeanwhile) {
  SocialService& service = StartAsMember();
  std::string full = "{'id': '100'}";
  for (int id = 101; id < 150; ++id) full += ", {'id': '" + std::to_string(id) + "'}";
  const struct {
    std::string Now, Refusal;
  } cases[] = {{"'allianceType': 2", "ALLIANCE_REFUSAL_TYPE_KEY"},
               {"'minLevel': 9999", "ALLIANCE_REFUSAL_TROPHIES_KEY"},
               {"'members': [" + full + "]", "HUD_ALLIANCE_NOTIFICATION_ALLIANCE_FULL_KEY"},
               // Without a reason.
               {"", ""}};
  for (const auto& [now, refusal] : cases) {
    KTAlliance other;
    other.Id = "8";
    std::string heard = "nothing";
    service.JoinAlliance(other, "", {this, [&](const std::string& text) { heard = text; }}, {});
    EXPECT_TRUE(service.IsEntering());
    now.empty() ? Refuse("alliance.info") : (void)Answer("alliance.info", "{'alliance_info': {" + now + "}}");
    EXPECT_EQ(heard, refusal);
    EXPECT_THAT(GetCalls(), testing::Not(testing::Contains("alliance.member.leave")));
    EXPECT_TRUE(service.HaveAllianceLoaded() && !service.IsEntering());
  }
}

TEST_F(AllianceService, TheChatGetsEntriesForWhatItCanShow) {
  SocialService& service = StartAsMember();
  auto& entries = service.GetChatRoomAlliance().GetCustomMessages();
  const auto getNewest = [&] { return entries.GetCustomMessage(entries.GetCount() - 1); };
  for (const char* hidden : {"{'type': 111, 'user_id': '5', 'new_role': 3}", "{'type': 999}", "{'type': 421}",
                             "{'type': 404, 'user_id': '5', 'card_id': 1}"})
    Notify(hidden);
  EXPECT_EQ(entries.GetCount(), 0);

  Notify("{'type': 404, 'user_id': '5', 'user_name': 'Ann', 'card_id': 1101, 'time': 77}");
  EXPECT_EQ(getNewest()->CustomNotificationDonation->CardId, 1101);
  EXPECT_EQ(getNewest()->Timestamp, 77);
  Notify("{'type': 420, 'user_id': '6', 'user_name': 'Ben', 'join_ts': 78}");
  EXPECT_EQ(AllianceUtils::AllianceWelcomeTextForMessage(*getNewest()), "HUD_MEMBER_WELCOME_MESSAGE");

  Notify(
      "{'type': 4, 'user_id': '9', 'user_name': 'Kim', 'message': 'Please', 'ts': 79, 'requested_at': 70}");
  EXPECT_EQ(getNewest()->Text, "Please");
  service.RefreshCandidates(*service.GetAllianceData(), *getNewest());
  const auto candidate = service.GetAllianceData()->GetCandidate("9");
  EXPECT_EQ(candidate->GetName(), "Kim");
  Notify("{'type': 107, 'user_name': 'Ann', 'denied_user_id': '9'}");
  EXPECT_TRUE(candidate->GetComponent<KTAllianceMemberBasicData>()->IsRejected);
}

TEST_F(AllianceService, TheRestOfTheGameHearsOfTheAlliance) {
  const Service<Model::User::IAllianceMembership> membership;
  Start();
  EXPECT_EQ(membership->GetAllianceId(), "");
  EXPECT_EQ(membership->GetAllianceAvatar(), -1);
  Start(kAlliance);
  EXPECT_EQ(membership->GetAllianceName(), "Flock");
  EXPECT_EQ(membership->GetLoadedAllianceLevel(), std::nullopt);
  Connect();
  LoadAlliance();
  EXPECT_EQ(membership->GetLoadedAllianceLevel(), 3);
  EXPECT_EQ(Player->AllianceTierShop, 3);
  EXPECT_EQ(AllianceUtils::GetFinalChestTime(), 100);
  const auto ranking = AllianceUtils::GetAllianceChestMembers();
  EXPECT_EQ(ranking.front().Name, "Ann");
  EXPECT_TRUE(ranking.back().IsYou && ranking.back().Position == 3);
}

}  // namespace
}  // namespace KT
