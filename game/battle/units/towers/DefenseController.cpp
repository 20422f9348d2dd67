/*
 * Runs a tower step by step: behaviours and the deploy countdown come first, then the tower either
 * looks for a target or moves its attack cycle on. A found target opens a cycle through
 * NotifyStartAttack, and UpdateAttack carries it with two clocks, one for the shot and one for the
 * end of the cycle. DoDamage may already turn to another enemy, so UpdateAttack looks at the
 * target again before it opens the next cycle. Slow and rage change the step that both clocks
 * take, not the length they are measured against.
 */
#include "game/battle/units/towers/DefenseController.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/sim/StateHash.h"
#include "game/battle/units/projectiles/ProjectileController.h"

namespace Game::DeterministicBattle::Controller {

DefenseController::DefenseController(MapController& map, DefenseModel* model, TeamController* team)
    : BattleEntityController(map, EntityKind::Defense, model),
      _currentAttackSpeed(model->GetAttackSpeed()),
      _team(team),
      _remainingDeployMillis(model->GetDeployTime()),
      _defenseModel(model) {
  model->SetTeam(team->GetModel());
}

void DefenseController::Update(int deltaMillis) {
  if (!UpdateDeployment(deltaMillis)) return;
  const auto& teams = GetMap().GetTeams();
  const bool canAct = teams[0]->IsAlive() && teams[1]->IsAlive() && !GetMap().IsBattleEnded() && !IsStunned();
  if (!canAct) {
    _attacking = false;
  } else if (_attacking) {
    UpdateAttack(deltaMillis);
  } else {
    FindTarget();
  }
}

void DefenseController::UpdateBehaviours(int deltaMillis) {
  _defenseModel->ApplyAdditions();
  _defenseModel->ApplyRemovals();
  _defenseModel->UpdateBehaviours(deltaMillis);
}

bool DefenseController::UpdateDeployment(int deltaMillis) {
  // Behaviours also run while the tower still deploys, so a slow or a poison laid on it then
  // already uses up its time.
  UpdateBehaviours(deltaMillis);
  _remainingDeployMillis -= deltaMillis;
  return _remainingDeployMillis <= 0;
}

void DefenseController::NotifyStartAttack() {
  OnStartAttack();
  // Sets the shot clock ahead. With an attack speed of 1000 and a first attack speed of 400 it
  // starts at 600, so the shot falls 400 ms into the cycle, while the cycle still lasts 1000.
  _millisSinceLastAttack = _defenseModel->GetAttackSpeed() - _defenseModel->GetFirstAttackSpeed();
  _millisSinceLastAttackStarted = 0;
}

void DefenseController::FindTarget(bool avoidUnitOnDeployState) {
  if (_target && _target->IsAlive()) return;
  _target = EnemyOnRange({}, avoidUnitOnDeployState);
  if (!_target) return;
  _attacking = true;
  NotifyStartAttack();
}

int DefenseController::GetAttackStep(int deltaMillis) const {
  // Each share is cut to whole milliseconds by itself: 33 ms with a rage of 10 and no slow give 33
  // + 3 = 36.
  return deltaMillis + deltaMillis * _defenseModel->GetAttackSpeedRageFactor() / kTimeFactor -
         deltaMillis * _defenseModel->GetAttackSpeedSlowFactor() / kTimeFactor;
}

int DefenseController::GetSlowedAttackSpeed(int attackSpeed) const {
  // A cycle of 1000 becomes 500 + 1000 = 1500 with a slow of 50, and 500 with a rage of 100. The
  // lower bound of 1 keeps a rage of -100 from dividing by zero.
  return attackSpeed * _defenseModel->GetAttackSpeedSlowFactor() / kTimeFactor +
         attackSpeed * kTimeFactor / std::max(_defenseModel->GetAttackSpeedRageFactor() + kTimeFactor, 1);
}

void DefenseController::UpdateAttack(int deltaMillis) {
  const int cycle = _defenseModel->GetAttackSpeed();
  _currentAttackSpeed = GetSlowedAttackSpeed(cycle);
  const int step = GetAttackStep(deltaMillis);
  _millisSinceLastAttack += step;
  if (_millisSinceLastAttack >= cycle) {
    _millisSinceLastAttack = 0;
    DoDamage();
  }
  _millisSinceLastAttackStarted += step;
  if (_millisSinceLastAttackStarted < cycle) return;
  // The range is tested only when a cycle ends, so a target that walks out in mid-cycle is still
  // shot at.
  if (_target && _target->IsAlive() && IsInRange(*_target, _defenseModel->GetMaxRange())) {
    NotifyStartAttack();
  } else {
    _target = nullptr;
    _attacking = false;
  }
}

bool DefenseController::CheckTargetToFire() {
  if (_target && _target->IsAlive() && !GetMap().IsBattleEnded()) return true;
  _target = nullptr;
  _attacking = false;
  return false;
}

void DefenseController::DoDamage() {
  if (!CheckTargetToFire()) return;
  OnDoDamage();
  const HitInfo hit = MakeHit(GetDamage());
  if (_defenseModel->GetProjectileSpeed() < 1) {
    _target->Hit(hit);
  } else {
    GetMap().Launch<ProjectileController>(this, _target, hit, _defenseModel->GetProjectileSpeed(),
                                          _defenseModel->AdjacentLanes(), nullptr, false);
  }
  RetargetAfterLethalShot(hit.Damage);
}

// A projectile is still on its way here, so the health it will leave is worked out beforehand: 120
// less 150 is not above 0, and the tower turns away at once. The old target may still be alive and
// the nearest, which is why the search must leave it out.
void DefenseController::RetargetAfterLethalShot(Fix64 damage) {
  // What the target does as it dies may have stopped the tower.
  if (!_target || _target->GetModel()->GetCurrentHealth() - damage > 0) return;
  auto* old = As<BattleDragonController>(_target);
  _target = EnemyOnRange({&old, 1}, false);
}

BattleDragonController* DefenseController::EnemyOnRange(std::span<BattleDragonController* const> avoidEnities,
                                                        bool avoidUnitOnDeployState) const {
  BattleDragonController* best = nullptr;
  int bestDistance = std::numeric_limits<int>::max();
  for (BattleLaneController* lane : GetMap().GetLanes()) {
    for (BattleDragonController* dragon : lane->GetDragons()) {
      if (IsSameTeam(*dragon) || !dragon->IsAlive() || !CanTarget(*dragon->GetModel())) continue;
      if (avoidUnitOnDeployState && dragon->GetState() == DragonState::Deploying) continue;
      const int distance = DistanceToXY(*dragon);
      if (distance >= bestDistance || !IsInRange(*dragon, _defenseModel->GetMaxRange())) continue;
      if (!dragon->IsTargetable()) continue;
      if (std::find(avoidEnities.begin(), avoidEnities.end(), dragon) != avoidEnities.end()) continue;
      best = dragon;
      bestDistance = distance;
    }
  }
  return best;
}

// Counts along x only, so the lane does not matter, and adds the radius of the other. With the
// tower at 1000, an offset of 200 and a dragon of radius 50 at 1500, the distance is 300 + 50 =
// 350.
bool DefenseController::IsInRange(const BattleEntityController& other, int /*range*/) const {
  const int distance =
      std::abs(int(other.GetPosition().x) - _offset - int(GetPosition().x)) + other.GetModel()->GetRadius();
  return _defenseModel->GetMinRange() <= distance && distance <= _defenseModel->GetMaxRange();
}

int DefenseController::CompareDistance(const BattleDragonController& dragon1,
                                       const BattleDragonController& dragon2) const {
  const Fix64 distance1 = Fix64Vector::Distance(dragon1.GetPosition(), GetPosition());
  const Fix64 distance2 = Fix64Vector::Distance(dragon2.GetPosition(), GetPosition());
  if (distance1 != distance2) return distance1.CompareTo(distance2);
  const bool isSamePlace = dragon1.GetPosition().x == dragon2.GetPosition().x &&
                           dragon1.GetPosition().y == dragon2.GetPosition().y;
  return isSamePlace ? 1 : -1;
}

std::int32_t DefenseController::GetHashCode() const {
  return StateHash(GetDamage(), _currentAttackSpeed, _offset, _millisSinceLastAttack,
                   _millisSinceLastAttackStarted, _remainingDeployMillis) ^
         BattleEntityController::GetHashCode();
}

}  // namespace Game::DeterministicBattle::Controller
