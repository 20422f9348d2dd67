/*
 * Checks which card prefabs and particles a reward gets from the configured rows. The fixture
 * builds rows as attribute dictionaries and parses them into Config, which the rewards are then
 * asked against. A resource reward finds its row by the amount, other kinds by their type and
 * rarity.
 */
#include "game/model/chests/ChestRaritiesConfig.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "game/model/rewards/RewardModel.h"

namespace KT::Model::Chests {
namespace {

using Game::Resource;
using Game::ResourceList;
using Game::Rewards::RewardModel;
using Game::Rewards::RewardType;

struct Cards : testing::Test {
  Cards() {
    Quarrow::Attributes::AttrList rows;
    Add(rows, "Gold", 0, 999, 1, "small", "front");
    Add(rows, "Gold", 1000, 4999, 2, "large", nullptr);
    Add(rows, "Dragon", 0, 0, 2, "dragon", "scales");
    Add(rows, "Spell", 0, 0, 2, "dragon", "sparks");
    Config.Parse(rows);
  }
  static void Add(Quarrow::Attributes::AttrList& rows, const char* kind, int min, int max, int rarity,
                  const char* back, const char* front) {
    const auto row = Engine::Make<Quarrow::Attributes::AttrDic>();
    row->SetValue("Resource", kind);
    row->SetValue("MinValue", min);
    row->SetValue("MaxValue", max);
    row->SetValue("Rarity", rarity);
    row->SetValue("CardPrefab", back);
    // Left out rather than set to an empty value, so that the front falls back to
    // kCardDefaultPrefab.
    if (front) row->SetValue("CardFrontPrefab", front);
    row->SetValue("ParticleDiscoveringUnit", "stars");
    rows.Add(row);
  }
  ChestRaritiesConfig Config;
};

TEST_F(Cards, ShowMoreGoldAsARarerCard) {
  struct {
    int Amount, Rarity;
    const char* Back;
    const char* Front;
  } const cases[] = {{999, 1, "small", "front"},
                     {1200, 2, "large", ChestRaritiesConfig::kCardDefaultPrefab},
                     {9000, 1, "", ""}};
  // 999 is still inside the first gold row and 1200 falls into the second, while 9000 is above
  // both and gets no card.
  for (const auto& [amount, rarity, back, front] : cases) {
    RewardModel reward;
    reward.RewardType = RewardType::Resource;
    reward.Resources = ResourceList({Resource(Resource::Type::GOLD, amount)});
    EXPECT_EQ(reward.GetCardBackPrefabName(Config), back) << amount;
    EXPECT_EQ(reward.GetCardFrontPrefabName(Config), front) << amount;
    EXPECT_EQ(reward.GetParticleDiscoverCardName(Config), "") << amount;
    // Nothing here sets the rarity: looking up the card writes the rarity of the matching row into
    // the reward, so this check has to come after the lookups.
    EXPECT_EQ(reward.Rarity, rarity) << amount;
  }
}

TEST_F(Cards, ShowUnitsByTheirKindAndRarity) {
  RewardModel reward;
  reward.RewardType = RewardType::Spell;
  reward.Rarity = 2;
  // The Dragon row has the same rarity and the same back, so only the type tells the two fronts
  // apart.
  EXPECT_EQ(reward.GetCardFrontPrefabName(Config), "sparks");
  EXPECT_EQ(reward.GetParticleDiscoverCardName(Config), "stars");
  // The order is front, back, particle.
  EXPECT_THAT(Config.GetCardPrefabsByTypeAndRarity(RewardType::Dragon, 2),
              testing::ElementsAre("scales", "dragon", "stars"));
  EXPECT_THAT(Config.GetCardPrefabsByType(RewardType::Resource), testing::IsEmpty());
  // Lists the backs only, and "dragon" once although two rows name it.
  EXPECT_THAT(Config.GetAllPrefabNames(), testing::ElementsAre("small", "large", "dragon"));
}

}  // namespace
}  // namespace KT::Model::Chests
