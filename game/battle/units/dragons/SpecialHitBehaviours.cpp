#include "game/battle/units/dragons/SpecialHitBehaviours.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/projectiles/SpecialProjectiles.h"

namespace Game::DeterministicBattle::Controller {

// ---- charged attack ----

ChargedAttackBehaviourController::ChargedAttackBehaviourController(BattleDragonController* dragon,
                                                                   std::string_view name, int chargeTime)
    : DragonBehaviourController(dragon, name) {
  GetModel()->SetAttackSpeed(chargeTime);
  GetModel()->SetFirstAttackSpeed(chargeTime);
  dragon->LetStrikeAtEndOfCycle();
  dragon->OnDoDamage.Add(this, &ChargedAttackBehaviourController::OnAttack);
  AddProperty(BehaviourProperty::DoDamage);
}

void ChargedAttackBehaviourController::OnAttack() {
  GetMap().Strike(
      GetDragon(), GetDragon()->GetAttackTarget(),
      {GetDragon()->GetDamageOnTarget(), GetModel()->GetInstanceID(), GetDragon()->GetPosition()});
}

// ---- cocktail ----

CocktailBehaviourController::CocktailBehaviourController(BattleDragonController* dragon,
                                                         std::string_view name, int projectileSpeed,
                                                         int radius, const FreezeEffect& freeze,
                                                         bool adjacentLanes)
    : DragonBehaviourController(dragon, name),
      _projectileSpeed(projectileSpeed),
      _radius(radius),
      _freeze(freeze),
      _adjacentLanes(adjacentLanes) {
  AddProperty(BehaviourProperty::DoDamage);
  dragon->OnDoDamage.Add(this, &CocktailBehaviourController::Shoot);
}

void CocktailBehaviourController::Shoot() {
  BattleEntityController* target = GetDragon()->GetAttackTarget();
  const HitInfo hit{GetDragon()->GetDamage(), GetModel()->GetInstanceID(), target->GetPosition()};
  if (GetModel()->ThrowsProjectile()) {
    GetMap().Launch<CocktailProjectileController>(GetDragon(), target, hit, _projectileSpeed, _freeze,
                                                  _radius, _adjacentLanes, GetBehaviourName());
    return;
  }
  GetMap().Strike(GetDragon(), target, hit);
  _freeze.Apply(*GetDragon(), target, GetBehaviourName(), hit);
}

// ---- magma ----

MagmaBehaviourController::MagmaBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                   int radius, int time, Fix64 damage)
    : DragonBehaviourController(dragon, name), _radius(radius), _time(time), _damage(damage) {
  AddProperty(BehaviourProperty::DoDamage);
  dragon->OnDoDamage.Add(this, &MagmaBehaviourController::Shoot);
}

void MagmaBehaviourController::Shoot() {
  const HitInfo hit{GetDragon()->GetDamage(), GetModel()->GetInstanceID(), Fix64Vector::zero};
  GetMap().Launch<MagmaProjectileController>(GetDragon(), GetDragon()->GetAttackTarget(), hit,
                                             BattleDragonController::kProjectileSpeed, _damage, _radius,
                                             _time);
}

// ---- first hit ----

Fix64 FirstHitMultiplierBehaviourController::GetAttackMultiplier(const HitInfo& /*info*/) {
  QueueRemoval();
  return _multiplier;
}

// ---- freezing ----

FreezerBehaviourController::FreezerBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                       int time, int factor)
    : DragonBehaviourController(dragon, name), _time(time), _damageFactor(factor) {
  dragon->OnDidDamage.Add(this, &FreezerBehaviourController::OnAttack);
}

void FreezerBehaviourController::OnAttack() {
  auto* target = As<BattleDragonController>(GetDragon()->GetAttackTarget());
  if (!target) return;
  GetMap().Announce(Attach<StunBehaviourController>(target, GetBehaviourName(), _time, false));
  GetMap().Announce(
      Attach<ReceivedDamageMultiplierBehaviourController>(target, GetBehaviourName(), _time, _damageFactor));
}

void FrozenBehaviourController::UpdateBehav(int frozenTime, bool /*showEffect*/) {
  if (auto* running = GetModel()->FindBehaviour<FrozenBehaviourController>()) {
    HandOver(*running, frozenTime);
  } else {
    GetMap().Announce(this);
  }
}

}  // namespace Game::DeterministicBattle::Controller
