/*
 * Tests how progress turns into achievement tiers that can be claimed and are paid in gems. A test
 * prepares the player, calls Init on the manager, and then raises events or collects gold; the
 * results are read from the manager's total, the player's states and the recorded events. What
 * happens before Init matters, since the manager has to pick it up from the player's state.
 */
#include "game/events/AchievementEvents.h"
#include "game/events/HudEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/TutorialEvents.h"
#include "game/goals/achievements/AchievementsManager.h"
#include "game/model/levels/XPModel.h"
#include "game/player/progress/AchievementStateModel.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Model::User {
namespace {

using namespace Common::Events;
using Achievements::NewPendentClaimEvent;
using Common::Services::Social::SocialAchivementUpdatedEvent;
using testing::IsEmpty;

class AchievementsTest : public PracticePlayer {
 protected:
  AchievementsTest() { Graduate(); }

  // Tiers count from 0 here, but from 1 in Claim: the first tier is 0 for this method and 1 in a
  // claim. A tier that doesn't exist throws.
  int GetTierValue(const char* name, int tier) const {
    return Player->GetAchievementStates()
        .GetByName(name)
        .GetAchievementTierGroup()
        .at(static_cast<std::size_t>(tier))
        ->Value;
  }
  void CollectGold(int amount) { Home().AddResources(Resource::Type::GOLD, amount, {}); }
  void Claim(const std::string& name, int tier) {
    AchievementClaimEvent claim;
    claim.AchievementName = name;
    claim.AchievementTier = tier;
    Dispatcher.Raise(claim);
  }

  AchievementsManager Manager{Dispatcher};
};

TEST_F(AchievementsTest, ReachedTiersAreCountedAndEachIsPaidOnce) {
  // Recording starts before Init in order to catch what Init itself raises: one platform update
  // per achievement, and no badge while nothing is pending.
  const auto& badges = Record<UpdatePendentClaimsBadgeEvent>();
  const auto& paid = Record<ResourcesEvent>();
  const auto& platform = Record<SocialAchivementUpdatedEvent>();
  Manager.Init(Config, *Player);
  EXPECT_THAT(badges, IsEmpty());
  EXPECT_EQ(platform.size(), Config.GetAchievements().GetInternalData().size());

  // The amount for the second tier also covers the first, so two claims are pending.
  CollectGold(GetTierValue("collect_gold", 1));
  EXPECT_EQ(Manager.GetTotalPendentClaims(), 2);
  EXPECT_EQ(platform.back().Achievement.GetPercent(), 20);

  const int gems = Home().GetGems();
  Claim("collect_gold", 1);
  EXPECT_EQ(Home().GetGems(), gems + 5);
  EXPECT_EQ(std::tuple(paid.back().Category, paid.back().Subcategory),
            std::tuple("CompleteAchievement", "collect_gold_1"));
  // Only the first of these claims pays. The tiers give 5 and 15 gems, which makes the 20 expected
  // below, and the unknown name after them changes nothing.
  for (int i = 0; i < 3; i++) Claim("collect_gold", 2);
  Claim("unheard_of", 1);
  EXPECT_EQ(Home().GetGems(), gems + 20);
  EXPECT_EQ(badges.size(), 3u);
  EXPECT_EQ(badges.back().TotalPendentClaims, 0);
}

TEST_F(AchievementsTest, ALevelThatWasDueWhenTheGameEndedCountsAtTheNextStart) {
  const int level = GetTierValue("upgrade_th", 0);
  Player->AddExp(Config.GetXPModel().XPLevels.GetXPDataByLevel(level)->TotalXp, {"Test"}, false);
  // Saving and loading replaces the player, and the new level is there before the manager listens.
  // Init therefore has to count it from the player's state.
  Replace(Load(*Parse(Player->ToJson())));
  ASSERT_EQ(Player->GetLevel(), level);
  Manager.Init(Config, *Player);
  EXPECT_EQ(Player->GetAchievementStates().GetByName("upgrade_th").GetCurrentValue(), level);
  EXPECT_EQ(Manager.GetTotalPendentClaims(), 1);
}

TEST_F(AchievementsTest, ANewLeagueIsAnnouncedOnlyWhenItsScreenShowsIt) {
  Manager.Init(Config, *Player);
  const auto& announced = Record<NewPendentClaimEvent>();
  const auto& leagues = Player->GetAchievementStates().GetByName("reach_league");
  ReachLeagueEvent reached;
  reached.League = GetTierValue("reach_league", 0);
  // This event counts the league but announces nothing; the announcement waits for
  // ReachLeagueNotifyEvent.
  Dispatcher.Raise(reached);
  EXPECT_EQ(leagues.GetPendentClaims(), 1);
  EXPECT_THAT(announced, IsEmpty());
  ReachLeagueNotifyEvent shown;
  shown.League = reached.League;
  Dispatcher.Raise(shown);
  // Once claimed, the league has nothing pending, so showing it again isn't announced.
  Claim("reach_league", 1);
  Dispatcher.Raise(shown);
  EXPECT_EQ(announced.size(), 1u) << "the second one has nothing to claim";

  // A league that was skipped is granted late.
  ForceReachLeagueEvent late;
  late.League = 1;
  Dispatcher.Raise(late);
  // The late grant leaves the value that the earlier event set.
  EXPECT_EQ(leagues.GetCurrentValue(), reached.League);
}

TEST_F(AchievementsTest, TiersOfTheMainTutorialAreCountedWhenItEnds) {
  LogIn();
  Manager.Init(Config, *Player);
  // Gold for the first tier is collected during the tutorial, but nothing is pending yet. It
  // counts as soon as the tutorial ends, without any more gold.
  CollectGold(GetTierValue("collect_gold", 0));
  EXPECT_EQ(Manager.GetTotalPendentClaims(), 0);
  Dispatcher.Raise(MainTutorialFinishedEvent());
  EXPECT_EQ(Manager.GetTotalPendentClaims(), 1);
}

TEST_F(AchievementsTest, WithoutAnyInTheConfigurationNothingIsCounted) {
  // Cleared before Init, which is when the manager gets to see the configuration.
  Config.GetAchievements().Clear();
  Manager.Init(Config, *Player);
  EXPECT_TRUE(Manager.AreAchievementsDisabled());
  CollectGold(1'000'000);
  EXPECT_EQ(Manager.GetTotalPendentClaims(), 0);
}

}  // namespace
}  // namespace KT::Model::User
