#include "game/model/spells/SpellModel.h"

#include <algorithm>

#include "framework/core/Log.h"
#include "game/model/GameData.h"
#include "game/model/battle/DeterministicBattleUtils.h"
#include "game/model/cards/StatSource.h"

namespace KT::Model::Game::Spells {

namespace Utils = ::Game::DeterministicBattle::DeterministicBattleUtils;

namespace {

using E = DragonStatPoints::EUnitStatType;
using Set = SpellBehaviorSetModel;
using Level = SpellLevelsModel;

constexpr StatSource<Level> kLevelStats[] = {
    {E::HP, Stats::Value<&Level::HP>},
    {E::DPS, Stats::Element<&Level::DPS, 0>},
    {E::DPSMax, Stats::Element<&Level::DPS, 1>},
    {E::StartLevel, Stats::Value<&Level::StartLevel>},
    {E::SpellAttack, Stats::Value<&Level::SpellAttack>},
    {E::SpellAttackCastle, Stats::Value<&Level::SpellAttackCastle>},
    {E::SpellDuration, Stats::Seconds<&Level::SpellDuration>},
    {E::SpellDurationCastle, Stats::Seconds<&Level::SpellDurationCastle>},
};

constexpr StatSource<Set> kSetStats[] = {
    {E::BoostFactor, Stats::Value<&Set::BoostFactor>},
    {E::ExitTime, Stats::Seconds<&Set::ExitTime>},
    {E::Time1, Stats::Seconds<&Set::Time1>},
};

/// A mirror card copies a card of each rarity at another level.
constexpr std::pair<E, DragonTypes::Rarity> kMirroredLevels[] = {
    {E::Common, DragonTypes::Rarity::Common},
    {E::Rare, DragonTypes::Rarity::Rare},
    {E::Epic, DragonTypes::Rarity::Epic},
    {E::Legendary, DragonTypes::Rarity::Legendary}};

float ToScene(int distance) {
  return static_cast<float>(int(distance * Utils::kGameToEngineWidth));
}

}  // namespace

SpellBehaviorSetModel::ESpellAttackType SpellBehaviorSetModel::GetSpellAttackType() const {
  return BehaviorSet == "Stone" ? ESpellAttackType::MIDDLE_TILE : ESpellAttackType::AREA;
}

float SpellBehaviorSetModel::GetEngineHitSegment() const {
  return ToScene(HitSegment);
}

float SpellBehaviorSetModel::GetEngineHitSegmentY() const {
  return ToScene(HitSegmentY);
}

const SpellBehaviorSetModel* SpellBehaviorSetDictionary::FindByBehaviorSet(
    std::string_view behaviorSet) const {
  return Find([behaviorSet](const SpellBehaviorSetModel& row) { return row.BehaviorSet == behaviorSet; });
}

const SpellBehaviorSetModel SpellModel::kNeutralBehaviorSet;

void SpellModel::Link(const GameData& gameData) {
  UnitBaseModel::Link(gameData);
  _behaviorSetModel = gameData.GetSpells().SpellBehaviorSet.FindByBehaviorSet(BehaviorSet);
  if (_behaviorSetModel) return;
  _behaviorSetModel = &kNeutralBehaviorSet;
  LOG_E("GameData", "The spell '" + Type + "' names a behaviour that doesn't exist: '" + BehaviorSet + "'");
}

int SpellModel::GetMaxLevel() const {
  return Utils::GetCardMaxLevel(GetGameData(), Rarity);
}

std::string SpellModel::GetPictureName(const char* suffix) const {
  const std::vector<std::string>& effects = _behaviorSetModel->FXAttack;
  return effects.empty() || effects[0].empty() ? "" : effects[0] + suffix;
}

Fix64 SpellModel::GetBaseStat(DragonStatPoints::EUnitStatType statType, int level) const {
  if (statType == E::DragonSpawned) return level;
  const SpellLevelsModel* row = GetGameData().GetSpells().SpellLevels.FindByBehaviorLevel(BehaviorSet, level);
  if (!row) return 0;
  if (const auto value = ReadStat(kLevelStats, statType, *row)) return *value;
  for (const auto& [stat, rarity] : kMirroredLevels) {
    if (stat == statType) return Utils::GetMirrorCardLevel(GetGameData(), level, rarity);
  }
  return ReadStat(kSetStats, statType, *_behaviorSetModel).value_or(-1);
}

const SpellModel* SpellModelDictionary::FindBySpellType(std::string_view spellType) const {
  return Find([spellType](const SpellModel& spell) { return spell.Type == spellType; });
}

const SpellModel* SpellModelDictionary::FindByBuildingId(int habitatId) const {
  return Find([habitatId](const SpellModel& spell) { return spell.BuildingId == habitatId; });
}

std::vector<const SpellModel*> SpellModelDictionary::FindByLeague(int leagueIndex, bool getComingSoon) const {
  return FilterBy([=](const SpellModel& spell) {
    return spell.LeagueIndex == leagueIndex && spell.IsInCollection(getComingSoon);
  });
}

int SpellModelDictionary::GetTotalNumber() const {
  return static_cast<int>(
      std::count_if(begin(), end(), [](const SpellModel& spell) { return spell.IsInCollection(false); }));
}

}  // namespace KT::Model::Game::Spells
