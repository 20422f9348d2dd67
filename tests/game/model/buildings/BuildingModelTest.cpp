/*
 * Checks what a building derives from its own fields and what the dictionary adds by linking
 * levels. A building alone yields asset names, production and price types; the cost of an instant
 * upgrade also needs a CurrencyConverter, which is built here from named step functions.
 * LinkUpgrades runs after all buildings are added, and the checks on upgrades rely on it.
 */
#include "game/model/buildings/BuildingModel.h"

#include <gmock/gmock.h>

#include "game/model/economy/CurrencyConverter.h"

namespace KT::Model::Game::Buildings {
namespace {

std::shared_ptr<BuildingModel> Building(BuildingType type, std::string name, int level) {
  auto building = std::make_shared<BuildingModel>();
  building->Type = type;
  building->Name = std::move(name);
  building->Level = level;
  return building;
}

// The type picks the prefix and the level is padded to two digits, so 3 becomes 03 while 123 stays
// whole. An Altar gets no name from its type and throws until AssetName is set.
TEST(BuildingModel, NamesItsAssets) {
  const struct {
    BuildingType Type;
    int Level;
    const char* Name;
  } cases[] = {{BuildingType::Habitat, 3, "hab_fire_03"},
               {BuildingType::Breeding, 12, "bui_fire_12"},
               {BuildingType::HeadQuarter, 123, "bui_fire_123"}};
  for (const auto& each : cases)
    EXPECT_EQ(Building(each.Type, "fire", each.Level)->GetAssetName(), each.Name);

  const auto altar = Building(BuildingType::Altar, "moon", 1);
  EXPECT_THROW(altar->GetAssetName(), Engine::ArgumentError);
  altar->AssetName = "bui_moon";
  EXPECT_EQ(altar->GetAssetThumbnailName(), "bui_moon_thumb");
}

TEST(BuildingModel, TellsWhatItProducesAndCosts) {
  BuildingModel building;
  EXPECT_EQ(building.GetGoldPriceType(), Resource::Type::GOLD);
  EXPECT_EQ(building.GetHammersPriceType(), Resource::Type::HAMMER);
  building.GoldProductionRate = 0.0101f;
  building.GemsProductionRate = 1;
  // 0.0101 times 3600 is 36.36, which rounds to 36.
  EXPECT_EQ(building.GetProductionRateXHourRounded(), 36);
  EXPECT_EQ(building.GetResourceProduction(), Resource::Type::GEMS);
  // A Habitat produces gold even though the gems rate is still 1.
  building.Type = BuildingType::Habitat;
  EXPECT_EQ(building.GetResourceProduction(), Resource::Type::GOLD);
  building.GoldProductionRate = -1;
  EXPECT_EQ(building.GetProductionRateXHourRounded(), 0);

  KT::Model::User::CurrencyConverter::Functions functions;
  functions.Add("gold_2_gems", ConversionFunctions::StepFunction({{1000, 10}}));
  functions.Add("time_2_gems", ConversionFunctions::StepFunction({{60, 0}, {300, 0}, {3600, 66}}));
  const KT::Model::User::CurrencyConverter converter(functions);
  building.GoldCost = Resource(Resource::Type::GOLD, 500);
  building.BuildTime = 350;
  // Gold: 500 of 1000 at 10 gems is 5. Time: 350 lies 50 into the 3300 between the last two
  // points, and 50 / 3300 * 66 is 1.
  EXPECT_EQ(building.GetInstantUpgradeCost(converter), 5 + 1);
  EXPECT_EQ(converter.MaximumFreeTimeToGems(), 300);
  EXPECT_EQ(converter.TimeToGems(300), 0);
  // Just past the free time the line gives 0.02, which is raised to the minimum of 1.
  EXPECT_EQ(converter.TimeToGems(301), 1);
  // Chests get no free time: 100 would cost nothing as a build time.
  EXPECT_EQ(converter.ChestOpenTimeToGems(100), 1);
  EXPECT_EQ(converter.ResourceToGems(Resource::Type::GEMS, 40), 40);
  EXPECT_EQ(KT::Model::User::CurrencyConverter({}).ResourceToGems(Resource::Type::GOLD, 40), 0);
}

TEST(BuildingModelDictionary, LinksTheLevelsOfEachBuilding) {
  BuildingModelDictionary buildings;
  const auto add = [&](int id, BuildingType type, std::string name, int level) -> BuildingModel& {
    return buildings.Add(id, Building(type, std::move(name), level));
  };
  // Added out of order on purpose, so that links have to follow the level and not the id.
  BuildingModel& last = add(1, BuildingType::Habitat, "fire", 3);
  BuildingModel& first = add(2, BuildingType::Habitat, "fire", 1);
  BuildingModel& second = add(3, BuildingType::Habitat, "fire", 2);
  BuildingModel& castle = add(4, BuildingType::HeadQuarter, "castle", 1);
  add(5, BuildingType::HeadQuarter, "castle", 3);
  buildings.LinkUpgrades();

  EXPECT_EQ(first.UpgradesTo, &second);
  EXPECT_EQ(&first.GetUpgradesMax(), &last);
  EXPECT_FALSE(second.IsMaxlevel());
  EXPECT_TRUE(last.IsMaxlevel());
  // The castle has levels 1 and 3 only, and a link does not jump over the missing level 2.
  EXPECT_EQ(castle.UpgradesTo, nullptr);

  EXPECT_EQ(buildings.FindBuildingByName("fire"), &last);
  EXPECT_EQ(buildings.FindFirstBuildingByType(BuildingType::HeadQuarter), &castle);
  EXPECT_EQ(buildings.FindByBuildingType(BuildingType::Habitat).size(), 3u);
  EXPECT_EQ(buildings.FindByBuildingType(BuildingType::HeadQuarter).size(), 2u);
  EXPECT_THAT([&] { buildings.GetBuildingByTypeAndLevel("fire", 9); },
              testing::ThrowsMessage<Engine::KeyNotFoundError>(
                  "Could not find a building with type fire and level 9"));
}

}  // namespace
}  // namespace KT::Model::Game::Buildings
