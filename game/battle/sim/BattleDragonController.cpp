#include "game/battle/sim/BattleDragonController.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/sim/StateHash.h"
#include "game/battle/units/LaneObstacles.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"
#include "game/battle/units/projectiles/ProjectileController.h"

namespace Game::DeterministicBattle::Controller {

namespace {

/// A target that has left the range so far is still hit.
constexpr int kHitTolerance = 100;

Fix64 ToSeconds(int deltaMillis) {
  return Fix64(deltaMillis) / 1000;
}

/// One of its own side only where both sides may, and a stone only if that bars its way.
bool MayAttack(const BattleDragonController& dragon, const ObstacleController& obstacle) {
  if (!obstacle.CanBeAttacked()) return false;
  if (dragon.IsSameTeam(obstacle) && !obstacle.CanBeAttackedBothTeams()) return false;
  if (!obstacle.Is(EntityKind::Stone)) return true;
  return dragon.GetModel()->GetMoves() != MovementMode::Air && !dragon.IsBehindMe(obstacle);
}

/// Measured to the other's centre, but to the edge of a stone: there the dragon stops, and the stone is as
/// wide as its lanes.
bool IsWithin(const BattleDragonController& dragon, const BattleEntityController& other, int distance) {
  return other.Is(EntityKind::Stone) ? dragon.DistanceTo(other) < distance
                                     : dragon.IsInRange(other, distance);
}

}  // namespace

BattleDragonController::BattleDragonController(MapController& map, BattleDragonModel* model,
                                               TeamController* team)
    : BattleEntityController(map, EntityKind::Dragon, model),
      OnDragonStateWillChange(map.GetStorage()),
      OnDragonMovedToAnotherLane(map.GetStorage()),
      OnDoDamage(map.GetStorage()),
      OnDidDamage(map.GetStorage()),
      OnIncreaseAttackTimeOffCombat(map.GetStorage()),
      OnAttackCicleStart(map.GetStorage()),
      OnReceiveHeal(map.GetStorage()),
      OnReceiveDamage(map.GetStorage()),
      _dragonModel(model) {
  TeamModel* side = team->GetModel();
  model->SetTeam(side);
  if (!side->IsLeftsidePlayer()) {
    Fix64Vector offset = model->GetDeployOffset();
    offset.x *= -1;
    model->SetDeployOffset(offset);
  }
  map.Announce(this);
  model->SetDirection(side->IsLeftsidePlayer() ? Fix64Vector::right : Fix64Vector::left);
  model->SetAttackSpeedSlowFactor(0);
  model->SetMovementSpeedSlowFactor(0);
}

// ---- the step ----

void BattleDragonController::Update(int deltaMillis) {
  switch (_state) {
    case DragonState::Deploying:
      UpdateDeploy(deltaMillis);
      break;
    case DragonState::Attacking:
      UpdateAttack(deltaMillis);
      break;
    case DragonState::Moving:
      IncreaseAttackTimeOffCombat(deltaMillis);
      UpdateMovement(ToSeconds(deltaMillis));
      FindAttackTarget();
      break;
    case DragonState::MovingBackwards:
      IncreaseAttackTimeOffCombat(deltaMillis);
      UpdateMovement(ToSeconds(deltaMillis));
      break;
    case DragonState::Dead:
      if (!_dragonModel->IsPropertyOverridden(BehaviourProperty::Death)) SetState(DragonState::Dying);
      break;
    case DragonState::MeleeWaitForStone:
      IncreaseAttackTimeOffCombat(deltaMillis);
      UpdateMeleeWaitForStone();
      break;
    case DragonState::RangeShootThroughtStone:
    case DragonState::IdleRangeShootThroughtStone:
    case DragonState::WalkingRangeShootThroughtStone:
      IncreaseAttackTimeOffCombat(deltaMillis);
      UpdateRangeShootThroughtStone(deltaMillis);
      break;
    case DragonState::Idle:
    case DragonState::Dying:
    case DragonState::PushBack:
      break;
  }
  _dragonModel->ApplyAdditions();
  _dragonModel->ApplyRemovals();
  _dragonModel->UpdateBehaviours(deltaMillis);
}

void BattleDragonController::SetState(DragonState newState) {
  if (GetLane() && GetMap().IsBattleEnded() &&
      (newState == DragonState::Dead || _state == DragonState::Dying)) {
    return;
  }
  // One that runs on after its death doesn't live again since an effect on it ends.
  if (_state == DragonState::Dead && newState != DragonState::Dead && newState != DragonState::Dying) return;
  OnDragonStateWillChange(newState);
  if (_state == DragonState::Dying) return;
  if (newState == DragonState::Dead && !_dragonModel->IsPropertyOverridden(BehaviourProperty::Death)) {
    newState = DragonState::Dying;
  }
  if (newState == DragonState::Attacking &&
      !_dragonModel->IsPropertyOverridden(BehaviourProperty::ResetAttack)) {
    _justAttacked = true;
    RestartAttackClocks();
    OnAttackCicleStart(true);
  }
  _state = newState;
}

void BattleDragonController::UpdateDeploy(int deltaMillis) {
  if (!IsAlive() || _dragonModel->IsPropertyOverridden(BehaviourProperty::Deploy)) return;
  _millisToDeploy += deltaMillis;
  if (_millisToDeploy >= _dragonModel->GetDeployTime()) SetState(DragonState::Moving);
}

// ---- walking ----

void BattleDragonController::UpdateMovement(Fix64 deltaSeconds) {
  if (!IsAlive() || _dragonModel->IsPropertyOverridden(BehaviourProperty::Movement)) return;
  FindMovementTarget();
  if (!_movementTarget) return;
  _dragonModel->SetPosition(_dragonModel->GetPosition() + GetMovementPosition(deltaSeconds));
}

void BattleDragonController::FindMovementTarget() {
  const bool keepsTarget = _movementTarget && _movementTarget->Is(EntityKind::Dragon) &&
                           _movementTarget->IsAlive() && IsTargetValidAndInRange(_movementTarget, 0);
  if (keepsTarget || _dragonModel->IsPropertyOverridden(BehaviourProperty::FindTarget)) return;
  _movementTarget = FindClosestEnemy(false, true);
}

Fix64Vector BattleDragonController::GetMovementPosition(Fix64 deltaSeconds) {
  const Fix64Vector& position = _dragonModel->GetPosition();
  Fix64Vector goal = _movementTarget->GetPosition();
  if (_movementTarget->Is(EntityKind::Stone)) goal = {goal.x, position.y, position.z};
  Fix64Vector direction = goal - position;
  if (direction.GetSqrMagnitude() > 0) direction.Normalize();
  _dragonModel->SetDirection(direction);

  const Fix64 speed = _dragonModel->GetSpeed();
  const int slow = _dragonModel->GetMovementSpeedSlowFactor();
  const int rage = _dragonModel->GetMovementSpeedRageFactor();
  Fix64 effective = speed;
  if (slow != 0) effective -= speed * slow / 100;
  if (rage != 0 && slow < kStunFactor) effective += speed * rage / 100;
  return direction * deltaSeconds * Fix64Math::Max(effective, 0);
}

Fix64 BattleDragonController::KeepOnBoard(Fix64 x) const {
  const bool isLeftside = GetTeamModel()->IsLeftsidePlayer();
  constexpr int kEnd = BattleLaneController::kLength;
  constexpr int kMargin = BattleLaneController::kHalfTileSize;
  if (x < 0) return isLeftside ? 0 : kMargin;
  if (x > kEnd) return isLeftside ? kEnd - kMargin : kEnd;
  return x;
}

Fix64Vector BattleDragonController::GetAvoidVector(const BattleDragonController& other) const {
  Fix64Vector apart = GetPosition() - other.GetPosition();
  const Fix64 distance = apart.GetMagnitude();
  if (distance > 0) apart *= Fix64::One / distance;
  const Fix64 overlap = Fix64(_dragonModel->GetRadius() + other._dragonModel->GetRadius()) - distance;
  return apart * Fix64Math::Max(overlap, 0);
}

// ---- targets ----

BattleEntityController* BattleDragonController::FindClosestEnemy(
    bool inRange, bool checkStones, std::span<BattleEntityController* const> avoid) const {
  const auto isAvoided = [avoid](const BattleEntityController* entity) {
    return std::find(avoid.begin(), avoid.end(), entity) != avoid.end();
  };
  const MapController::Lanes& lanes = GetMap().GetLanes();
  BattleLaneController* const ownLane = GetLane();
  const std::span<BattleLaneController* const> searched =
      _dragonModel->TargetMultilane() ? std::span(lanes) : std::span(&ownLane, 1);

  BattleEntityController* best = nullptr;
  int bestDistance = std::numeric_limits<int>::max();
  for (BattleLaneController* lane : searched) {
    for (BattleDragonController* dragon : lane->GetDragons()) {
      if (IsSameTeam(*dragon) || !dragon->IsAlive() || !_dragonModel->CanTarget(*dragon->_dragonModel))
        continue;
      const int distance = DistanceToXY(*dragon);
      if (distance >= bestDistance || (inRange && distance >= _dragonModel->GetRange())) continue;
      if (!IsTargetValid(dragon, true) || isAvoided(dragon)) continue;
      best = dragon;
      bestDistance = distance;
    }
    for (ObstacleController* obstacle : lane->GetObstacles()) {
      if (!MayAttack(*this, *obstacle) || (!checkStones && obstacle->Is(EntityKind::Stone))) continue;
      // A castle is only for those who have nothing else to do, and only in its lane.
      if (obstacle->Is(EntityKind::AttackPoint) && (best || obstacle->GetLane() != ownLane)) continue;
      const int distance = DistanceToXY(*obstacle);
      if (distance >= bestDistance || (inRange && DistanceTo(*obstacle) >= _dragonModel->GetRange()))
        continue;
      if (!obstacle->IsAlive() || isAvoided(obstacle)) continue;
      best = obstacle;
      bestDistance = distance;
    }
  }
  return best;
}

ObstacleController* BattleDragonController::FindObstacleInRange() const {
  ObstacleController* best = nullptr;
  int bestDistance = std::numeric_limits<int>::max();
  for (ObstacleController* obstacle : GetLane()->GetObstacles()) {
    if (!obstacle->IsAlive() || !MayAttack(*this, *obstacle)) continue;
    if (obstacle->Is(EntityKind::AttackPoint) && obstacle->GetLane() != GetLane()) continue;
    const int distance = DistanceTo(*obstacle);
    if (distance >= bestDistance || !IsWithin(*this, *obstacle, GetReachTo(*obstacle))) continue;
    best = obstacle;
    bestDistance = distance;
  }
  return best;
}

TeamAttackPointController* BattleDragonController::FindEnemyCastle() const {
  for (ObstacleController* obstacle : GetLane()->GetObstacles()) {
    if (obstacle->Is(EntityKind::AttackPoint) && !IsSameTeam(*obstacle)) {
      return static_cast<TeamAttackPointController*>(obstacle);
    }
  }
  return nullptr;
}

bool BattleDragonController::IsTargetValid(BattleEntityController* entity, bool checkBehindMe) const {
  if (_dragonModel->IsPropertyOverridden(BehaviourProperty::ValidateTarget)) {
    for (const BaseBehaviorController* behaviour : _dragonModel->GetBehaviours()) {
      if (behaviour->Overrides(BehaviourProperty::ValidateTarget)) return behaviour->IsTargetValid(entity);
    }
  }
  if (!entity || IsSameTeam(*entity) || !entity->IsAlive() || !entity->IsTargetable()) return false;
  if (!IsInOwnLane(*entity)) return false;
  return !checkBehindMe || !IsBehindMe(*entity);
}

bool BattleDragonController::IsTargetValidAndInRange(BattleEntityController* entity, int offset) const {
  return IsTargetValid(entity, true) && DistanceToXY(*entity) < offset + _dragonModel->GetRange();
}

bool BattleDragonController::IsTargetValidAndInToDealDamage(BattleEntityController* entity) const {
  if (_dragonModel->IsPropertyOverridden(BehaviourProperty::ValidateTargetToDealDamage)) {
    for (const BaseBehaviorController* behaviour : _dragonModel->GetBehaviours()) {
      if (behaviour->Overrides(BehaviourProperty::ValidateTargetToDealDamage)) {
        return behaviour->IsTargetValidToDealDamage(entity);
      }
    }
  }
  return IsTargetValid(entity, false) && DistanceToXY(*entity) < _dragonModel->GetRange() + kHitTolerance;
}

bool BattleDragonController::CanReach(const BattleEntityController* entity) const {
  return entity && entity->IsAlive() && IsWithin(*this, *entity, _dragonModel->GetRange()) &&
         entity->IsTargetable();
}

bool BattleDragonController::TargetIsGonnaBeDead() const {
  return _attackTarget->GetModel()->GetCurrentHealth() - GetDamageOnTarget() <= 0;
}

void BattleDragonController::ForgetTargets() {
  _attackTarget = nullptr;
  _movementTarget = nullptr;
}

void BattleDragonController::FindAttackTarget() {
  if (!IsAlive() || IsStunOrFrozen() || (_attackTarget && _attackTarget->IsAlive()) ||
      _dragonModel->IsPropertyOverridden(BehaviourProperty::FindTarget)) {
    return;
  }
  _attackTarget = FindClosestEnemy(true, true);
  if (!_attackTarget || !_attackTarget->IsAlive()) return;
  if (_attackTarget->Is(EntityKind::Stone) && IsSameTeam(*_attackTarget)) {
    _stoneTarget = _attackTarget;
    SetState(_dragonModel->ThrowsProjectile() ? DragonState::RangeShootThroughtStone
                                              : DragonState::MeleeWaitForStone);
  } else {
    SetState(DragonState::Attacking);
  }
}

void BattleDragonController::ResetTargetOrMoving(bool resetAttack) {
  ForgetTargets();
  BattleEntityController* closest = FindClosestEnemy(true, false);
  if (!closest) {
    SetState(DragonState::Moving);
  } else if (resetAttack) {
    _attackTarget = closest;
    RestartAttackClocks();
    OnAttackCicleStart(false);
  }
}

// ---- attacking ----

int BattleDragonController::GetAttackStep(int deltaMillis) const {
  const int slow = _dragonModel->GetAttackSpeedSlowFactor();
  const int rage = slow < kStunFactor ? _dragonModel->GetAttackSpeedRageFactor() : 0;
  return deltaMillis - deltaMillis * slow / 100 + deltaMillis * rage / 100;
}

void BattleDragonController::RestartAttackClocks() {
  const int cycle = _dragonModel->GetAttackSpeed();
  _millisSinceLastAttackStarted = std::max(std::min(_millisSinceLastAttackStarted, cycle), 0);
  _millisSinceLastAttack = cycle - _dragonModel->GetFirstAttackSpeed() + _millisSinceLastAttackStarted;
  if (_millisSinceLastAttack > cycle) _millisSinceLastAttack -= cycle;
}

void BattleDragonController::IncreaseAttackTimeOffCombat(int deltaMillis) {
  if (IsStunOrFrozen()) return;
  OnIncreaseAttackTimeOffCombat(deltaMillis);
  if (!_justAttacked) return;
  _millisSinceLastAttackStarted += deltaMillis;
  if (_millisSinceLastAttackStarted > _dragonModel->GetAttackSpeed()) {
    _justAttacked = false;
    _millisSinceLastAttackStarted = 0;
  }
}

void BattleDragonController::UpdateAttack(int deltaMillis) {
  if (_dragonModel->IsPropertyOverridden(BehaviourProperty::Attack) || CheckStoneAndChangeState()) return;
  UpdateAttackDragon(deltaMillis);
}

void BattleDragonController::UpdateAttackDragon(int deltaMillis) {
  if (IsStunOrFrozen()) return;
  const int step = GetAttackStep(deltaMillis);
  _millisSinceLastAttack += step;
  _millisSinceLastAttackStarted += step;
  if (_millisSinceLastAttack + (_strikesAtEndOfCycle ? 1 : 0) > _dragonModel->GetAttackSpeed()) {
    _millisSinceLastAttack = 0;
    const bool hasHit = DoDamage();
    const bool isCastle = _attackTarget && _attackTarget->Is(EntityKind::AttackPoint);
    if (!isCastle && (!_attackTarget || !hasHit || !_attackTarget->IsAlive() || TargetIsGonnaBeDead())) {
      ResetTargetOrMoving(false);
      return;
    }
  }
  if (_millisSinceLastAttackStarted < _dragonModel->GetAttackSpeed()) return;
  _millisSinceLastAttack = _dragonModel->GetAttackSpeed() - _dragonModel->GetFirstAttackSpeed();
  _millisSinceLastAttackStarted = 0;
  if (IsCurrentTargetValid(kRangeTolerance)) {
    OnAttackCicleStart(true);
  } else {
    ResetTargetOrMoving(true);
  }
}

bool BattleDragonController::DoDamage() {
  if (!IsTargetValidAndInToDealDamage(_attackTarget)) return false;
  OnDoDamage();
  if (_dragonModel->IsPropertyOverridden(BehaviourProperty::DoDamage)) return true;

  HitInfo hit{GetDamageOnTarget(), _dragonModel->GetInstanceID(), _dragonModel->GetPosition()};
  const auto& behaviours = _dragonModel->GetBehaviours();
  for (std::size_t i = 0; i < behaviours.size(); ++i) {
    const int multiplier = int(behaviours[i]->GetAttackMultiplier(hit));
    if (multiplier != 1) hit.Damage *= multiplier;
  }
  if (_dragonModel->ThrowsProjectile()) {
    GetMap().Launch<ProjectileController>(this, _attackTarget, hit, kProjectileSpeed, false, nullptr, false);
  } else {
    GetMap().Strike(this, _attackTarget, hit);
  }
  OnDidDamage();
  return true;
}

// ---- stones of the own side ----

// A stone that stands in range behind the target makes the dragon give that target up, find it again in the
// next step, and so on: it doesn't strike until the stone has gone. Other players and recorded battles have
// it so.
bool BattleDragonController::CheckStoneAndChangeState() {
  if (!GetMap().IsThereAnyStoneInFrontOfMe(*this, *GetLane(), _dragonModel->GetRange())) {
    _stoneTarget = nullptr;
    return false;
  }
  const bool attacksStone = _attackTarget && _attackTarget->Is(EntityKind::Stone);
  if (attacksStone || _stoneTarget || _dragonModel->GetMoves() != MovementMode::Ground) return false;
  ForgetTargets();
  SetState(DragonState::Moving);
  return true;
}

void BattleDragonController::UpdateMeleeWaitForStone() {
  const int range = _dragonModel->GetRange() + kRangeTolerance;
  if (GetMap().IsThereAnyStoneInFrontOfMe(*this, *GetLane(), range)) return;
  ForgetTargets();
  SetState(DragonState::Moving);
}

void BattleDragonController::UpdateRangeShootThroughtStone(int deltaMillis) {
  const int range = _dragonModel->GetRange() + kRangeTolerance;
  if (!GetMap().IsThereAnyStoneInFrontOfMe(*this, *GetLane(), range)) {
    ForgetTargets();
    SetState(DragonState::Moving);
    return;
  }
  BattleEntityController* closest = FindClosestEnemy(true, false);
  if (!closest) {
    closest = FindClosestEnemy(true, true, {&_stoneTarget, 1});
    if (!closest || IsSameTeam(*closest)) {
      if (DistanceTo(*Engine::Require(_stoneTarget)) <= _dragonModel->GetRadius() + kRangeTolerance) {
        SetState(DragonState::IdleRangeShootThroughtStone);
      } else {
        _movementTarget = _stoneTarget;
        UpdateMovement(ToSeconds(deltaMillis));
        SetState(DragonState::WalkingRangeShootThroughtStone);
      }
      return;
    }
  }
  _attackTarget = closest;
  if (closest->IsAlive()) SetState(DragonState::Attacking);
}

// ---- hits, heals and death ----

void BattleDragonController::Hit(const HitInfo& info) {
  if (_state == DragonState::Dying) return;
  if (_dragonModel->IsPropertyOverridden(BehaviourProperty::GetDamage)) {
    const auto& behaviours = _dragonModel->GetBehaviours();
    for (std::size_t i = 0; i < behaviours.size(); ++i) behaviours[i]->OnHit(info);
    return;
  }
  OnReceiveDamage(info);
  _dragonModel->Hit(info);
  if (IsAlive()) return;
  SetState(DragonState::Dead);
  ForgetTargets();
}

void BattleDragonController::Heal(const HitInfo& info) {
  if (!IsAlive()) return;
  OnReceiveHeal(info);
  _dragonModel->Heal(info);
}

void BattleDragonController::Freeze(const FreezeInfo& info) {
  if (_state == DragonState::Dead || _state == DragonState::Dying ||
      _dragonModel->IsPropertyOverridden(BehaviourProperty::Invulnerable)) {
    return;
  }
  GetMap().Announce(Attach<SlowAttackBehaviourController>(this, info.BehaviourName, info.SlowDuration,
                                                          info.SlowAttackMP, 0));
  Attach<SlowMovementBehaviourController>(this, info.BehaviourName, info.SlowDuration, info.SlowSpeedMP,
                                          true);
}

void BattleDragonController::Kill(bool win) {
  _winBattle = win;
  _dragonModel->SetCurrentHealth(0);
  SetState(DragonState::Dying);
}

std::int32_t BattleDragonController::GetHashCode() const {
  return StateHash(GetExtraDamage(), *_dragonModel, _millisSinceLastAttack, _millisSinceLastAttackStarted,
                   _millisToDeploy) ^
         BattleEntityController::GetHashCode();
}

}  // namespace Game::DeterministicBattle::Controller
