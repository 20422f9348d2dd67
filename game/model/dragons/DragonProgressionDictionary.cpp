#include "game/model/dragons/DragonProgressionDictionary.h"

namespace KT::Model::Game::Dragons {

using DragonTypes::Rarity;

StatsMultiplier DragonProgressionDictionary::FindByRarity(Rarity rarity) const {
  const StatsMultiplier* row = Find(rarity);
  return row ? *row : StatsMultiplier();
}

Fix64 DragonProgressionDictionary::GetAttackMultiplier(Rarity rarity) const {
  return rarity == Rarity::None ? Fix64::One : Fix64(FindByRarity(rarity).AttackFactor) / 100;
}

Fix64 DragonProgressionDictionary::GetHealthMultiplier(Rarity rarity) const {
  return rarity == Rarity::None ? Fix64::One : Fix64(FindByRarity(rarity).HealthFactor) / 100;
}

Fix64 DragonProgressionDictionary::GetAcumulativeStatValue(Fix64 statValue, int level, Fix64 multiplier) {
  for (; level > 1; level--) {
    const Fix64 next = statValue * multiplier;
    // From here on nothing changes, however high a level a peer may name.
    if (next == statValue) break;
    statValue = next;
  }
  return statValue;
}

Fix64 DragonProgressionDictionary::GetAcumulativeDragonStat(EUnitStatType statType, Fix64 statValue,
                                                            int level, Rarity rarity) const {
  switch (statType) {
    case EUnitStatType::Attack:
    case EUnitStatType::AttackCastle:
    case EUnitStatType::AreaDamage:
    case EUnitStatType::DPS:
    case EUnitStatType::DPSMax:
    case EUnitStatType::Damage:
    case EUnitStatType::DamageCap:
    case EUnitStatType::ExplosionDamage:
    case EUnitStatType::DeathDamage:
    case EUnitStatType::ChargeDamageMP:
    case EUnitStatType::RollingDamage:
    case EUnitStatType::HealAmount:
    case EUnitStatType::MP1:
    case EUnitStatType::CastleDamage:
      return GetAcumulativeStatValue(statValue, level, GetAttackMultiplier(rarity));
    case EUnitStatType::HP:
    case EUnitStatType::HP2:
      return GetAcumulativeStatValue(statValue, level, GetHealthMultiplier(rarity));
    case EUnitStatType::StartLevel:
      return level;
    default:
      return -1;
  }
}

}  // namespace KT::Model::Game::Dragons
