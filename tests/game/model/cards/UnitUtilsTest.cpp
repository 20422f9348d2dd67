/*
 * Checks the texts that show the stats of dragons, towers and spells. Each unit is linked to a
 * GameData that holds its rows, and GetStatStr then takes a raw number from there, scales and
 * rounds it, and puts it into a localized pattern. Translate stands in for the localization, so
 * the expected texts depend on its short patterns. The fixture owns the game data and one dragon,
 * whose values the tests change through _set.
 */
#include "game/model/cards/UnitUtils.h"

#include <gtest/gtest.h>

#include "engine/core/Enums.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game::User::UnitUtils {
namespace {

namespace LocalizationUtils = Quarrow::Locale::LocalizationUtils;
using Dragons::DragonModel;
using ZIZCombat::ZIZBehaviorSetModel;

/// Shows texts with values as "key:value", in a few letters.
std::string Translate(const std::string& key, const std::string& fallback, bool) {
  const std::pair<const char*, const char*> texts[] = {
      {"HUD_TILE_PLURAL_NAME_KEY", "{0} tiles"},
      {"HUD_TILE_SINGULAR_NAME_KEY", "{0} tile"},
      {"HUD_VUZAZOZUZAR_UNIT_ATTACK_SPEED_S_KEY", "{0} s"},
      {"HUD_VUZAZOZUZAR_UNIT_HIT_SPEED_S_KEY", "hits in {0} s"},
      {"HUD_VUZAZOZUZAR_UNIT_LEVEL_KEY", "level {0}"},
      {"HUD_VUZAZOZUZAR_UNIT_FACTOR_KEY", "{0}%"},
      {"HUD_CARD_ALLIANCE_TIER_KEY", "tier {0}"},
      {"PARTY_KEY", "{0} of the party"},
      {"MELEE_NAME_KEY", "melee"}};
  for (const auto& [known, text] : texts) {
    if (key == known) return text;
  }
  // An unknown key shows as whatever the caller gave as fallback, which is why some expected texts
  // are keys.
  return fallback;
}

class UnitTexts : public testing::Test {
 protected:
  // The lookup is shared by the whole process, so the destructor resets it for the tests that
  // follow.
  UnitTexts() {
    LocalizationUtils::SetLookup(Translate);
    auto set = std::make_shared<ZIZBehaviorSetModel>();
    set->BehaviorSet = "Frosty";
    // The dictionary owns the set; _set only points into it, and changes made through it show up
    // in the dragon's stats.
    _set = &_gameData.GetZIZCombat().ZIZBehaviorSet.Add(1, std::move(set));
    _dragon.BehaviorSet = "Frosty";
    _dragon.Link(_gameData);
  }
  ~UnitTexts() override { LocalizationUtils::SetLookup(nullptr); }

  std::string Show(EUnitStatType statType) const { return GetStatStr(statType, _dragon, 1); }

  // Declared before the dragon, so it is destroyed after the dragon that is linked to it.
  GameData _gameData;
  ZIZBehaviorSetModel* _set;
  DragonModel _dragon;
};

TEST_F(UnitTexts, ShowStatsWithTheirUnits) {
  using enum DragonStatPoints::EUnitStatType;
  // Distances are in hundredths of a tile and are cut, not rounded: 250 gives 2, 150 gives 1 and
  // 50 gives 0. Only numbers above 1 take the plural.
  _set->Pushback = 250;
  _set->RollingDistance = 150;
  _set->Distance1 = 50;
  _set->HP = 1200;
  // Times are in milliseconds. The attack speed keeps two decimals, 1.25, while other times are
  // rounded to one, so 450 shows as 0.5.
  _set->AttackSpeed = 1250;
  _set->Time1 = 450;
  _set->HealTime = 3000;
  _set->FreezeFactor = 35;
  // A number here gets the tiles pattern, whereas a key such as MELEE_NAME_KEY further down is
  // translated as it is.
  _set->RangeLoc = "3";
  _set->AreaSizeLoc = "2x2";
  _set->TypeLoc = "TYPE_TANK_KEY";
  const struct {
    EUnitStatType Stat;
    const char* Text;
  } cases[] = {
      {Group, "x1"},
      {Pushback, "2 tiles"},
      {RollingDistance, "1 tile"},
      {Distance1, "0 tile"},
      {HP, "1200"},
      {AttackSpeed, "hits in 1.25 s"},
      {Time1, "0.5 s"},
      {HealTime, "3 s"},
      {FreezeFactor, "-35%"},
      {RangeLoc, "3 tiles"},
      {AreaSizeLoc, "2x2 tiles"},
      {TypeLoc, "TYPE_TANK_KEY"},
      {StartLevel, "level 1"},
      {DPS, "-1"},
      {ShieldHP, ""},
  };
  for (const auto& each : cases) EXPECT_EQ(Show(each.Stat), each.Text) << Engine::GetEnumName(each.Stat);

  _set->RangeLoc = "MELEE_NAME_KEY";
  EXPECT_EQ(Show(RangeLoc), "melee");
  // The second value is the upper end of a range and is left out when it is zero; with no values
  // at all the text was -1.
  _set->DPS = {10, 0};
  EXPECT_EQ(Show(DPS), "10");
  _set->DPS = {10, 25};
  EXPECT_EQ(Show(DPS), "10-25");
  // A plain unit without linked data has no stats, which shows as an empty text and not as an
  // error.
  EXPECT_EQ(GetStatStr(HP, UnitBaseModel(), 1), "");
  EXPECT_EQ(GetStat(HP, UnitBaseModel(), 1), 0);
}

TEST_F(UnitTexts, ShowThePartyAndWhereACardUnlocks) {
  // One number for each member of the party; the zero of the second still shows as x1.
  _set->PartyGroup = {2, 0};
  EXPECT_EQ(GetPartyStatStr(EUnitStatType::PartyGroup, _dragon, 0, 4), "x2");
  EXPECT_EQ(GetPartyStatStr(EUnitStatType::PartyGroup, _dragon, 1, 4), "x1");
  EXPECT_EQ(GetPartyStatStr(EUnitStatType::PartyDragonSpawned, _dragon, 0, 4), "level 4");
  _dragon.FriendlyName = "Frost";
  EXPECT_EQ(GetPartyBaseStatName({.NameKey = "PARTY_KEY"}, _dragon), "Frost of the party");

  EXPECT_EQ(GetRarityText(DragonTypes::Rarity::None), "[None]");
  EXPECT_EQ(GetRarityText(DragonTypes::Rarity::Rare), "DRAGON_RARITY_RARE_KEY");

  Leagues::LeagueModel league;
  league.NameLeagueKey = "LEAGUE_1_KEY";
  _gameData.GetLeagues().SetLeaguesDataList({league});
  // League indices start at 1, so this is the only league in the list, and 7 finds none.
  _dragon.LeagueIndex = 1;
  EXPECT_EQ(LocalizedLockedIn(_gameData, _dragon), "LEAGUE_1_KEY");
  _dragon.LeagueIndex = 7;
  EXPECT_EQ(LocalizedLockedIn(_gameData, _dragon), "");
  BattleTowers::BattleTowerModel tower;
  tower.AllianceTier = 3;
  EXPECT_EQ(LocalizedLockedIn(_gameData, tower), "tier 3");
}

TEST_F(UnitTexts, ShowTowersAndSpellsByTheirLevels) {
  BattleTowers::BattleTowerModelDictionary& towers = _gameData.GetBattleTowers();
  auto towerLevel = std::make_shared<BattleTowers::BattleTowerSpecialDefensesModel>();
  towerLevel->Behavior = "archer";
  towerLevel->Level = 2;
  towerLevel->Attack = 2550;
  towerLevel->RechargeTime = 1500;
  // The dictionary gets a second reference to the same row, so that the loop below can go on
  // changing its recharge time.
  towers.BattleTowerSpecialDefenses.Add(1, towerLevel);
  BattleTowers::BattleTowerModel tower;
  tower.Type = "archer";
  tower.Link(_gameData);
  // Tower attack is in hundredths and rounded: 2550 is 25.5 and shows as 26.
  EXPECT_EQ(GetStatStr(EUnitStatType::Attack, tower, 2), "26");
  EXPECT_EQ(GetStatStr(EUnitStatType::RechargeTime, tower, 2), "1.5 s");
  EXPECT_EQ(GetStatStr(EUnitStatType::HP, tower, 2), "");
  // What a level adds is the difference of two such texts.
  for (int& time = towerLevel->RechargeTime; time < 1700; time += 10) {
    // RoundSeconds has to round just as the text does, or the shown gain would not match the two
    // shown values.
    const Fix64 shown = RoundSeconds(GetStat(EUnitStatType::RechargeTime, tower, 2));
    EXPECT_EQ(GetStatStr(EUnitStatType::RechargeTime, tower, 2), shown.ToString("0.#") + " s");
  }

  Spells::SpellModelDictionary& spells = _gameData.GetSpells();
  auto spellLevel = std::make_shared<Spells::SpellLevelsModel>();
  spellLevel->Behavior = "Rage";
  spellLevel->Level = 1;
  spellLevel->SpellDuration = 4200;
  spells.SpellLevels.Add(1, std::move(spellLevel));
  auto behaviour = std::make_shared<Spells::SpellBehaviorSetModel>();
  behaviour->BehaviorSet = "Rage";
  behaviour->BoostFactor = 40;
  spells.SpellBehaviorSet.Add(1, std::move(behaviour));
  Spells::SpellModel spell;
  // One name joins the spell to both tables: the duration comes from the row of its level, the
  // boost from its behaviour set.
  spell.BehaviorSet = "Rage";
  spell.Link(_gameData);
  EXPECT_EQ(GetStatStr(EUnitStatType::SpellDuration, spell, 1), "4.2 s");
  EXPECT_EQ(GetStatStr(EUnitStatType::BoostFactor, spell, 1), "+40%");
}

}  // namespace
}  // namespace KT::Model::Game::User::UnitUtils
