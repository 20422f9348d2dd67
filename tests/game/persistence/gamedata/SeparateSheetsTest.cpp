#include <gmock/gmock.h>

#include "framework/attributes/AttrDic.h"
#include "game/persistence/gamedata/EconomyParsers.h"
#include "game/persistence/gamedata/GoalsParser.h"
#include "tests/game/persistence/gamedata/SheetFixture.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers {
namespace {

using Game::Dragons::DragonTypes::Rarity;
using Game::Goals::GoalTypes;
using testing::ElementsAre;

struct SeparateSheets : SheetTest {};

TEST_F(SeparateSheets, HoldGoalsWithTheirGiversIconsAndPools) {
  Game::Goals::GoalsJsonData goals;
  ReadInto(goals, GoalsParser::Parse, R"({
    "goal_givers": [{"Category": "farm", "Location": "castle", "BuildingDependencies": ["castle_2", "fire_1"]}],
    "icons": [{"Type": "collecthabitat", "TooltipIcon": "first"}, {"Type": "CollectHabitat", "TooltipIcon": "second"}],
    "pool_configuration": [
      {"Id": "a", "Mentor": "farm", "MaxGoalsTH5": 2, "MaxGoalsTH20": 3, "MaxGoalsTH21": 4, "MaxGoalsTHx": 5},
      {"Mentor": "farm", "Id": ""}],
    "farm": [
      {"Id": 1, "Type": "UpgradeBuilding", "TitleKey": "TITLE", "Pool": "temples_2", "MinGoalsFarm": 3,
       "GoldReward": 100, "GemsReward": 5, "FoodReward": 10, "GoldRewardPercent": 0.25,
       "Quantity": 3, "Level": "4", "Stars": 0, "ShowProgress": false, "Element": ""},
      {"Id": 2, "Pool": "Temples_2"}, {"Pool": "a", "Id": 0}, 7]})");

  ASSERT_EQ(goals.GoalCategories.size(), 1u);
  EXPECT_THAT(goals.GoalCategories[0].RequiredBuildingsIds, ElementsAre("castle_2", "fire_1"));
  EXPECT_EQ(goals.GoalIcons.at(GoalTypes::CollectHabitat).TooltipIcon, "first");
  ASSERT_EQ(goals.GoalPoolsData->size(), 1u);
  EXPECT_EQ(goals.GoalPoolsData->front().GetMaxGoals(5), 2);
  EXPECT_EQ(goals.GoalPoolsData->front().GetMaxGoals(20), 3);
  ASSERT_EQ(goals.AllGoals.size(), 1u);
  const Game::Goals::GoalModelJsonData& goal = *goals.AllGoals[0];
  EXPECT_EQ(goal.ToString(), "[Goal: Id=1 Order=0, Type=UpgradeBuilding]");
  EXPECT_EQ(goal.Category, "farm");
  EXPECT_EQ(*goal.MinGoals.Find("farm"), 3);
  EXPECT_EQ(goal.Reward.ToString(), "100 gold, 5 gems");
  EXPECT_EQ(goal.RewardPercent[0].AmountPercent, 0.25f);
  EXPECT_THAT(goal.Parameters->GetKeys(), ElementsAre("Quantity", "ShowProgress"));

  EXPECT_THROW(ReadInto(goals, GoalsParser::Parse, R"({"farm": [{"MinGoalsFarm": 1, "MinGoalsfarm": 2}]})"),
               PlacedFault);
}

TEST_F(SeparateSheets, HoldUpgradeCosts) {
  Game::EconomyResources::EconomyResourcesModelList list;
  ReadInto(list, EconomyResourcesParser::Parse, R"({
    "globals": [{"key": "a", "value": 1}, {"key": "a", "value": 2}, {"key": "b"}],
    "habitat_upgrade_cost": [
      {"Upgradeable": "fire", "Level": 2, "Mat1Type": "gold", "Mat1Cost": 100, "Mat2Type": "gems", "Mat2Cost": 0},
      {"Upgradeable": "fire", "Level": 3, "Mat1Type": "hammer", "Mat1Cost": 5, "Mat3Cost": 1, "Mat2Type": "gold",
       "Mat2Cost": 7}]})");
  EXPECT_EQ(list.GetGlobalString("a", ""), "1");
  EXPECT_EQ(list.GetGlobalString("b", "none"), "none");
  EXPECT_EQ(list.GetUpgradeCostByName("fire", 2).size(), 1u);
  EXPECT_EQ(list.GetUpgradeGoldCostByName("fire", 3)->Amount, 7);
  EXPECT_FALSE(list.GetUpgradeGoldCostByName("fire", 4));
}

TEST_F(SeparateSheets, HoldFormulasAndPlayerLevels) {
  Game::Dragons::DragonGoldProduction production;
  ReadInto(
      production, BalanceFormulasParser::Parse,
      R"({"dragon_production": [{"Rarity": "rare", "A": 5, "K": 2, "X": 1.5}, {"Rarity": "Epic", "A": 1}]})");
  EXPECT_EQ(production.GetGoldProduction(3, Rarity::Rare), 19);
  EXPECT_EQ(production.Find(Rarity::Epic)->K, 0);

  Game::PlayerLevelCollection levels;
  ReadInto(
      levels, PlayerLevelsParser::Parse,
      R"({"levels": [{"TitleKey": "", "Xp": 1}, {"GoldReward": 5}, {"TitleKey": "SECOND", "TotalXp": 10}]})");
  EXPECT_EQ(levels.GetCount(), 2);
  EXPECT_EQ(levels.GetGoldRewardByLevel(1), 5);
  EXPECT_EQ(levels.GetExperienceByLevel(2), 10);
}

}  // namespace
}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
