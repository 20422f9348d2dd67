#include "game/model/spells/SpellModel.h"

#include <algorithm>

#include "framework/core/Log.h"
#include "game/model/GameData.h"
#include "game/model/battle/DeterministicBattleUtils.h"

namespace KT::Model::Game::Spells {

namespace Utils = ::Game::DeterministicBattle::DeterministicBattleUtils;

namespace {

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
  using E = DragonStatPoints::EUnitStatType;
  if (statType == E::DragonSpawned) return level;
  const SpellLevelsModel* row = GetGameData().GetSpells().SpellLevels.FindByBehaviorLevel(BehaviorSet, level);
  if (!row) return 0;
  const auto mirrored = [&](DragonTypes::Rarity rarity) {
    return Utils::GetMirrorCardLevel(GetGameData(), level, rarity);
  };
  switch (statType) {
    case E::HP:
      return row->HP;
    case E::DPS:
      return row->DPS.empty() ? -1 : row->DPS[0];
    case E::DPSMax:
      return row->DPS.size() < 2 ? -1 : row->DPS[1];
    case E::StartLevel:
      return row->StartLevel;
    case E::BoostFactor:
      return _behaviorSetModel->BoostFactor;
    case E::ExitTime:
      return SpellBehaviorSetModel::EngineTime(_behaviorSetModel->ExitTime);
    case E::Time1:
      return SpellBehaviorSetModel::EngineTime(_behaviorSetModel->Time1);
    case E::SpellAttack:
      return row->SpellAttack;
    case E::SpellAttackCastle:
      return row->SpellAttackCastle;
    case E::SpellDuration:
      return SpellBehaviorSetModel::EngineTime(row->SpellDuration);
    case E::SpellDurationCastle:
      return SpellBehaviorSetModel::EngineTime(row->SpellDurationCastle);
    case E::Common:
      return mirrored(DragonTypes::Rarity::Common);
    case E::Rare:
      return mirrored(DragonTypes::Rarity::Rare);
    case E::Epic:
      return mirrored(DragonTypes::Rarity::Epic);
    case E::Legendary:
      return mirrored(DragonTypes::Rarity::Legendary);
    default:
      return -1;
  }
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
