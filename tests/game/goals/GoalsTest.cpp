#include "framework/attributes/AttrDic.h"
#include "game/events/MapEvents.h"
#include "game/goals/model/GoalKinds.h"
#include "game/model/levels/XPModel.h"
#include "game/player/city/MapBuildings.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Common::Goals {
namespace {

using Model::Game::Resource;
using Model::User::Buildings::BuildingInstance;
using States = GoalModel::States;
using testing::ElementsAre;

class GoalsTest : public Model::User::PracticePlayer {
 protected:
  GoalsTest() { Definition->Id = 7; }

  std::shared_ptr<GoalModel> Start(GoalTypes type) {
    Definition->Type = type;
    const auto goal = GoalModelFactory::Create(Definition, *Player, Dispatcher);
    if (!goal) return nullptr;
    goal->Init();
    goal->GoalCompleted.Add({this, [this](auto&) { Heard.push_back("completed"); }});
    goal->GoalClaimed.Add({this, [this](auto&) { Heard.push_back("claimed"); }});
    return goal;
  }

  BuildingInstance& FindHabitat(std::size_t place = 0) const {
    return Home().GetBuildings().Habitats[static_cast<int>(place)];
  }
  void CollectFrom(const BuildingInstance& building) {
    Dispatcher.Raise(
        Events::CollectEvent(std::const_pointer_cast<BuildingInstance>(building.shared_from_this()), 5));
  }

  std::shared_ptr<GoalModelJsonData> Definition = std::make_shared<GoalModelJsonData>();
};

TEST_F(GoalsTest, ARewardIsFixedAtTheCompletionAndPaidOnce) {
  Definition->Reward =
      Model::Game::ResourceList({Resource(Resource::Type::GOLD, 50), Resource(Resource::Type::GEMS, 3)});
  const auto goal = Start(GoalTypes::CollectHabitat);
  goal->ClaimGoal();
  CollectFrom(*Home().GetBuildings().Headquarter);
  EXPECT_EQ(goal->GetState(), States::Available);
  CollectFrom(FindHabitat());
  CollectFrom(FindHabitat());
  EXPECT_THAT(Heard, ElementsAre("completed", "completed"));
  EXPECT_THAT(Player->CompletedGoals, ElementsAre(7));

  // The next start finds the reward as it was, whatever the configuration says by then.
  Definition->Reward.Clear();
  const auto later = Start(GoalTypes::CollectHabitat);
  EXPECT_EQ(later->GetState(), States::Completed);
  const int gold = Home().GetGold();
  later->ClaimGoal();
  later->ClaimGoal();
  EXPECT_EQ(std::pair(Home().GetGold() - gold, Definition->Reward.GetCount()), std::pair(50, 2));
  EXPECT_THAT(Player->ClaimedGoals, ElementsAre(7));
  EXPECT_EQ(Player->GetGoalData(7)->GetCount(), 0);
  EXPECT_EQ(Start(GoalTypes::CollectHabitat)->GetState(), States::Claimed);
}

TEST_F(GoalsTest, SharesOfTheCapacityReplaceTheFirstRewardsAndStopAtTheLargestNumber) {
  Resource all(Resource::Type::GOLD);
  all.AmountPercent = 1;
  Definition->RewardPercent.Add(all);
  Definition->Reward =
      Model::Game::ResourceList({Resource(Resource::Type::GOLD, 1), Resource(Resource::Type::GEMS, 3)});
  Start(GoalTypes::CollectHabitat)->CalculateReward();
  EXPECT_EQ(Definition->Reward[0].Amount, Home().GetMaxCapacityForResource(Resource::Type::GOLD));
  EXPECT_EQ(Definition->Reward[1].Amount, 3);
}

TEST_F(GoalsTest, WhatAGoalKeepsInItsRecordOutlastsTheFixingOfItsReward) {
  Definition->Reward.Add(Resource(Resource::Type::GOLD, 50));
  const auto goal = Start(GoalTypes::CollectHabitat);
  goal->GetGoalData()->SetValue("Seen", 3);
  goal->SaveGoalData();
  goal->CalculateReward();
  const auto restored = Start(GoalTypes::CollectHabitat);
  EXPECT_EQ(restored->GetGoalData()->Get<int>("Seen"), 3);
  EXPECT_TRUE(restored->IsRewardCalculated());
}

TEST_F(GoalsTest, ARecordWithoutEntriesRestoresAnEmptyReward) {
  Definition->Reward.Add(Resource(Resource::Type::GOLD, 50));
  const auto record = Make<Quarrow::Attributes::AttrDic>();
  record->SetValue("IsRewardCalculated", true);
  Player->SetGoalData(7, record);
  Start(GoalTypes::CollectHabitat);
  EXPECT_EQ(Definition->Reward.GetCount(), 0);
}

class Upgrades : public GoalsTest {
 protected:
  Upgrades() { Player->SetLevel(Config.GetXPModel().XPLevels.GetCount()); }

  void AskFor(const BuildingInstance& building) {
    Definition->ObjectiveId = building.ModelRef->Name;
    Definition->Parameters->SetValue("Level", building.ModelRef->Level + 1);
  }

  void StartUpgrade(BuildingInstance& building) {
    building.UpgradeStartTS = Now;
    Events::UpgradeStartedEvent event;
    event.BuildingName = building.ModelRef->Name;
    event.BuildingLevel = building.ModelRef->Level;
    Dispatcher.Raise(event);
  }
  void FinishUpgrade(BuildingInstance& building) {
    building.UpgradeToNextLevel();
    Events::BuildingUpgradeEvent event;
    event.BuildingName = building.ModelRef->Name;
    event.BuildingLevel = building.ModelRef->Level;
    Dispatcher.Raise(event);
  }
};

TEST_F(Upgrades, OneCountsWhenItIsFinished) {
  BuildingInstance& castle = *Home().GetBuildings().Headquarter;
  AskFor(castle);
  const auto goal = Start(GoalTypes::UpgradeBuilding);
  EXPECT_EQ(std::pair(goal->GetState(), goal->GetTutorialId()), std::pair(States::Available, 203));
  StartUpgrade(castle);
  EXPECT_EQ(std::pair(goal->GetState(), goal->GetTutorialId()), std::pair(States::InProgress, 217));
  EXPECT_EQ(Start(GoalTypes::UpgradeBuilding)->GetState(), States::InProgress) << "after a restart";
  FinishUpgrade(castle);
  EXPECT_EQ(std::pair(goal->GetState(), goal->GetTutorialId()), std::pair(States::Completed, 201));
}

TEST_F(Upgrades, SeveralCountFromTheirStart) {
  FindHabitat(1).ModelRef = FindHabitat(0).ModelRef;
  AskFor(FindHabitat(0));
  Definition->Parameters->SetValue("Quantity", 2);
  const auto goal = Start(GoalTypes::UpgradeBuilding);
  StartUpgrade(FindHabitat(0));
  EXPECT_EQ(std::pair(goal->GetState(), goal->GetCurrentQuantity()), std::pair(States::Available, 1));
  StartUpgrade(FindHabitat(1));
  EXPECT_EQ(goal->GetState(), States::Completed);
}

TEST_F(Upgrades, OfABuildingThatNobodyKnowsAreNeverOffered) {
  Definition->ObjectiveId = "boathouse";
  const auto goal = Start(GoalTypes::UpgradeBuilding);
  EXPECT_EQ(goal->GetState(), States::Unavailable);
  EXPECT_EQ(Start(GoalTypes::CollectDragons), nullptr);
}

}  // namespace
}  // namespace KT::Common::Goals
