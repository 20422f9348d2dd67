#include "game/events/ProgressEvents.h"
#include "game/goals/queues/GoalsController.h"
#include "game/goals/widgets/PopupWidgetQuestNodeGoal.h"
#include "game/goals/widgets/ProducingDragonViewPresenter.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/scene/BuildMapController.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/city/BuildingInstance.h"
#include "game/player/city/City.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/views/Views.h"
#include "tests/client/GoalGiver.h"
#include "tests/client/RunningClient.h"

namespace KT::Common::Services {
namespace {

using Model::Game::Resource;
using Model::Game::Buildings::BuildingType;
using Model::Game::Goals::GoalTypes;

constexpr char kBubble[] = "Trainers/TooltipPanel/Background";

class GoalsOnTheMap : public RunningClient {
 protected:
  GoalsOnTheMap() {
    Start(Server::Progress::Veteran);
    PlayUntil([] {
      const auto map = ServiceLocator::GetBuildMapController();
      return map && map->IsMapStable();
    });
  }

  void StartGoals(int shownAtOnce, std::initializer_list<GoalTypes> types) {
    KT::StartGoals(shownAtOnce, types);
    Play(1);
  }

  static BuildMap::TileMap::BuildingController& FindBuilding(BuildingType type) {
    return *ServiceLocator::GetBuildingManager()->GetBuildingControllersByType(type).front();
  }
  void CollectGold() {
    auto& nest = FindBuilding(BuildingType::Habitat);
    nest.GetBuildingInstance().SetCurrentGold(5);
    nest.Collect();
    Play(1);
  }
  static int GetGems() { return ServiceLocator::GetUserData()->GetCity().GetGems(); }
};

TEST_F(GoalsOnTheMap, OneIsExplainedByTheMentorAndClaimedWhenItIsDone) {
  const auto& completed = Record<Events::GoalCompletedEvent>();
  const auto& claimed = Record<Events::GoalClaimedEvent>();
  const int gems = GetGems();
  StartGoals(1, {GoalTypes::CollectHabitat, GoalTypes::UpgradeBuilding});
  Press(kBubble);
  Play(1);
  EXPECT_FALSE(Sees(kBubble));
  // No lesson leads to it, and its giver must offer it again all the same.
  Press("Goal/buttonClaim");
  See(kBubble);

  CollectGold();
  EXPECT_EQ(completed.size(), 1u);
  Press(kBubble);
  Play(1);
  Press("Goal/buttonClaim");
  Play(1);
  EXPECT_EQ(GetGems(), gems + 10);
  EXPECT_EQ(claimed.size(), 1u);
  EXPECT_FALSE(Sees("Goal"));
  See(kBubble);
}

TEST_F(GoalsOnTheMap, ClaimedOnesLeaveTheListAndTheNextMoveUp) {
  const int gems = GetGems();
  StartGoals(2, {GoalTypes::CollectHabitat, GoalTypes::CollectHabitat, GoalTypes::UpgradeBuilding,
                 GoalTypes::CollectHabitat});
  Press(kBubble);
  See("Goals/DoIt@2");
  // They are completed while the list is open, and can be claimed in it.
  CollectGold();
  Press("Goals/Claim@2");
  Press("Goals/Claim");
  Press("Goals/Claim");
  Play(2);
  EXPECT_EQ(GetGems(), gems + 10 + 20 + 40);
  EXPECT_TRUE(Sees("Goals/DoIt"));
  EXPECT_FALSE(Sees("Goals/DoIt@2"));
  Press("Goals/Close");
  Play(1);
  EXPECT_FALSE(Sees("Goals"));

  ServiceLocator::GetGoalsController()->Uninitialize();
  EXPECT_FALSE(Sees(kBubble));
}

TEST_F(GoalsOnTheMap, TheWidgetsOfQuestsAndDragonsAtWorkShowWhatTheyAreTold) {
  auto& node =
      Views::GetPresenter<PopupWidgetQuestNodeGoal>(Views::Create("Common/Popups/PopupWidgetQuestNodeGoal"));
  Resource chest(Resource::Type::CHEST, 2);
  chest.ChestName = ServiceLocator::GetGameData()->GetChests().begin()->NameId;
  const Resource gold(Resource::Type::GOLD, 50);
  node.SetGoal(&gold, &chest, true);
  node.SetIsCompleted(true);
  node.Show();

  auto& place = Views::GetPresenter<ProducingDragonViewPresenter>(
      Views::Create("Common/Popups/PopupWidgetProducingDragon"));
  const auto& dragon = *ServiceLocator::GetUserData()->GetDragonDictionary().begin();
  place.SetInactive("Nobody");
  place.SetDragon("Scales", dragon, {this, [] {
                                       return ProducingDragonViewPresenter::Production{60, 240, "In {0}"};
                                     }});
  place.Show();
  Play(1);
  EXPECT_TRUE(Sees("QuestNode/tickSprite"));
  EXPECT_EQ(Read("QuestNode/reward"), "x50");
  EXPECT_TRUE(Sees("QuestNode/reward2/chest3DDummy/CHEST"));
  EXPECT_EQ(Read("ProducingDragon/progressBar"), "In 1m");
}

}  // namespace
}  // namespace KT::Common::Services
