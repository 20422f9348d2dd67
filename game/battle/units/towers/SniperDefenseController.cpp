#include "game/battle/units/towers/SniperDefenseController.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/projectiles/ProjectileController.h"

namespace Game::DeterministicBattle::Controller {

SniperDefenseController::SniperDefenseController(MapController& map, DefenseModel* model,
                                                 TeamController* team, int chargeTime)
    : DefenseController(map, model, team), _chargeTime(chargeTime) {}

void SniperDefenseController::Update(int deltaMillis) {
  UpdateBehaviours(deltaMillis);
  UpdateState(deltaMillis);
  if (_state == _nextState) return;
  OnStateWillChange(_nextState);
  ChangeState();
}

void SniperDefenseController::UpdateState(int deltaMillis) {
  if (_state == SniperState::End) return;
  const auto& teams = GetMap().GetTeams();
  if (!teams[0]->IsAlive() || !teams[1]->IsAlive() || GetMap().IsBattleEnded()) {
    _nextState = SniperState::End;
    return;
  }
  switch (_state) {
    case SniperState::Deploying:
      _remainingDeployMillis -= deltaMillis;
      // Unlike other towers, it waits for the step after the last millisecond.
      if (_remainingDeployMillis < 0) _nextState = SniperState::Idle;
      break;
    case SniperState::Idle:
      FindTarget();
      if (HasLivingTarget()) _nextState = SniperState::Attacking;
      break;
    case SniperState::Attacking:
      if (!IsStunned()) UpdateAttack(deltaMillis);
      break;
    case SniperState::End:
      break;
  }
}

void SniperDefenseController::ChangeState() {
  if (_nextState == SniperState::End) _target = nullptr;
  if (_nextState == SniperState::Attacking) ResetTargetCharge();
  _state = _nextState;
}

void SniperDefenseController::FindTarget() {
  if (!HasLivingTarget()) _target = EnemyOnRange({}, true);
}

void SniperDefenseController::UpdateAttack(int deltaMillis) {
  _currentAttackSpeed = GetSlowedAttackSpeed(_chargeTime);
  if (HasLivingTarget() && IsInRange(*_target, GetModel()->GetMaxRange())) {
    _millisSinceLastAttack += GetAttackStep(deltaMillis);
    if (_millisSinceLastAttack < _chargeTime) return;
    DoDamage();
    ResetTargetCharge();
    return;
  }
  _target = nullptr;
  FindTarget();
  if (_target) {
    ResetTargetCharge();
  } else {
    _nextState = SniperState::Idle;
  }
}

void SniperDefenseController::DoDamage() {
  if (!CheckTargetToFire()) return;
  OnShoot();
  const HitInfo hit = MakeHit(GetDamage());
  const DefenseModel& model = *GetModel();
  if (model.GetProjectileSpeed() < 1) {
    _target->Hit(hit);
    return;
  }
  auto* shot = GetMap().Make<ProjectileController>(this, _target, hit, model.GetProjectileSpeed(),
                                                   model.AdjacentLanes(), nullptr, true);
  shot->SetUpdateInitialRotation(true);
  GetMap().AddProjectile(shot);
}

}  // namespace Game::DeterministicBattle::Controller
