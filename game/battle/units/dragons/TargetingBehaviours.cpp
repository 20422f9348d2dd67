#include "game/battle/units/dragons/TargetingBehaviours.h"

#include "game/battle/sim/MapController.h"

namespace Game::DeterministicBattle::Controller {

namespace {

bool HasTargetInRange(const BattleDragonController& dragon) {
  const BattleEntityController* target = dragon.GetAttackTarget();
  return target && target->IsAlive() && dragon.IsInRange(*target, dragon.GetModel()->GetRange());
}

/// Turns to the nearest enemy in range, or walks on.
void Retarget(BattleDragonController& dragon) {
  dragon.SetAttackTarget(dragon.FindClosestEnemy(true, true));
  if (!dragon.GetAttackTarget()) dragon.SetState(DragonState::Moving);
}

}  // namespace

void RetargetBehaviourController::Update(int /*deltaMillis*/) {
  BattleDragonController& dragon = *GetDragon();
  if (dragon.GetState() != DragonState::Attacking || !dragon.IsAlive() || HasTargetInRange(dragon)) return;
  Retarget(dragon);
}

void NotLockCastleBehaviourController::Update(int /*deltaMillis*/) {
  BattleDragonController& dragon = *GetDragon();
  if (dragon.IsStunOrFrozen() || dragon.GetState() != DragonState::Attacking) return;
  const BattleEntityController* target = dragon.GetAttackTarget();
  const bool hasLostTarget = dragon.IsAlive() && !HasTargetInRange(dragon);
  if (hasLostTarget || (target && target->Is(EntityKind::AttackPoint)) ||
      GetMap().IsThereAnyStoneInFrontOfMe(dragon, *dragon.GetLane(), GetModel()->GetRange())) {
    Retarget(dragon);
  }
}

// ---- stalker ----

void StalkerBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  const bool isAttacking = newState == DragonState::Attacking;
  if (isAttacking == Overrides(BehaviourProperty::ValidateTarget)) return;
  if (isAttacking) {
    AddProperty(BehaviourProperty::ValidateTarget);
  } else {
    RemoveProperty(BehaviourProperty::ValidateTarget);
  }
}

bool StalkerBehaviourController::IsTargetValid(BattleEntityController* entity) const {
  return GetDragon()->CanReach(entity) && GetDragon()->IsAheadOrJustBehind(*entity, GetModel()->GetRange());
}

void StalkerBehaviourController::Update(int /*deltaMillis*/) {
  const BattleEntityController* target = GetDragon()->GetAttackTarget();
  if (GetDragon()->GetState() != DragonState::Attacking || !target || !GetDragon()->IsBehindMe(*target)) {
    return;
  }
  Fix64Vector position = GetModel()->GetPosition();
  position.x = target->GetPosition().x;
  GetModel()->SetPosition(position);
}

// ---- castle only ----

TargetCastleOnlyBehaviourController::TargetCastleOnlyBehaviourController(BattleDragonController* dragon,
                                                                         std::string_view name)
    : DragonBehaviourController(dragon, name) {
  AddProperty(BehaviourProperty::ValidateTarget);
}

bool TargetCastleOnlyBehaviourController::IsTargetValid(BattleEntityController* entity) const {
  const BattleDragonController& dragon = *GetDragon();
  if (!entity || !entity->Is(EntityKind::Obstacle) || !entity->IsAlive() ||
      dragon.DistanceTo(*entity) >= dragon.GetReachTo(*entity)) {
    return false;
  }
  return entity->Is(EntityKind::AttackPoint) ? dragon.IsAheadOrJustBehind(*entity, GetModel()->GetRange())
                                             : !dragon.IsSameTeam(*entity);
}

void TargetCastleOnlyBehaviourController::Update(int /*deltaMillis*/) {
  if (GetDragon()->GetMovementTarget()) return;
  TeamAttackPointController* castle = GetDragon()->FindEnemyCastle();
  if (!castle) return;
  _castleTarget = castle;
  GetDragon()->SetMovementTarget(castle);
}

}  // namespace Game::DeterministicBattle::Controller
