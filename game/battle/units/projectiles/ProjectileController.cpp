#include "game/battle/units/projectiles/ProjectileController.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/sim/StateHash.h"

namespace Game::DeterministicBattle::Controller {

ProjectileController::ProjectileController(MapController& map, BattleEntityController* sender,
                                           BattleEntityController* target, const HitInfo& hitInfo, int speed,
                                           bool adjacentLanes, std::optional<int> delayMillis,
                                           ExplosionCallback explosionCallback, bool updateRotation)
    : BattleEntityController(map, EntityKind::Projectile),
      _updateRotation(updateRotation),
      _adjacentLanes(adjacentLanes),
      _explosionCallback(std::move(explosionCallback)),
      _hasDelay(delayMillis.has_value()),
      _delayTime(delayMillis.value_or(0)),
      _currentDelayTime(_delayTime) {
  Init(sender, target, hitInfo, speed);
}

ProjectileController::ProjectileController(MapController& map, BattleEntityController* sender,
                                           BattleEntityController* target, const HitInfo& hitInfo, int speed,
                                           bool adjacentLanes, ExplosionCallback explosionCallback,
                                           bool updateRotation)
    : ProjectileController(map, sender, target, hitInfo, speed, adjacentLanes, std::nullopt,
                           std::move(explosionCallback), updateRotation) {}

void ProjectileController::Init(BattleEntityController* sender, BattleEntityController* target,
                                const HitInfo& hitInfo, int speed) {
  _isAlive = true;
  _waitForFirstFrame = true;
  _sender = Engine::Require(sender);
  _target = Engine::Require(target);
  _hitInfo = hitInfo;
  _speed = speed;
  GetModel()->SetTeam(sender->GetTeamModel());
  GetModel()->SetPosition(sender->GetPosition());
}

bool ProjectileController::CanTarget(const BattleDragonModel& other) const {
  if (!_sender->Is(EntityKind::Dragon) && !_sender->Is(EntityKind::Defense)) return true;
  return static_cast<const BattleUnitModel*>(_sender->GetModel())->BattleUnitModel::CanTarget(other);
}

void ProjectileController::Update(int deltaMillis) {
  if (!_isAlive) return;
  const Fix64Vector targetPos = _target->GetPosition();
  if (_speed == kAtOnce) {
    UpdateAtOnce(targetPos);
    return;
  }
  if (IsDelayed(deltaMillis)) return;
  const Fix64Vector way = targetPos - GetPosition();
  if (way.GetSqrMagnitude() >= 1) {
    _direction = way.GetNormalized();
    const Fix64Vector step = _direction * _speed * (Fix64(deltaMillis) / 1000);
    if (step.GetSqrMagnitude() < way.GetSqrMagnitude()) {
      GetModel()->SetPosition(GetPosition() + step);
      return;
    }
  }
  GetModel()->SetPosition(targetPos);
  Arrive(targetPos, targetPos);
}

void ProjectileController::UpdateAtOnce(const Fix64Vector& targetPos) {
  if (_waitForFirstFrame) {
    _waitForFirstFrame = false;
    return;
  }
  _target->SetExtraDamage(_target->GetExtraDamage() - _hitInfo.Damage);
  if (_explosionCallback) {
    _explosionCallback(targetPos);
    _isAlive = false;
  }
  DoDamage(targetPos);
}

bool ProjectileController::IsDelayed(int deltaMillis) {
  if (!_hasDelay) return false;
  _currentDelayTime -= deltaMillis;
  return _hasDelay = _currentDelayTime > 0;
}

void ProjectileController::Arrive(const Fix64Vector& callbackPos, const Fix64Vector& targetPos) {
  if (!_explosionCallback) {
    DoDamage(targetPos);
    return;
  }
  _explosionCallback(callbackPos);
  _isAlive = false;
}

void ProjectileController::DoDamage(const Fix64Vector& targetPos) {
  if (!_target || (!_target->Is(EntityKind::Obstacle) && !_target->Is(EntityKind::Dragon))) return;
  _hitInfo.DamagePosition = targetPos;
  _target->Hit(_hitInfo);
  if (!_target->IsAlive()) _target = nullptr;
  _isAlive = false;
}

std::int32_t ProjectileController::GetHashCode() const {
  return StateHash(_speed, _direction, _hitInfo, _delayTime, _currentDelayTime) ^
         BattleEntityController::GetHashCode();
}

// ---- without flight ----

void MeleeProjectileController::Start(BattleEntityController* sender, BattleEntityController* target,
                                      const HitInfo& hitInfo) {
  Init(sender, target, hitInfo, kAtOnce);
  target->SetExtraDamage(target->GetExtraDamage() + hitInfo.Damage);
}

// ---- along an arc ----

namespace {
/// 9.81 as a single-precision number has it.
constexpr Fix64 kGravity = Fix64::FromRaw(42133630976);
}  // namespace

ParabollicProjectileController::ParabollicProjectileController(MapController& map,
                                                               BattleEntityController* sender,
                                                               BattleEntityController* target,
                                                               const HitInfo& hitInfo, int speed,
                                                               bool adjacentLanes, int firingAngle,
                                                               ExplosionCallback explosionCallback)
    : ParabollicProjectileController(map, sender, target, hitInfo, speed, adjacentLanes, firingAngle,
                                     std::nullopt, std::move(explosionCallback)) {}

ParabollicProjectileController::ParabollicProjectileController(
    MapController& map, BattleEntityController* sender, BattleEntityController* target,
    const HitInfo& hitInfo, int speed, bool adjacentLanes, int firingAngle, std::optional<int> delayMillis,
    ExplosionCallback explosionCallback)
    : ProjectileController(map, sender, target, hitInfo, speed, adjacentLanes, delayMillis,
                           std::move(explosionCallback), true) {
  SetProjectile(speed, firingAngle);
}

ParabollicProjectileController::ParabollicProjectileController(
    MapController& map, BattleEntityController* sender, BattleEntityController* target,
    const HitInfo& hitInfo, int speed, bool adjacentLanes, int firingAngle, Fix64Vector offset)
    : ProjectileController(map, sender, target, hitInfo, speed, adjacentLanes, nullptr, true) {
  if (!sender->GetTeamModel()->IsLeftsidePlayer()) offset.x = -offset.x;
  GetModel()->SetPosition(GetPosition() + offset);
  SetProjectile(speed, firingAngle);
}

void ParabollicProjectileController::SetProjectile(int speed, int firingAngle) {
  _gravity = kGravity * speed;
  const Fix64Vector way = _target->GetPosition() - GetPosition();
  const Fix64 distance = way.GetMagnitude();
  const Fix64 angle = Fix64Math::Deg2Rad(firingAngle);
  const Fix64 reach = _gravity > 0 ? Fix64::Sin(2 * angle) / _gravity : 0;
  // Where there is no way or no arc, the projectile lands in its first step.
  if (distance <= 0 || reach <= 0) return;
  const Fix64 start = Fix64::Sqrt(distance / reach);
  _vx = start * Fix64::Cos(angle);
  _vz = start * Fix64::Sin(angle);
  if (_vx == 0) return;
  _landing = _target->GetPosition();
  _flightDuration = Fix64::Abs(distance / _vx);
  _forward = way.GetNormalized();
}

void ParabollicProjectileController::Update(int deltaMillis) {
  if (!_isAlive || IsDelayed(deltaMillis)) return;
  if (_elapsed >= _flightDuration) {
    Arrive(GetPosition(), _landing);
    return;
  }
  const Fix64 deltaSeconds = Fix64(deltaMillis) / 1000;
  constexpr Fix64Vector kUp{0, 0, 1};
  const Fix64Vector velocity = _forward * _vx + kUp * (_vz - _gravity * _elapsed);
  GetModel()->SetPosition(GetPosition() + velocity * deltaSeconds);
  _elapsed += deltaSeconds;
}

}  // namespace Game::DeterministicBattle::Controller
