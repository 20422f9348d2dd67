#include "framework/attributes/AttrDic.h"
#include "game/events/MapEvents.h"
#include "game/goals/model/GoalKinds.h"
#include "game/model/player/city/MapBuildings.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Common::Goals {
namespace {

using Model::Game::Resource;
using Model::User::Buildings::BuildingInstance;
using States = GoalModel::States;
using testing::ElementsAre;
using testing::IsEmpty;

class GoalsTest : public Model::User::PracticePlayer {
 protected:
  GoalsTest() { Definition->Id = 7; }

  std::shared_ptr<GoalModel> Start(GoalTypes type) {
    Definition->Type = type;
    const auto goal = GoalModelFactory::Create(Definition, *Player, Dispatcher);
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

TEST_F(GoalsTest, ARecordWithoutEntriesRestoresAnEmptyReward) {
  Definition->Reward.Add(Resource(Resource::Type::GOLD, 50));
  const auto record = Make<Quarrow::Attributes::AttrDic>();
  record->SetValue("IsRewardCalculated", true);
  Player->SetGoalData(7, record);
  Start(GoalTypes::CollectHabitat);
  EXPECT_EQ(Definition->Reward.GetCount(), 0);
}

}  // namespace
}  // namespace KT::Common::Goals
