#include "game/events/AppEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/TutorialEvents.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/levels/XPModel.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/progress/AchievementStateModel.h"
#include "game/player/progress/DonationsModel.h"
#include "game/player/progress/GoalModel_OLD.h"
#include "game/player/progress/MissionsManager.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Model::User {
namespace {

using namespace Common::Events;
using Chests::ChestInstance;
using testing::ElementsAre;
using testing::IsEmpty;

using Experience = PracticePlayer;

TEST_F(Experience, OneCheckGivesOneLevelAndCarriesTheRest) {
  const auto& levels = Config.GetXPModel().XPLevels;
  const int second = levels.GetExperienceToNextLevel(2);
  const auto& updates = Record<XPUpdateEvent>();
  Hear<LevelUpEvent, XPUpdateEvent, ResourcesEvent>();

  EXPECT_FALSE(Player->AddExp(1, {}, true));
  EXPECT_THAT(std::exchange(Heard, {}), ElementsAre("XPUpdateEvent", "ResourcesEvent"));
  EXPECT_TRUE(Player->AddExp(levels.GetExperienceToNextLevel(1) + second - 1, {}, true));
  EXPECT_THAT(Heard, ElementsAre("LevelUpEvent", "XPUpdateEvent"));
  EXPECT_EQ(std::tuple(Player->GetLevel(), updates.back().Exp, updates.back().IncrementExp),
            std::tuple(2, 0, second));

  EXPECT_TRUE(Player->CheckLevelUp());
  EXPECT_FALSE(Player->CheckLevelUp());
  EXPECT_FALSE(Player->AddExp(-2, {}, true));
  EXPECT_EQ(std::pair(Player->GetLevel(), Player->GetExperience()), std::pair(3, 0));
}

TEST_F(Experience, NoneIsGainedAtTheLastLevel) {
  LogIn(R"({"TotalExperience": 100000000})");
  const auto& updates = Record<XPUpdateEvent>();
  EXPECT_FALSE(Player->AddExp(50, {}, true));
  EXPECT_TRUE(updates.at(0).MaxLevel);
  EXPECT_EQ(Player->GetTotalExperience(),
            Config.GetXPModel().XPLevels.GetExperienceByLevel(Player->GetLevel()));
}

class Ladder : public PracticePlayer, private IChestOpenings {
 protected:
  using Animation = UserData::LeagueAnimation;

  Ladder() { Hear<ReachLeagueEvent, ForceReachLeagueEvent, LeagueHasChanged>(); }

  /// A step of the second league that gives a chest, as the one after it does.
  static constexpr int kStep = 5;

 private:
  void CheckChestStatus() override {}
  void SaveRewards(std::vector<RewardModel>&, std::shared_ptr<ChestInstance>, bool) override {
    Heard.push_back("granted");
  }
  void OpenLeagueRankChestFromLogin(std::shared_ptr<ChestInstance>) override { Heard.push_back("opened"); }

  Provided<IChestOpenings> _openings{this};
};

TEST_F(Ladder, ABattleMovesThePlayerAsExpected) {
  struct Case {
    bool IsWon;
    int Highest, League, Step;
    Animation Shown;
    int StepAfter;
    std::vector<std::string> Events;
    bool IsChestKnown = true;
  };
  const Case cases[] = {{true, 2, 3, 7, Animation::UnlockLeague, 7, {"ReachLeagueEvent", "LeagueHasChanged"}},
                        {true, 5, 3, 7, Animation::Promote, 7, {"LeagueHasChanged"}},
                        {false, 2, 1, 7, Animation::Demote, kStep, {"LeagueHasChanged"}},
                        {true, 2, 2, kStep + 1, Animation::GetReward, kStep + 1, {"granted"}},
                        {true, 2, 2, kStep + 1, Animation::GetReward, kStep + 1, {}, false},
                        {true, 2, 2, kStep, Animation::None, kStep, {}},
                        {true, 2, 2, Amounts::kMax, Animation::None, kStep, {}}};
  for (const Case& c : cases) {
    SCOPED_TRACE(&c - cases);
    Player->SetCurrentLeagueRankingId(kStep);
    Graduate(2);
    Player->SetHighestLeagueId(c.Highest);
    Player->ExpectedLeagueWin = Player->ExpectedLeagueLose = c.League;
    Player->ExpectedRankWin = c.Step;
    Player->ExpectedLeagueRankWinRewards.resize(c.IsChestKnown ? 1 : 0);

    Player->PromoteOrDemoteRanks(c.IsWon);
    EXPECT_EQ(std::tuple(Player->GetCurrentLeagueId(), Player->GetCurrentLeagueRankingId(),
                         Player->LeagueAnimationToPerform),
              std::tuple(c.League, c.StepAfter, c.Shown));
    EXPECT_EQ(std::exchange(Heard, {}), c.Events);
  }
}

TEST_F(Ladder, ALoginCatchesUpOnce) {
  Graduate(4);
  Player->CheckLeaguesInLogin();
  EXPECT_THAT(Player->LeaguesReached, ElementsAre(1, 2, 3, 4));
  EXPECT_THAT(Heard, IsEmpty()) << "a list that was never kept is filled quietly";

  Player->SetHighestLeagueId(5);
  Player->CheckLeaguesInLogin();
  Player->SetCurrentLeagueRankingId(kStep);
  Player->CheckLeaguesInLogin();
  Player->CheckLeaguesInLogin();
  // As the answer does.
  Player->LastHighestLeagueRankingSeenId = kStep;
  Player->CheckLeaguesInLogin();
  EXPECT_THAT(Heard, ElementsAre("ForceReachLeagueEvent", "LeagueHasChanged", "opened", "opened"));
}

TEST_F(Ladder, TheTrainingEndsWithANameAnEmptyDragonChestAndTheFirstLeague) {
  Player->ParseChests(
      *Parse(R"({"dragon": {"name_id": "dragon_chest", "amount": 2, "required_amount": 10}})"));
  Player->SetDragonPoints(50);
  EXPECT_EQ(Player->PendingDragonPoints, 8);
  Player->SetName("Ann");
  EXPECT_NE(Player->GetName(), "Ann");
  EXPECT_TRUE(Config.GetLeagues().WeAreOnTrainingLeague());

  Player->SetTrainingBattlesPlayed(99);
  Player->PromoteToFirstLeague();
  EXPECT_EQ(std::tuple(Player->GetName(), Player->GetDragonPoints(), Player->PendingDragonPoints),
            std::tuple("Ann", 0, 0));
  EXPECT_EQ(Config.GetLeagues().GetNextLeague()->LeagueIndex, 2);
  EXPECT_THAT(Player->LeaguesReached, ElementsAre(1));
}

class Achievement : public PracticePlayer {
 protected:
  Achievement() {
    for (const int value : {10, 50, 100}) {
      Game::Achievements::AchievementModel& tier = _rows.emplace_back();
      tier.Value = value;
      tier.Reward = value / 10;
      _tiers.push_back(&tier);
    }
    State = Engine::Make<Achievements::AchievementStateModel>("test", 0, _tiers, 0);
  }

  std::shared_ptr<Achievements::AchievementStateModel> State;

 private:
  std::list<Game::Achievements::AchievementModel> _rows;
  Game::Achievements::AchievementsCollection::Tiers _tiers;
};

TEST_F(Achievement, EveryTierThatIsCrossedIsPaidOnceAndInOrder) {
  const auto& claims = Record<Achievements::NewPendentClaimEvent>();
  State->AddValue(10);
  EXPECT_THAT(claims, IsEmpty()) << "during the tutorial";
  Graduate();
  State->AddValue(500);
  ASSERT_EQ(claims.size(), 1u);
  EXPECT_EQ(std::tuple(claims[0].AchievementTier, State->GetCurrentValue(), State->GetPendentClaimsValue()),
            std::tuple(2, 100, 10));

  for (const int gems : {1, 5, 10, -1}) EXPECT_EQ(State->Claim(), gems);
  EXPECT_EQ(std::pair(State->GetClaimState(), State->GetStars()),
            std::pair(Achievements::EClaimState::Finished, 3));
}

TEST_F(Achievement, OnlyABuildingsValueGoesDown) {
  State->SetValue(40, true);
  State->SetValue(30, true);
  EXPECT_EQ(std::tuple(State->GetCurrentValue(), State->GetPendentClaims()), std::tuple(40, 1));
  State->SetBuildingValue(30);
  EXPECT_EQ(State->GetCurrentValue(), 30);
}

class StarterMissions : public PracticePlayer {
 protected:
  StarterMissions() { Manager.Init(Config, *Player); }

  void FinishTutorial() {
    Graduate();
    Dispatcher.Raise(MainTutorialFinishedEvent());
  }

  void Fight(bool isForTraining = false) {
    BattleFinishedEvent battle;
    battle.RTMPMatch = true;
    battle.TrainingCampMatch = isForTraining;
    Dispatcher.Raise(battle);
  }

  Game::Missions::MissionsManager Manager{Dispatcher};
};

TEST_F(StarterMissions, CountWhatIsDoneInEarnestAfterTheTutorial) {
  const auto& completed = Record<MissionCompletedEvent>();
  Fight();
  FinishTutorial();
  FinishTutorial();
  Fight(true);
  Fight();
  EXPECT_EQ(Player->Missions.NumPlayedBattles, 1);

  BuildingUpgradeEvent building;
  for (const int level : {1, 2}) {
    building.BuildingLevel = level;
    Dispatcher.Raise(building);
  }
  for (const auto& [name, isBought] :
       {std::pair("chest_gold", false), {"chest_gold", true}, {"dragon_chest", false}}) {
    const auto chest = Engine::Make<ChestInstance>(Config.GetChests().FindByNameId(name));
    chest->TryingOpenShopChest = isBought;
    Player->ConsumeChest(chest, "");
  }
  EXPECT_EQ(std::pair(Player->Missions.NumHabitatUpgraded, Player->Missions.NumChestsOpened),
            std::pair(1, 1));

  Hear<StarterMissionsCompletedEvent>();
  Manager.CompleteAllStarterMissions();
  Fight();
  ASSERT_EQ(completed.size(), 4u);
  EXPECT_EQ(std::tuple(completed[2].Name, completed[2].AllCompleted, completed[3].AllCompleted, Heard.size()),
            std::tuple("UpgradeDragon", false, true, 1u));
}

TEST_F(StarterMissions, TheirButtonShakesWhileNothingHappens) {
  const auto& shakes = Record<ShowInactivityStarterMissionEvent>();
  FinishTutorial();
  Now += Config.GetTutorialGlobals().GetInt("BeginnerCardPromptDelay", 0);
  for (const std::size_t expected : {0, 1, 1}) {
    Manager.Update();
    EXPECT_EQ(shakes.size(), expected);
    Now++;
  }
  Dispatcher.Raise(ShowMissionHUDButtonEvent());
  EXPECT_EQ(shakes.size(), 2u);

  Manager.Dispose();
  Fight();
  EXPECT_EQ(Player->Missions.NumPlayedBattles, 0);
}

using Donations = PracticePlayer;

TEST_F(Donations, TheDayBeginsWithTheFirstCardAndCountsWeights) {
  using Rarity = DonationsModel::Rarity;
  DonationsModel donations(*Player);
  EXPECT_TRUE(donations.CanDonateCard("mate", 2));
  donations.DonateCard("mate", 100, Rarity::Rare);
  Now += 10;
  donations.DonateCard("mate", 100, Rarity::Common);
  EXPECT_FALSE(donations.CanDonateCard("mate", 2));
  EXPECT_EQ(donations.TimeStampFirstDonationPerDay, kStart + 100);
  EXPECT_FALSE(donations.HasDonateMaxCardsPerDay(donations.AmountCards + 1, Rarity::Common));
  EXPECT_TRUE(donations.HasDonateMaxCardsPerDay(donations.AmountCards + 1, Rarity::Rare));
}

TEST_F(Donations, BonusManaIsCappedInAnAllianceAndEmptiedByAskingAgain) {
  DonationsModel donations(*Player);
  donations.SetManaBonus(70);
  EXPECT_EQ(donations.GetAmountBonusMana(), 0) << "during the tutorial";
  Graduate();
  EXPECT_EQ(donations.GetAmountBonusMana(), 70);
  const FirstTierAlliance alliance;
  EXPECT_LT(donations.GetAmountBonusMana(), 70);

  Player->SetId("me");
  donations.InitDonation("mate", DonationsModel::TypeDonation::MANA);
  EXPECT_TRUE(donations.HasManaCompleted());
  donations.InitDonation("me", DonationsModel::TypeDonation::MANA);
  EXPECT_EQ(Player->ExtraMana, 0);
}

using OldGoal = PracticePlayer;

TEST_F(OldGoal, IsPaidOnceWhenCompleted) {
  using namespace Game::Goals;
  struct Goal final : GoalModel_OLD {
    Goal(const GoalModelJsonData& definition, UserData& player) : GoalModel_OLD(definition, player) {}
    int GetTutorialId() const override { return 0; }
    int GetBoostTutorialId() const override { return 0; }
    void RegisterEvents() override {}
    void UnregisterEvents() override {}
  };
  GoalModelJsonData definition;
  definition.Id = 4;
  definition.Reward.Add(Resource(Resource::Type::GOLD, 50));

  EXPECT_FALSE(GoalModel_OLD::Create<Goal>(definition, *Player)->ClaimGoal());
  Player->CompletedGoals = {4};
  EXPECT_TRUE(GoalModel_OLD::Create<Goal>(definition, *Player)->ClaimGoal());
  EXPECT_EQ(GoalModel_OLD::Create<Goal>(definition, *Player)->GetState(), GoalState::Claimed);
  EXPECT_EQ(Home().GetGold(), 350);
}

}  // namespace
}  // namespace KT::Model::User
