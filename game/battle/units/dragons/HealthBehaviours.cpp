#include "game/battle/units/dragons/HealthBehaviours.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/Accumulator.h"

namespace Game::DeterministicBattle::Controller {

namespace {

/// Between two heals of a golem.
constexpr int kRecoveringTimeFactor = 1000;
/// So long a healer stays with a friend who is well. The next blow comes sooner to whoever is under attack.
constexpr int kHealersPatience = 2000;

/// A hit that a behaviour has taken over and lets through.
void TakeHit(BattleDragonController& dragon, const HitInfo& info, Fix64 damage) {
  dragon.HitReceived(info);
  dragon.GetModel()->Hit({damage, info.DamageDealerId, info.DamagePosition});
  if (!dragon.IsAlive()) dragon.SetState(DragonState::Dead);
}

bool IsWounded(const BattleDragonController& dragon) {
  return dragon.GetModel()->GetCurrentHealth() < dragon.GetModel()->GetMaxHealth();
}

}  // namespace

// ---- armour ----

ArmourHealthBehaviourController::ArmourHealthBehaviourController(BattleDragonController* dragon,
                                                                 std::string_view name, Fix64 armourHealth)
    : DragonBehaviourController(dragon, name),
      _armourHealthMax(armourHealth),
      _armourHealthCurrent(armourHealth) {
  AddProperty(BehaviourProperty::GetDamage);
}

void ArmourHealthBehaviourController::OnHit(const HitInfo& info) {
  if (!_hasArmour) return;
  // A heal is a negative hit.
  _armourHealthCurrent = Fix64Math::Min(_armourHealthCurrent - info.Damage, _armourHealthMax);
  if (_armourHealthCurrent > 0) return;
  _hasArmour = false;
  OnHitReceived();
  RemoveProperty(BehaviourProperty::GetDamage);
}

// ---- shield against hits ----

KnightBehaviourController::KnightBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                     int hitsToBlock)
    : DragonBehaviourController(dragon, name), _hitsToBlock(hitsToBlock) {
  AddProperty(BehaviourProperty::GetDamage);
}

void KnightBehaviourController::OnHit(const HitInfo& info) {
  // That was a heal.
  if (info.Damage < 0) return;
  ++_blockedHits;
  if (_blockedHits >= _hitsToBlock) {
    GetDragon()->HitReceived(info);
    RemoveProperty(BehaviourProperty::GetDamage);
    QueueRemoval();
  }
  OnHitReceived();
}

// ---- shield against hard hits ----

ForceShieldBehaviourController::ForceShieldBehaviourController(BattleDragonController* dragon,
                                                               std::string_view name, Fix64 baseDamageCap,
                                                               int continuosDamageTicksPerSec)
    : DragonBehaviourController(dragon, name),
      _baseDamageCap(baseDamageCap),
      _continuosDamageTicksPerSec(continuosDamageTicksPerSec) {
  AddProperty(BehaviourProperty::GetDamage);
}

void ForceShieldBehaviourController::OnHit(const HitInfo& info) {
  OnHitReceived();
  TakeHit(*GetDragon(), info, Fix64Math::Min(info.Damage, _baseDamageCap));
}

// ---- golem ----

GolemBehaviourController::GolemBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                   int time, Fix64 healAmount)
    : DragonBehaviourController(dragon, name), _time(time), _healAmount(healAmount) {
  AddProperty(BehaviourProperty::GetDamage);
}

void GolemBehaviourController::OnHit(const HitInfo& info) {
  _millisSinceLastAttack = 0;
  // The first heal comes as soon as the dragon has had its rest.
  _millisHealing = kRecoveringTimeFactor;
  TakeHit(*GetDragon(), info, info.Damage);
  OnDragonHit();
}

void GolemBehaviourController::Update(int deltaMillis) {
  if (GetDragon()->IsStunOrFrozen()) {
    _millisSinceLastAttack = 0;
    _millisHealing = 0;
    return;
  }
  const int step = GetDragon()->GetAttackStep(deltaMillis);
  _millisSinceLastAttack += step;
  if (_millisSinceLastAttack <= _time) return;
  _millisHealing += step;
  if (_millisHealing <= kRecoveringTimeFactor) return;
  _millisHealing = 0;
  if (!IsWounded(*GetDragon())) return;
  GetDragon()->Heal({_healAmount, GetModel()->GetInstanceID(), Fix64Vector::zero});
  OnDragonHealed();
}

// ---- healer ----

HealerBehaviourController::HealerBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                     int healRadius, bool adjacentLanes)
    : DragonBehaviourController(dragon, name), _healRadius(healRadius), _adjacentLanes(adjacentLanes) {
  AddProperty(BehaviourProperty::Attack);
  AddProperty(BehaviourProperty::Movement);
  AddProperty(BehaviourProperty::ValidateTarget);
}

void HealerBehaviourController::Update(int deltaMillis) {
  if (GetDragon()->IsStunOrFrozen()) return;
  if (GetDragon()->GetState() == DragonState::Attacking) {
    Tend(deltaMillis);
  } else if (GetDragon()->GetState() == DragonState::Moving) {
    Follow(deltaMillis);
  }
}

void HealerBehaviourController::Tend(int deltaMillis) {
  BattleDragonController& self = *GetDragon();
  const int range = GetModel()->GetRange();
  _timeWithoutWounds = _healTarget && !IsWounded(*_healTarget) ? _timeWithoutWounds + deltaMillis : 0;
  if (_timeWithoutWounds > kHealersPatience) {
    if (BattleDragonController* wounded = GetClosestDragon(true)) _healTarget = wounded;
  }
  const bool isAhead = _healTarget && _healTarget->IsAlive() && IsAhead(*_healTarget);
  // The wounded are healed on the way, too.
  if (isAhead && IsWounded(*_healTarget) && !self.IsInRange(*_healTarget, range)) Walk(deltaMillis);
  if (!isAhead || !self.IsInRange(*_healTarget, range)) {
    _healTarget = nullptr;
    _accumulatedHealth = 0;
    self.SetState(DragonState::Moving);
    return;
  }
  const Fix64 amount = AccumulateWhole(_accumulatedHealth, self.GetDamage() * deltaMillis / 1000);
  if (amount > 0) HealDragonsInTargetRadius(amount);
}

bool HealerBehaviourController::IsAhead(const BattleDragonController& dragon) const {
  return !GetDragon()->IsBehindMe(dragon) && GetDragon()->IsInLanesAround(dragon, _adjacentLanes);
}

void HealerBehaviourController::Follow(int deltaMillis) {
  BattleDragonController& self = *GetDragon();
  const int range = GetModel()->GetRange();
  if (!_movementTarget) _movementTarget = self.FindEnemyCastle();
  if (!_healTarget || !_healTarget->IsAlive() || !IsWounded(*_healTarget) || !IsAhead(*_healTarget)) {
    _healTarget = GetClosestDragon(true);
    if (!_healTarget) _healTarget = GetClosestDragon(false);
  }
  if (!_healTarget) return;
  if (self.IsInRange(*_healTarget, range) && IsWounded(*_healTarget) && IsAhead(*_healTarget)) {
    self.SetState(DragonState::Attacking);
    return;
  }
  // It walks up to where it can heal, and waits for those who come after it.
  const bool isThere = self.IsBehindMe(*_healTarget) ? self.DistanceTo(*_healTarget) <= range
                                                     : self.IsInRange(*_healTarget, range);
  if (!isThere) Walk(deltaMillis);
}

void HealerBehaviourController::Walk(int deltaMillis) {
  if (!_movementTarget || GetDragon()->DistanceTo(*_movementTarget) <= GetModel()->GetRange()) return;
  Fix64Vector position = GetDragon()->GetPosition();
  const int direction = Fix64::Sign(_movementTarget->GetPosition().x - position.x);
  position.x += direction * GetModel()->GetSpeed() * deltaMillis / 1000;
  GetModel()->SetPosition(position);
}

BattleDragonController* HealerBehaviourController::GetClosestDragon(bool injured) const {
  const BattleDragonController& self = *GetDragon();
  Nearest<BattleDragonController> nearest;
  for (BattleLaneController* lane : GetMap().GetLanesAround(*self.GetLane(), _adjacentLanes)) {
    for (BattleDragonController* dragon : lane->GetDragons()) {
      if (dragon != &self && dragon->IsAlive() && self.IsSameTeam(*dragon) &&
          GetModel()->CanTarget(*dragon->GetModel()) &&
          (!injured || (IsWounded(*dragon) && IsAhead(*dragon)))) {
        nearest.Offer(dragon, self.DistanceTo(*dragon));
      }
    }
  }
  return nearest.Entity;
}

void HealerBehaviourController::HealDragonsInTargetRadius(Fix64 amount) {
  const HitInfo heal{amount, GetModel()->GetInstanceID(), Fix64Vector::zero};
  for (BattleLaneController* lane : GetMap().GetLanesAround(*GetDragon()->GetLane(), _adjacentLanes)) {
    for (BattleDragonController* dragon : lane->GetDragons()) {
      if (dragon->IsAlive() && GetDragon()->IsSameTeam(*dragon) &&
          GetModel()->CanDamage(*dragon->GetModel()) && _healTarget->DistanceTo(*dragon) < _healRadius) {
        dragon->Heal(heal);
      }
    }
  }
}

// ---- growth ----

GrowthBehaviourController::GrowthBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                     int timeToEvolve, StageList stages)
    : DragonBehaviourController(dragon, name), _stages(std::move(stages)), _timeToEvolve(timeToEvolve) {}

void GrowthBehaviourController::Update(int deltaMillis) {
  if (GetDragon()->IsStunOrFrozen()) return;
  _millisSinceLastEvolution += deltaMillis;
  if (_millisSinceLastEvolution <= _timeToEvolve) return;
  _millisSinceLastEvolution = 0;
  // Every second stage is one that the dragon skips.
  const int next = _currentEvolutionIndex + 2;
  if (next >= std::ssize(_stages)) {
    QueueRemoval();
    return;
  }
  _currentEvolutionIndex = next;
  Become(*_stages[static_cast<std::size_t>(next)]);
}

void GrowthBehaviourController::Become(const BattleDragonModel& stage) {
  BattleDragonModel& model = *GetModel();
  const Fix64 missing = model.GetMaxHealth() - model.GetCurrentHealth();
  model.SetMaxHealth(stage.GetMaxHealth());
  model.SetCurrentHealth(stage.GetMaxHealth() - missing);
  model.SetUnitCardID(stage.GetUnitCardID());
  model.SetBattleOffset(stage.GetBattleOffset());
  model.SetThrowsProjectile(stage.ThrowsProjectile());
  model.SetLevel(stage.GetLevel());
  model.SetAttackSpeed(stage.GetAttackSpeed());
  model.SetSpeed(stage.GetSpeed());
  model.SetRange(stage.GetRange());
  model.SetDamage(stage.GetDamage());
  model.SetCastleDamage(stage.GetCastleDamage());
  model.SetMoves(stage.GetMoves());
  model.SetTargets(stage.GetTargets());
  OnModelChange(stage.GetUnitCardID());
  // A stage with less health than the dragon has lost is its end.
  if (!model.IsAlive()) GetDragon()->SetState(DragonState::Dead);
}

}  // namespace Game::DeterministicBattle::Controller
