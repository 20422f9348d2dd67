#include "tests/client/GoalGiver.h"

#include "framework/attributes/AttrDic.h"
#include "game/goals/queues/GoalsController.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/model/GameData.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/services/ServiceLocator.h"

namespace KT {

using Model::Game::Resource;
using Model::Game::Buildings::BuildingType;
using Model::Game::Goals::GoalTypes;

void StartGoals(int shownAtOnce, std::initializer_list<GoalTypes> types) {
  auto& rows = ServiceLocator::GetGameData()->GetGoals();
  auto& buildings = *ServiceLocator::GetBuildingManager();
  const auto find = [&](BuildingType type) -> const auto& {
    return buildings.GetBuildingControllersByType(type).front()->GetModel();
  };
  Model::Game::Goals::GoalCategoryJsonData giver;
  giver.Category = "economy";
  giver.Mentor3DModelAssetName = "Maren";
  giver.BuildingTypeWanderAround = find(BuildingType::HeadQuarter).Name;
  rows.GoalCategories = {giver};
  Model::Game::Goals::GoalPoolConfiguration pool;
  pool.Id = pool.Mentor = "economy";
  pool.MaxGoalsForTH.fill(shownAtOnce);
  rows.GoalPoolsData = std::vector{pool};
  rows.GoalIcons[GoalTypes::CollectHabitat].TooltipIcon = "ic-gold";
  rows.GoalIcons[GoalTypes::UpgradeBuilding].TooltipIcon = "ic-upgrade";
  rows.AllGoals.clear();
  for (const GoalTypes type : types) {
    const bool isUpgrade = type == GoalTypes::UpgradeBuilding;
    auto& row = *rows.AllGoals.emplace_back(std::make_shared<Model::Game::Goals::GoalModelJsonData>());
    row.Id = row.Order = static_cast<int>(rows.AllGoals.size());
    row.Type = type;
    row.Category = row.PoolName = "economy";
    const auto& nest = find(BuildingType::Habitat);
    row.ObjectiveId = nest.Name;
    row.Parameters->SetValue("Level", nest.Level + 1);
    row.TitleLocKey = isUpgrade ? "HUD_POPUP_WIDGET_UPGRADE_KEY" : "HUD_BUTTON_COLLECT_KEY";
    row.DescriptionLocKey = isUpgrade ? "HUD_HABITAT_UPGRADE_DESCRIPTION_KEY" : "LOCAL_NOT_INACTIVITY_1_KEY";
    row.Reward.Add(Resource(Resource::Type::GEMS, 10 * row.Id));
  }
  ServiceLocator::GetGoalsController()->Initialize(buildings, *ServiceLocator::GetTutorialManager());
}

}  // namespace KT
