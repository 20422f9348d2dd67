#include <gmock/gmock.h>

#include "game/model/achievements/AchievementModel.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/economy/StepFunction.h"
#include "game/model/hints/LoadingHintModel.h"
#include "game/model/levels/XPModel.h"
#include "game/persistence/gamedata/SheetParsers.h"
#include "tests/game/persistence/gamedata/SheetFixture.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers {
namespace {

using Game::Buildings::BuildingModel;
using Game::Buildings::BuildingType;
using Game::Dragons::DragonTypes::Rarity;
using testing::ElementsAre;

struct ProgressSheets : SheetTest {};

TEST_F(ProgressSheets, OfProgressAreObjectsAndNothingElse) {
  for (const auto parse : {AchievementsParser::Parse, BuildingsParser::Parse, LoadingHintsParser::Parse,
                           TutorialsParser::Parse, VolumeDiscountFunctionsParser::Parse, XPParser::Parse}) {
    EXPECT_THROW(Read(parse, "[]"), Engine::FormatError);
    if (parse != TutorialsParser::Parse) Read(parse, R"({"unknown": [{"a": {}}], "other": 5})");
  }
}

TEST_F(ProgressSheets, AddLevelsAndTheirExperience) {
  Read(XPParser::Parse, R"({"xp": [{"CastleHealth": 9}], "xp_habitats": [{"habitat": 9}]})");
  Read(XPParser::Parse, R"({
    "xp": [{"Level": 1, "CastleHealth": 1000}, {"Level": 2, "TotalXp": "20", "Xp": {}}, {"TotalXp": 9, "MinV": "1.5"}, 7],
    "xp_cards": [{"Level": 1, "common": 1, "rare": 2, "epic": 3, "legendary": 4}],
    "xp_habitats": [{"Level": 1}, {"Level": 2, "habitat": 40, "common": 9}]})");
  const Game::XPModel& xp = Data.GetXPModel();
  EXPECT_EQ(xp.XPLevels.GetCount(), 2);
  EXPECT_EQ(xp.XPLevels.GetHealthByLevel(1), 1000);
  EXPECT_EQ(xp.XPLevels.GetExperienceByLevel(2), 20);
  EXPECT_EQ(xp.GetXPRewardForCards(1, Rarity::Legendary), 4);
  EXPECT_EQ(xp.GetXPRewardForHabitat(2), 40);
  EXPECT_EQ(xp.XPRewardHabitats.GetXPByRarity(2, Rarity::Rare), 0);
}

TEST_F(ProgressSheets, PriceAmountsInGems) {
  Read(VolumeDiscountFunctionsParser::Parse, R"({"gold_2_gems": [{"Unit": 1, "Gems": 9}]})");
  Read(VolumeDiscountFunctionsParser::Parse, R"({
    "gold_2_gems": [{"Unit": 10000000000, "Gems": 100}, {"Unit": 20000000000, "Gems": 150, "MaxV": "1.4.2"}],
    "time_2_gems": [{"Unit": 5, "MinV": "9.0"}],
    "food_2_gems": [{"Unit": 1, "Gems": 1}]})");
  EXPECT_EQ(Data.GetVolumeDiscountFunctions().GetCount(), 1);
  EXPECT_EQ(Data.GetVolumeDiscountFunctions().Find("gold_2_gems")->InterpolateAndAccumulate(15000000000),
            125);
  EXPECT_THROW(Read(VolumeDiscountFunctionsParser::Parse, R"({"gold_2_gems": [{}], "gold_2_gems": [{}]})"),
               PlacedFault);
  EXPECT_THROW(Read(VolumeDiscountFunctionsParser::Parse, R"({"time_2_gems": [{"Unit": -1}]})"),
               Engine::ArgumentError);
}

TEST_F(ProgressSheets, ReplaceTheBuildings) {
  Read(BuildingsParser::Parse, R"({"buildings": [{"Id": 9, "Name": "gone"}]})");
  Read(BuildingsParser::Parse, R"({
    "buildings": [
      {"Id": 1, "Name": "fire", "Level": 2, "Type": "hAbItAt", "GoldCost": 1200, "HammersCost": "3", "DragonsReq": -3,
       "GoldProductionRate": 0.5, "ColorMain": "#FF0000", "ColorBackground": "red"},
      {"Id": 2, "Type": "Farm"}, {"Id": 0}, {"Id": 3, "Name": "plain"}],
    "habitats": [{"Id": 1, "Name": "second"}],
    "obstacles": [{"RemoveCostType": "gold", "RemoveCostValue": 500, "Id": 4}],
    "notes": [{"Id": 5}]})");
  const Game::Buildings::BuildingModelDictionary& buildings = Data.GetBuildings();
  EXPECT_EQ(buildings.GetCount(), 3);
  const BuildingModel& fire = buildings[1];
  EXPECT_EQ(fire.Name, "fire");
  EXPECT_EQ(fire.Type, BuildingType::Habitat);
  EXPECT_EQ(fire.Tab, "buildings");
  EXPECT_EQ(fire.GetGoldPrice(), 1200);
  EXPECT_EQ(fire.GetHammersPrice(), 3);
  EXPECT_EQ(fire.DragonsRequiredToUpgrade, 0);
  EXPECT_EQ(fire.GetProductionRateXHourRounded(), 1800);
  EXPECT_EQ(fire.ColorMain, (Engine::Color{1, 0, 0, 1}));
  EXPECT_FALSE(fire.RemoveCost);
  EXPECT_EQ(buildings[3].Type, BuildingType::Unknown);
  EXPECT_EQ(buildings[4].Tab, "obstacles");
  EXPECT_EQ(buildings[4].RemoveCost->ToString(), "500 gold");
}

TEST_F(ProgressSheets, ReplaceTheHints) {
  Read(LoadingHintsParser::Parse, R"({"hint_list": [{"Id": 9}]})");
  Read(LoadingHintsParser::Parse, R"({"hint_list": [
    {"Id": 1, "Type": "mentor", "Weight": 5, "CombatIntro": true, "CombatOutro": 1, "CombatIntroIDs": [3, "pvp", null, 5],
     "CombatOutroIDs": null},
    {"Id": 0}, {"Name": "no id"}]})");
  const Game::Hints::LoadingHintModelCollection& hints = Data.GetLoadingHints();
  ASSERT_EQ(hints.GetCount(), 2);
  EXPECT_EQ(hints[0].Type, Game::Hints::EHintType::Mentor);
  EXPECT_TRUE(hints[0].CombatIntro);
  EXPECT_FALSE(hints[0].CombatOutro);
  EXPECT_THAT(hints[0].CombatIntroIDs, ElementsAre(3, 1, 5));
  EXPECT_TRUE(hints[0].CombatOutroIDs.empty());
  EXPECT_EQ(hints[1].Name, "no id");
}

TEST_F(ProgressSheets, GroupTheTiersOfAchievements) {
  Read(AchievementsParser::Parse, R"({"achievement_list": [
    {"Name": "gold", "Tier": 2, "Value": 100, "Visible": 1}, {"Name": "gold", "Tier": 1, "Reward": 5, "Visible": true},
    {"Tier": 3}]})");
  const auto* tiers = Data.GetAchievements().GetGroupedByName().Find("gold");
  ASSERT_TRUE(tiers);
  ASSERT_EQ(tiers->size(), 2u);
  EXPECT_EQ(tiers->front()->Reward, 5);
  EXPECT_TRUE(tiers->front()->IsVisible);
  EXPECT_FALSE(tiers->back()->IsVisible);
}

}  // namespace
}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
