#include "game/model/towers/BattleTowerModel.h"

#include <algorithm>

#include "framework/core/Log.h"
#include "game/model/GameData.h"

namespace KT::Model::Game::BattleTowers {

void BattleTowerModel::Link(const GameData& gameData) {
  UnitBaseModel::Link(gameData);
  _behaviorSetModel = gameData.GetBattleTowers().ZIZBehaviorSet.FindByBehaviorSet(BehaviorSet);
  if (_behaviorSetModel) return;
  _behaviorSetModel = &ZIZCombat::kNeutralBehaviorSet;
  LOG_E("GameData", "The tower '" + Type + "' names a behaviour that doesn't exist: '" + BehaviorSet + "'");
}

int BattleTowerModel::GetMaxLevel() const {
  return ::Game::DeterministicBattle::DeterministicBattleUtils::GetCardMaxLevel(GetGameData(), Rarity);
}

Fix64 BattleTowerModel::GetBaseStat(DragonStatPoints::EUnitStatType statType, int level) const {
  using E = DragonStatPoints::EUnitStatType;
  if (statType == E::DragonSpawned) return level;
  const ZIZCombat::ZIZBehaviorSetModel& set = *_behaviorSetModel;
  const auto* row =
      GetGameData().GetBattleTowers().BattleTowerSpecialDefenses.FindByBehaviorLevel(Type, level);
  if (!row) return 0;
  switch (statType) {
    case E::Attack:
    case E::AreaDamage:
      return row->Attack / 100;
    case E::DPS:
      return row->DPS.empty() ? -1 : row->DPS[0];
    case E::DPSMax:
      return row->DPS.size() < 2 ? -1 : row->DPS[1];
    case E::HealTime:
      return set.EngineTime(row->HealTime);
    case E::ProductionTime:
      return set.EngineTime(row->ProductionTime);
    case E::RechargeTime:
      return set.EngineTime(row->RechargeTime);
    case E::HealAmount:
      return row->HealAmount;
    case E::ProductionAmount:
      return row->ProductionAmount;
    case E::RechargeAmount:
      return row->RechargeAmount;
    case E::ShieldHP:
      return row->ShieldHP;
    case E::ChargeTime:
      return set.EngineTime(set.ChargeTime);
    case E::FreezeTime:
      return set.EngineTime(set.FreezeTime);
    case E::SpawnTime:
      return set.EngineTime(set.SpawnTime);
    case E::StunTime:
      return set.EngineTime(set.StunTime);
    case E::Duration:
      return set.EngineTime(set.Duration);
    case E::Time1:
      return set.EngineTime(set.Time1);
    case E::DeployTime:
      return set.EngineTime(set.DeployTime);
    case E::RechargeDelay:
      return set.EngineTime(set.RechargeDelay);
    case E::Amount:
      return set.Amount;
    case E::RollingDistance:
      return set.RollingDistance;
    case E::Distance1:
      return set.Distance1;
    case E::FreezeFactor:
      return set.FreezeFactor;
    default:
      return 0;
  }
}

const BattleTowerModel* BattleTowerModelDictionary::FindByTowerID(std::string_view towerId) const {
  return Find([towerId](const BattleTowerModel& tower) { return tower.Type == towerId; });
}

const BattleTowerModel* BattleTowerModelDictionary::FindByDefenseType(DefenseType defenseType) const {
  return Find([defenseType](const BattleTowerModel& tower) { return tower.DefenseType == defenseType; });
}

const BattleTowerModel* BattleTowerModelDictionary::FindByBuildingId(int habitatId) const {
  return Find([habitatId](const BattleTowerModel& tower) { return tower.BuildingId == habitatId; });
}

std::vector<const BattleTowerModel*> BattleTowerModelDictionary::FindByAllianceTierId(
    int allianceTier, bool getComingSoon) const {
  return FilterBy([=](const BattleTowerModel& tower) {
    return tower.AllianceTier == allianceTier && tower.IsInCollection(getComingSoon);
  });
}

std::vector<const BattleTowerModel*> BattleTowerModelDictionary::FindByAllianceTierIdMinAndMax(
    int minAllianceTier, int maxAllianceTier, bool getComingSoon) const {
  return FilterBy([=](const BattleTowerModel& tower) {
    return tower.AllianceTier > minAllianceTier && tower.AllianceTier <= maxAllianceTier &&
           tower.IsInCollection(getComingSoon);
  });
}

int BattleTowerModelDictionary::GetTotalNumber() const {
  return static_cast<int>(std::count_if(
      begin(), end(), [](const BattleTowerModel& tower) { return tower.IsInCollection(false); }));
}

}  // namespace KT::Model::Game::BattleTowers
