#include "game/model/towers/BattleTowerModel.h"

#include <algorithm>

#include "framework/core/Log.h"
#include "game/model/GameData.h"
#include "game/model/cards/StatSource.h"

namespace KT::Model::Game::BattleTowers {
namespace {

using E = Dragons::DragonStatPoints::EUnitStatType;
using Set = ZIZCombat::ZIZBehaviorSetModel;
using Level = BattleTowerSpecialDefensesModel;

constexpr StatSource<Level> kLevelStats[] = {
    {E::Attack, [](const Level& row) -> Fix64 { return row.Attack / 100; }},
    {E::AreaDamage, [](const Level& row) -> Fix64 { return row.Attack / 100; }},
    {E::DPS, Stats::Element<&Level::DPS, 0>},
    {E::DPSMax, Stats::Element<&Level::DPS, 1>},
    {E::HealTime, Stats::Seconds<&Level::HealTime>},
    {E::ProductionTime, Stats::Seconds<&Level::ProductionTime>},
    {E::RechargeTime, Stats::Seconds<&Level::RechargeTime>},
    {E::HealAmount, Stats::Value<&Level::HealAmount>},
    {E::ProductionAmount, Stats::Value<&Level::ProductionAmount>},
    {E::RechargeAmount, Stats::Value<&Level::RechargeAmount>},
    {E::ShieldHP, Stats::Value<&Level::ShieldHP>},
};

constexpr StatSource<Set> kSetStats[] = {
    {E::ChargeTime, Stats::Seconds<&Set::ChargeTime>},
    {E::FreezeTime, Stats::Seconds<&Set::FreezeTime>},
    {E::SpawnTime, Stats::Seconds<&Set::SpawnTime>},
    {E::StunTime, Stats::Seconds<&Set::StunTime>},
    {E::Duration, Stats::Seconds<&Set::Duration>},
    {E::Time1, Stats::Seconds<&Set::Time1>},
    {E::DeployTime, Stats::Seconds<&Set::DeployTime>},
    {E::RechargeDelay, Stats::Seconds<&Set::RechargeDelay>},
    {E::Amount, Stats::Value<&Set::Amount>},
    {E::RollingDistance, Stats::Value<&Set::RollingDistance>},
    {E::Distance1, Stats::Value<&Set::Distance1>},
    {E::FreezeFactor, Stats::Value<&Set::FreezeFactor>},
};

}  // namespace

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
  if (statType == E::DragonSpawned) return level;
  const auto* row =
      GetGameData().GetBattleTowers().BattleTowerSpecialDefenses.FindByBehaviorLevel(Type, level);
  if (!row) return 0;
  if (const auto value = ReadStat(kLevelStats, statType, *row)) return *value;
  return ReadStat(kSetStats, statType, *_behaviorSetModel).value_or(0);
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
