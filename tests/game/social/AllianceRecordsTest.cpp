#include "game/model/alliances/AllianceGameData.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/AllianceTournamentData.h"
#include "game/social/model/MemberProfile.h"
#include "tests/game/social/AllianceFixture.h"
#include "tests/support/FakeHttpClient.h"

namespace KT {
namespace {

class AllianceRecords : public AllianceFixture {
 protected:
  Testing::FakeHttpClient Http;

 private:
  Provided<Quarrow::Network::IHttpClient> _http{&Http};
};

TEST_F(AllianceRecords, TheTournamentIsAskedForOnceInHalfAMinute) {
  int answers = 0, failures = 0;
  const auto request = [&](bool isForced) {
    AllianceUtils::RequestAlliancesTournament({this, [&](const TournamentPtr&) { answers++; }}, isForced,
                                              {this, [&] { failures++; }});
    return Http.CountWaiting();
  };
  Start();
  EXPECT_EQ(request(true), 0) << "outside an alliance";
  Start(kAlliance);
  Now += 100;
  EXPECT_EQ(request(false), 1);
  Player->AllianceMilestoneSeasonTrophiesWon = 70;
  Http.Answer(200,
              R"({"season": {"id": "s1", "end": 9000000000}, "leaderboard": [{"contributions": 5}, {}]})");
  EXPECT_EQ(AllianceUtils::GetAllianceTournamentData()->AlliancePlayerTournament.AlliancePlayersList.size(),
            2u);
  EXPECT_EQ(Player->AllianceMilestoneSeasonTrophiesWon, 0) << "a new season";
  Now += 30;
  EXPECT_EQ(request(false), 0);
  EXPECT_EQ(answers, 2);
  Now += 1;
  EXPECT_EQ(request(false), 1);
  Http.Answer(500);
  EXPECT_EQ(answers, 2);
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(request(true), 1);
}

TEST_F(AllianceRecords, ARequestIsAsLargeAndAsLongAsItsLeagueSays) {
  SocialService& service = StartAsMember();
  KTAlliance& alliance = *service.GetAllianceData();
  const auto& rules = *Config.GetAllianceGameData().FindByLeagueId("league_01");
  alliance.AddRequestDonation("5", "league_01", "Ann", 0, Now, TypeDonation::MANA);
  const auto mana = alliance.GetRequestDonation("5", TypeDonation::MANA);
  mana->AddDonationReceived("42", rules.ManaRequest + 2);
  EXPECT_EQ(mana->GetTotalDonationsReceived(), rules.ManaRequest);
  EXPECT_TRUE(mana->IsCompleted());
  EXPECT_EQ(alliance.GetDonations(TypeDonation::MANA).Find("5")->AmountCards, rules.ManaRequest + 2);

  const auto card = alliance.GetRequestCard("5", 1101);
  EXPECT_EQ(card->MaxDonations, rules.CommonCardRequest);
  EXPECT_EQ(alliance.GetRequestCard("5", 1102), nullptr);
  Now = card->TimeStamp + rules.CardRequestCooldown - 1;
  EXPECT_FALSE(card->IsExpired());
  Now++;
  EXPECT_TRUE(card->IsExpired());

  alliance.AddRequestDonation("6", "nowhere", "Ben", 1101, Now, TypeDonation::CARD);
  EXPECT_TRUE(alliance.GetRequestDonation("6", TypeDonation::CARD)->IsCompleted());
}

TEST_F(AllianceRecords, ASearchSendsOnlyWhatCounts) {
  SocialService& service = Start();
  Connect();
  service.SearchAlliances({}, {});
  EXPECT_THAT(
      Answer("alliance.search")->GetKeys(),
      testing::ElementsAre("filter_name", "max_members", "min_trophies", "suggested", "tutorial", "user_id"));
  KTAlliancesSearch search;
  search.Filter = "flock";
  search.CountryCode = "AT";
  search.AccesType = search.MinMembers = search.MinLevel = 0;
  service.SearchAlliances(search, {});
  EXPECT_EQ(Answer("alliance.search")->GetCount(), 10);

  for (const auto& [trophies, level] :
       {std::pair{-1, 0}, {0, 1}, {400, 1}, {401, 2}, {1601, 5}, {9999, 5}, {10000, 0}})
    EXPECT_EQ(AllianceUtils::GetSuggestedAllianceLevelForTrophies(trophies), level) << trophies;
}

TEST_F(AllianceRecords, AProfileMayLackAnythingAndNameCardsBadly) {
  using KT::Social::Alliances::MemberProfileUtils::CreateMemberProfile;
  const auto profile =
      CreateMemberProfile(*Read("{'alliance': {}, 'level': 4, 'deck': {'1101': 3, 'x': 1, '': 2}}"), "9");
  EXPECT_EQ(profile->Name, "9");
  EXPECT_TRUE(profile->HasAlliance);
  EXPECT_EQ(profile->DefensesMemberStats.DefenseLevel, 4);
  ASSERT_EQ(profile->TeamMemberStats.Team.size(), 1u);
  EXPECT_EQ(profile->TeamMemberStats.Team[0].LevelCard, 3);
  for (const char* alone : {"{}", "{'alliance': null}"})
    EXPECT_FALSE(CreateMemberProfile(*Read(alone), "9")->HasAlliance) << alone;
}

}  // namespace
}  // namespace KT
