#include "game/battle/units/dragons/ExplodeAtTargetBehaviourController.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"

namespace Game::DeterministicBattle::Controller {

namespace {

void EndSlows(const BattleDragonController& dragon) {
  for (BaseBehaviorController* behaviour : dragon.GetModel()->GetBehaviours()) {
    if (dynamic_cast<SlowMovementBehaviourController*>(behaviour) ||
        dynamic_cast<SlowAttackBehaviourController*>(behaviour)) {
      static_cast<DragonBehaviourController*>(behaviour)->SetTimeRemaining(0);
    }
  }
}

}  // namespace

ExplodeAtTargetBehaviourController::ExplodeAtTargetBehaviourController(
    BattleDragonController* dragon, std::string_view name, int targetIdx, Fix64 deathDistance,
    int deathDelayMillis, ExplodeEffectType explodeEffectType, int radius, Fix64 explodeDamage,
    int slowAttackFactor)
    : DragonBehaviourController(dragon, name),
      _deathDistance(deathDistance),
      _explodeEffectType(explodeEffectType),
      _deathDelayMillis(deathDelayMillis),
      _explodeDamage(explodeDamage),
      _slowAttackFactor(slowAttackFactor),
      _movementSpeed(deathDistance / deathDelayMillis * 1000),
      _targetList(dragon->GetStorage().GetResource()),
      _targetIdx(dragon->GetTeamModel()->IsLeftsidePlayer() ? targetIdx : (targetIdx == 0 ? 1 : 0)),
      _radius(radius) {
  AddProperty(BehaviourProperty::FindTarget);
  AddProperty(BehaviourProperty::Attack);
}

void ExplodeAtTargetBehaviourController::Update(int deltaMillis) {
  if (_isHitApplied) return;
  BattleDragonController& dragon = *GetDragon();
  if (_isJumping) {
    UpdateMovement(deltaMillis);
    _deathDelayMillis -= deltaMillis;
    if (_deathDelayMillis > 0 && (!_target || dragon.DistanceTo(*_target) >= 1)) return;
    _isJumping = false;
    Explode();
    return;
  }
  if (dragon.IsStunOrFrozen() || dragon.GetState() != DragonState::Moving) return;
  _target = GetClosestDragon();
  if (!_target) _target = _movementTarget;
  if (!_target) return;
  dragon.SetMovementTarget(_target);
  if (dragon.DistanceTo(*_target) >= int(_deathDistance)) return;
  if (_target->Is(EntityKind::Stone) && dragon.IsSameTeam(*_target)) {
    dragon.SetState(DragonState::MeleeWaitForStone);
    return;
  }
  dragon.SetAttackTarget(_target);
  dragon.SetState(DragonState::Attacking);
}

void ExplodeAtTargetBehaviourController::UpdateMovement(int deltaMillis) {
  if (_target && _target->Is(EntityKind::Dragon)) _deathPosition = _target->GetPosition();
  FlyTowards(*GetModel(), _deathPosition, _movementSpeed, Fix64(deltaMillis) / 1000);
}

// ---- the choice ----

bool ExplodeAtTargetBehaviourController::IsInSight(const BattleDragonController& dragon) const {
  return &dragon != GetDragon() && dragon.IsAlive() && !GetDragon()->IsBehindMe(dragon) &&
         GetModel()->CanTarget(*dragon.GetModel());
}

bool ExplodeAtTargetBehaviourController::NeedsExplosion(const BattleDragonController& dragon,
                                                        bool inWholePoints) const {
  const BattleDragonModel& model = *dragon.GetModel();
  if (dragon.GetTeamModel()->GetIdx() != _targetIdx) return false;
  if (_explodeEffectType == ExplodeEffectType::Freeze) return model.GetAttackSpeedSlowFactor() < kStunFactor;
  if (_explodeEffectType != ExplodeEffectType::Heal) return true;
  const bool isWounded = inWholePoints ? int(model.GetCurrentHealth()) != int(model.GetMaxHealth())
                                       : model.GetCurrentHealth() != model.GetMaxHealth();
  return isWounded && !model.FindBehaviour<ExplodeAtTargetBehaviourController>();
}

BattleEntityController* ExplodeAtTargetBehaviourController::GetClosestDragon() {
  _targetList.clear();
  const BattleDragonController& self = *GetDragon();
  const auto& dragons = self.GetLane()->GetDragons();
  Nearest<BattleEntityController> nearest;
  for (BattleDragonController* dragon : dragons) {
    if (IsInSight(*dragon) && NeedsExplosion(*dragon, false)) nearest.Offer(dragon, self.DistanceTo(*dragon));
  }
  if (GetModel()->GetMoves() != MovementMode::Air) {
    for (ObstacleController* obstacle : self.GetLane()->GetObstacles()) {
      if (obstacle->Is(EntityKind::Stone) && obstacle->CanBeAttacked() && obstacle->IsAlive() &&
          (!self.IsSameTeam(*obstacle) || obstacle->CanBeAttackedBothTeams()) &&
          !self.IsBehindMe(*obstacle)) {
        nearest.Offer(obstacle, self.DistanceTo(*obstacle));
      }
    }
  }
  // A healer that finds nobody to heal does harm to the other side.
  if (!nearest.Entity && _explodeEffectType == ExplodeEffectType::Heal) {
    for (BattleDragonController* dragon : dragons) {
      if (IsInSight(*dragon) && dragon->GetTeamModel()->GetIdx() != _targetIdx)
        nearest.Offer(dragon, self.DistanceTo(*dragon));
    }
  }
  if (!nearest.Entity || _radius <= 0) return nearest.Entity;
  for (BattleDragonController* dragon : dragons) {
    if (dragon != nearest.Entity && IsInSight(*dragon) && NeedsExplosion(*dragon, true) &&
        nearest.Entity->DistanceTo(*dragon) < _radius) {
      _targetList.push_back(dragon);
    }
  }
  return nearest.Entity;
}

// ---- the jump ----

void ExplodeAtTargetBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  // An effect that ends in its last step still asks a dying dragon to attack.
  if (GetMap().IsBattleEnded() || _isHitApplied || GetDragon()->GetState() == DragonState::Dying) return;
  if (newState == DragonState::Attacking) {
    StartJump();
  } else if (newState == DragonState::Moving && !_movementTarget) {
    _movementTarget = GetDragon()->FindEnemyCastle();
  }
}

void ExplodeAtTargetBehaviourController::DragonMovedToAnotherLane() {
  _movementTarget = GetDragon()->FindEnemyCastle();
}

void ExplodeAtTargetBehaviourController::StartJump() {
  AddProperty(BehaviourProperty::GetDamage);
  AddProperty(BehaviourProperty::Invulnerable);
  AddProperty(BehaviourProperty::IgnoreNeighbours);
  UnRegisterStateChanges();
  _isJumping = true;
  BattleDragonController& dragon = *GetDragon();
  // The end of a stun, slow or push also makes a dragon attack, and whom it picks is the target from then on.
  if (dragon.GetAttackTarget()) _target = dragon.GetAttackTarget();
  auto* target = As<BattleDragonController>(dragon.GetAttackTarget());
  if (target) {
    const bool isHelped = dragon.IsSameTeam(*target);
    for (BattleDragonController* beside : _targetList) MarkTarget(*beside, isHelped);
    MarkTarget(*target, isHelped);
  }
  OnStartJumps(false);
  if (target) {
    _deathPosition = target->GetPosition();
  } else {
    _deathPosition = dragon.GetPosition();
    const bool isLeftside = dragon.GetTeamModel()->IsLeftsidePlayer();
    _deathPosition.x = dragon.KeepOnBoard(_deathPosition.x + (isLeftside ? _deathDistance : -_deathDistance));
  }
  GetModel()->SetSpeed(_movementSpeed);
}

void ExplodeAtTargetBehaviourController::MarkTarget(BattleDragonController& dragon, bool isHelped) const {
  if (_explodeEffectType == ExplodeEffectType::Freeze) {
    dragon.GetModel()->SetAttackSpeedSlowFactor(dragon.GetModel()->GetAttackSpeedSlowFactor() + 1);
  } else if (_explodeEffectType == ExplodeEffectType::Heal) {
    if (isHelped) {
      EndSlows(dragon);
    } else {
      dragon.SetExtraDamage(dragon.GetExtraDamage() + _explodeDamage);
    }
  }
}

void ExplodeAtTargetBehaviourController::UnmarkTarget(BattleDragonController& dragon) const {
  // Also where nothing was added: the rules count on it.
  dragon.SetExtraDamage(dragon.GetExtraDamage() - _explodeDamage);
  if (_explodeEffectType == ExplodeEffectType::Freeze && _slowAttackFactor < kStunFactor)
    dragon.GetModel()->SetAttackSpeedSlowFactor(dragon.GetModel()->GetAttackSpeedSlowFactor() - 1);
}

void ExplodeAtTargetBehaviourController::Explode() {
  _isHitApplied = true;
  BattleDragonController& dragon = *GetDragon();
  dragon.Hit({GetModel()->GetCurrentHealth(), GetModel()->GetInstanceID(), GetModel()->GetPosition()});
  dragon.SetAttackTarget(_target);
  dragon.SetState(DragonState::Dead);
  if (auto* target = As<BattleDragonController>(dragon.GetAttackTarget())) UnmarkTarget(*target);
  for (BattleDragonController* beside : _targetList) UnmarkTarget(*beside);
}

}  // namespace Game::DeterministicBattle::Controller
