/*
 * Checks the lookups by rarity for card levels and gold, and the names, links and clones of a
 * dragon model. Card tables answer for a rarity without a row with the Common one, whereas the
 * gold cost throws.
 */
#include <gtest/gtest.h>

#include "game/model/GameData.h"
#include "game/model/dragons/DragonGoldCost.h"
#include "game/model/dragons/DragonModel.h"

namespace KT::Model::Game {
namespace {

using Dragons::DragonTypes::Rarity;

// Zeros before the first cost do not end the table: {0, 0, 3, 5} has 4 levels. Without a zero
// behind a cost the size counts, so {0, 0} has 2.
TEST(CardLevels, EndAtTheFirstZeroBehindTheCosts) {
  const std::pair<std::vector<int>, int> cases[] = {
      {{0, 2, 4, 10, 0, 0}, 4}, {{0, 2, 4}, 3}, {{0, 0, 3, 5}, 4}, {{3, 0}, 1}, {{0, 0}, 2}, {{}, 0}};
  for (const auto& [levels, highest] : cases) {
    Dragons::DragonCardModelDictionary cards;
    cards[Rarity::Common].Levels = levels;
    EXPECT_EQ(cards.GetMaxLevelGivenRarity(Rarity::Common), highest);
    EXPECT_EQ(cards.GetMaxLevelGivenRarity(Rarity::None), highest) << "what has no row is common";
    EXPECT_EQ(cards.FindNumCardsByRarityAndLevel(Rarity::Common, 99), 0);
  }
}

TEST(CardModels, NameTheirPicturesAndBundles) {
  Dragons::DragonModel dragon;
  dragon.BehaviorSet = "Frosty";
  EXPECT_EQ(dragon.GetThumbnailName(), "DRG_Frosty_01_portrait");
  // PathFile takes precedence over the name built from BehaviorSet.
  dragon.PathFile = "DRG_Frost_01";
  EXPECT_EQ(dragon.GetThumbnailName(), "DRG_Frost_01_portrait");
  EXPECT_EQ(dragon.GetEggPrefabName(), "prp_egg_frost_01");
  EXPECT_EQ(dragon.GetAnimationsBundle(), "DRG_Frost_01_Animators");
  EXPECT_EQ(Dragons::DragonModelUtils::CardRarityFlipSound(Rarity::Epic), "ShowEpicCard");
  EXPECT_EQ(Dragons::DragonModelUtils::CardRarityFlipSound(Rarity::None), "");
}

TEST(CardModels, CloneAsFarAsTheirKindSays) {
  Dragons::DragonModel dragon;
  dragon.Type = "Frost";
  dragon.Rarity = Rarity::Epic;
  dragon.ManaCost = 3;
  GameData gameData;
  gameData.GetDragons().DragonCards[Rarity::Epic].Levels = {0, 2, 4};
  dragon.Link(gameData);
  const auto clone = std::dynamic_pointer_cast<Dragons::DragonModel>(dragon.Clone());
  ASSERT_TRUE(clone);
  EXPECT_EQ(clone->GetName(), "Frost");
  // The clone was never linked itself, yet it finds the Epic row of the game data; three entries
  // without a closing zero make 3 levels.
  EXPECT_EQ(clone->GetMaxLevel(), 3);
  EXPECT_EQ(clone->ManaCost, 0);
  // The qualified call bypasses the override, and the base version leaves the rarity at Common.
  EXPECT_EQ(dragon.UnitBaseModel::Clone()->Rarity, Rarity::Common);
}

TEST(DragonGold, GrowsWithTheLevel) {
  Dragons::DragonGoldCost costs;
  Dragons::DragonGoldProduction production;
  costs[Rarity::Common] = {};
  production[Rarity::Common] = {{}, Rarity::Common, 5, 2, 1.5f};
  EXPECT_EQ(costs.GetGoldCost(7, Rarity::Common), 27);
  EXPECT_EQ(production.GetGoldProduction(3, Rarity::Common), 19);
  EXPECT_THROW(costs.GetGoldCost(7, Rarity::Epic), Engine::KeyNotFoundError);
}

}  // namespace
}  // namespace KT::Model::Game
