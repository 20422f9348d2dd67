#include <gtest/gtest.h>

#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "tests/game/persistence/gamedata/CombatDocument.h"

namespace KT::Model::Persistence {
namespace {

using namespace Game;
using Dragons::DragonTypes::MovementTargetingType;
using Dragons::DragonTypes::Rarity;
using Dragons::DragonTypes::Role;
using Texts = std::vector<std::string>;
using Stat = Dragons::DragonStatPoints::EUnitStatType;

class CombatSheet : public testing::Test {
 protected:
  CombatSheet() { Data.Load(kCombatDocument, "1.4.2-rc1"); }

  const Dragons::DragonModel& Dragon(int id) const { return Data.GetDragons()[id]; }

  GameData Data;
};

TEST_F(CombatSheet, PutsSpellsAndTowersOnTheBoard) {
  const auto& constants = Data.GetZIZCombat().ZIZConstants;
  EXPECT_EQ(constants.FireballPlayerPosition, Fix64Vector(120 * 25, 5 * 20, 20 * 25));
  EXPECT_EQ(constants.FireballEnemyPosition, Fix64Vector(-80 * 25, 5 * 20, 20 * 25));
  EXPECT_EQ(constants.Tower1PlayerPosition, Fix64Vector());
  EXPECT_EQ(constants.Tower1EnemyPosition, Fix64Vector(21 * 25, 13 * 20, 2 * 25));
  EXPECT_EQ(constants.TornadoAccelerationSpeed, Fix64(5) / 2);
  EXPECT_EQ(constants.CatapulProjectileOffset, 7);
}

TEST_F(CombatSheet, ReadsDragonsMeantForThisVersion) {
  ASSERT_EQ(Data.GetDragons().GetCount(), 2);
  const auto& frost = Dragon(1);
  EXPECT_EQ(frost.Type, "Frost");
  EXPECT_EQ(frost.Rarity, Rarity::Common);
  EXPECT_EQ(frost.RoleList, (std::vector{Role::Opener, Role::AntiGroup, Role::Opener}));
  EXPECT_EQ(frost.PropertiesList, (Texts{"a", "", "b"}));
  EXPECT_TRUE(frost.Combos.empty());
  EXPECT_EQ(frost.ShadowSize, (std::vector{1.5f, -2.f}));
  EXPECT_EQ(frost.GetPositionOffsetList(),
            (std::vector<::Game::DeterministicBattle::FPoint2D>{{0, 5}, {10, 5}}));
  EXPECT_EQ(Dragon(2).Rarity, Rarity::Epic);
  EXPECT_EQ(Dragon(2).BattleOffsetX, std::vector{0});
}

TEST_F(CombatSheet, ReadsBehavioursOfDragonsAndTowers) {
  const auto& frosty = Dragon(1).GetBehaviorSetModel();
  EXPECT_EQ(frosty.Id, 1);
  EXPECT_EQ(frosty.MovementType, MovementTargetingType::Flying);
  EXPECT_EQ(frosty.TargetingType, MovementTargetingType::Ground);
  EXPECT_EQ(frosty.HP, 1000);
  EXPECT_EQ(frosty.MP1, Fix64(3) / 2);
  EXPECT_EQ(frosty.Damage, 0);
  EXPECT_EQ(frosty.HealAmount, 250);
  EXPECT_EQ(frosty.Group, 1);
  EXPECT_EQ(frosty.StartLevel, 0);
  EXPECT_EQ(frosty.LevelMP, 0);
  EXPECT_EQ(frosty.FXSpecials, (Texts{"a", "b"}));
  EXPECT_EQ(frosty.ExplodeType, ZIZCombat::ExplodeEffectType::Heal);
  EXPECT_EQ(frosty.GetEngineAttackSpeed(), Fix64(3) / 2);

  const auto& tower = Data.GetBattleTowers()[11];
  EXPECT_EQ(tower.DefenseType, BattleTowers::DefenseType::Catapult);
  EXPECT_EQ(tower.GetBehaviorSetModel().MP1, 150);
  EXPECT_TRUE(tower.GetBehaviorSetModel().AdjLane);
  EXPECT_EQ(tower.GetThumbnailName(), "tower_catapult_portrait");
  EXPECT_EQ(Data.GetBattleTowers().GetCount(), 1);
}

TEST_F(CombatSheet, ReadsSpells) {
  ASSERT_EQ(Data.GetSpells().GetCount(), 1);
  const auto& stone = Data.GetSpells()[21];
  const auto& behavior = stone.GetBehaviorSetModel();
  EXPECT_EQ(behavior.GetSpellAttackType(), Spells::SpellBehaviorSetModel::ESpellAttackType::MIDDLE_TILE);
  EXPECT_EQ(behavior.GetEngineHitSegment(), 10);
  EXPECT_EQ(stone.GetCastleTargetingType(), Dragons::DragonTypes::CastleTargetingingType::Enemy);
  EXPECT_EQ(stone.GetThumbnailName(), "stone_portrait");
  EXPECT_EQ(Data.GetSpells().SpellLevels.FindByBehaviorLevel("Stone", 1)->HP, 300);
}

TEST_F(CombatSheet, ReadsTheSmallTables) {
  const auto& combat = Data.GetZIZCombat();
  EXPECT_EQ(combat.ZIZDetailView.FindByType("Frost")->StatsShown, (Texts{"HP", "Attack"}));
  ASSERT_EQ(combat.ZIZDetailStatsIcons.size(), 1u);
  EXPECT_EQ(*combat.ForcedDecks.Find("Deck_0"), (Texts{"a", "c"}));
  EXPECT_EQ(*combat.ForcedDecks.Find("Deck_1"), (Texts{"b"}));
  EXPECT_EQ(combat.ForcedDecks.GetCount(), 2);
  EXPECT_EQ(combat.ZIZDecks.FindByDeck("Deck_0")->SceneName, "arena");
  EXPECT_EQ(combat.ZIZMirror.FindByMirrorLevel(5)->Id, 1);
  EXPECT_EQ(combat.PVZAI.FindByNumTrophies(399)->ActionDelayMax, 1);
  EXPECT_EQ(combat.PVZAI.FindByNumTrophies(400)->ActionDelayMax, 2);
  EXPECT_EQ(combat.PVZAI.FindByNumTrophies(800), nullptr);
  EXPECT_EQ(combat.ProgressionStats.Find(Rarity::Common)->HealthFactor, 120);
}

TEST(CombatSheets, ReplaceTheBehavioursAndTowersOfEarlierOnes) {
  GameData data;
  data.Load(R"({"combat": {"DragonBehaviourMatrix": [{}], "DefensesCombat": [{"Id": 1, "TowerID": "archer"}]},
                "combat_v2": {}})",
            "");
  EXPECT_TRUE(data.GetZIZCombat().ZIZBehaviorSet.IsEmpty());
  EXPECT_TRUE(data.GetBattleTowers().IsEmpty());
}

TEST_F(CombatSheet, GrowsStatsLevelByLevel) {
  const auto& frost = Dragon(1);
  const Fix64 factor = Fix64(110) / 100;
  EXPECT_EQ(frost.GetBaseStat(Stat::Attack, 1), 100);
  EXPECT_EQ(frost.GetBaseStat(Stat::Attack, 3), 100 * factor * factor);
  EXPECT_EQ(frost.GetBaseStat(Stat::HP, 2), 1000 * (Fix64(120) / 100));
  EXPECT_EQ(frost.GetBaseStat(Stat::Attack, std::numeric_limits<int>::max()), Fix64::MaxValue);
  EXPECT_EQ(frost.GetBaseStat(Stat::AttackSpeed, 2), -1);
  EXPECT_EQ(frost.GetBaseStat(Stat::DPSMax), -1);
  EXPECT_EQ(frost.GetBaseStat(Stat::StartLevel, 7), 7);
  EXPECT_EQ(frost.GetBaseStat(Stat::Range, 2), -1);

  // A factor of its own grows some of the stats, the rarity the others.
  const auto& twins = Dragon(2);
  EXPECT_EQ(twins.GetBaseStat(Stat::Damage, 3), 225);
  EXPECT_EQ(twins.GetBaseStat(Stat::Attack, 2), 100 * (Fix64(105) / 100));

  const auto& tower = Data.GetBattleTowers()[11];
  EXPECT_EQ(tower.GetBaseStat(Stat::AreaDamage, 1), 25);
  EXPECT_EQ(tower.GetBaseStat(Stat::HealTime, 1), Fix64(3) / 2);
  EXPECT_EQ(tower.GetBaseStat(Stat::DPSMax, 1), 20);
  EXPECT_EQ(tower.GetBaseStat(Stat::Attack, 2), 0);
  EXPECT_EQ(tower.GetBaseStat(Stat::DragonSpawned, 2), 2);
  EXPECT_EQ(Data.GetBattleTowers().BattleTowerSpecialDefenses.FindMaxLevelByByBehavior("catapult"), 3);

  const auto& stone = Data.GetSpells()[21];
  EXPECT_EQ(stone.GetMaxLevel(), 5);
  EXPECT_EQ(stone.GetBaseStat(Stat::SpellDuration, 1), 4);
  EXPECT_EQ(stone.GetBaseStat(Stat::SpellAttack, 2), 0);
  EXPECT_EQ(stone.GetBaseStat(Stat::HP), 0);
}

TEST_F(CombatSheet, DeploysPartiesInOrder) {
  const auto& twins = Dragon(2);
  EXPECT_EQ(twins.GetNumberOfDragonsToInstantiate(), 3);
  EXPECT_EQ(Dragon(1).GetNumberOfDragonsToInstantiate(), 2);
  int groupIndex = 0;
  int countDragons = 1;
  std::string types;
  for (int i = 0; i < 3; i++) {
    types += twins
                 .GetDragonModelFromParty(twins.GetPartyBehaviors(), twins.GetPartyGroup(), groupIndex,
                                          countDragons)
                 ->Type;
  }
  EXPECT_EQ(types, "FrostFrostTwins");
  EXPECT_EQ(twins.GetNumberOfDragonsParty(0), 2);
  EXPECT_EQ(twins.GetNumberOfDragonsParty(2), 1);
}

TEST_F(CombatSheet, CountsCardsThatCanBeCollected) {
  EXPECT_EQ(Data.GetDragons().GetTotalNumber(), 1);
  EXPECT_EQ(Data.GetDragons().FindByLeague(0, true).size(), 2u);
  EXPECT_EQ(Data.GetDragons().FindByLeague(0, false).size(), 1u);
  EXPECT_EQ(Data.GetBattleTowers().FindByAllianceTierIdMinAndMax(1, 2, false).size(), 1u);
  EXPECT_EQ(Data.GetBattleTowers().FindByAllianceTierIdMinAndMax(2, 3, false).size(), 0u);
  EXPECT_EQ(Data.FindUnitById(11)->Type, "catapult");
  EXPECT_EQ(Data.FindUnitByNameId("Boulder")->Id, 21);
}

TEST_F(CombatSheet, FindsCardLevelsAndCosts) {
  namespace Utils = ::Game::DeterministicBattle::DeterministicBattleUtils;
  EXPECT_EQ(Utils::GetManaCost(Data, 21, -1), 4);
  EXPECT_EQ(Utils::GetManaCost(Data, 1, 21), 4);
  EXPECT_EQ(Utils::GetManaCost(Data, 99, -1), 0);
  EXPECT_EQ(Utils::GetMirrorCardLevel(Data, 12, Rarity::Legendary), 4);
  EXPECT_EQ(Utils::GetMirrorCardLevel(Data, 5, Rarity::Common), 9);
  EXPECT_THROW(Utils::GetMirrorCardLevel(Data, 6, Rarity::Common), Engine::KeyNotFoundError);
}

}  // namespace
}  // namespace KT::Model::Persistence
