#pragma once

#include "engine/core/Enums.h"

// Every number or text that a card can show, or that the battle reads for a level.
// clang-format off
#define UNIT_STAT_TYPES(X) \
  X(Group) X(PartyGroup) X(Range) X(Speed) X(ChargeDistance) X(Pushback) X(HP) X(HP2) X(Attack) X(AttackCastle) \
  X(AttackSpeed) X(AreaDamage) X(DPS) X(DPSMax) X(Damage) X(DamageCap) X(ExplosionDamage) X(DeathDamage) \
  X(ChargeDamageMP) X(PullRange) X(RollingDamage) X(StartLevel) X(PartyDragonSpawned) X(DragonSpawned) X(HealTime) \
  X(ChargeTime) X(FreezeTime) X(SpawnTime) X(StunTime) X(Amount) X(HealAmount) X(ProductionAmount) X(ProductionTime) \
  X(RollingDistance) X(Distance1) X(Distance2) X(MP1) X(FreezeFactor) X(BoostFactor) X(Duration) X(ExitTime) X(Time1) \
  X(Time2) X(Time3) X(LifeCycle) X(DeployTime) X(TargetingLoc) X(MovementLoc) X(RangeLoc) X(AreaSizeLoc) X(StunLoc) \
  X(TypeLoc) X(CastleEffectLoc) X(RechargeTime) X(RechargeAmount) X(ShieldHP) X(RechargeDelay) X(CastleDamage) \
  X(SpellAttack) X(SpellAttackCastle) X(SpellDuration) X(SpellDurationCastle) X(Common) X(Rare) X(Epic) X(Legendary)
// clang-format on

namespace KT::Model::Game::Dragons {

struct DragonStatPoints {
#define ENUMERATOR(name) name,
  enum class EUnitStatType : int { None = -1, UNIT_STAT_TYPES(ENUMERATOR) };
#undef ENUMERATOR
};

}  // namespace KT::Model::Game::Dragons

#define ENTRY(name) EnumEntry<E>{E::name, #name},
template <>
inline constexpr auto Engine::kEnumTable<KT::Model::Game::Dragons::DragonStatPoints::EUnitStatType> = [] {
  using E = KT::Model::Game::Dragons::DragonStatPoints::EUnitStatType;
  return std::array{EnumEntry<E>{E::None, "None"}, UNIT_STAT_TYPES(ENTRY)};
}();
#undef ENTRY
#undef UNIT_STAT_TYPES
