#include "game/battle/units/dragons/AreaAttackBehaviours.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/EnemiesInLane.h"
#include "game/battle/units/dragons/AbilityParts.h"
#include "game/battle/units/projectiles/SpecialProjectiles.h"

namespace Game::DeterministicBattle::Controller {

// ---- tesla ----

TeslaBehaviourController::TeslaBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                   bool adjacentLanes)
    : DragonBehaviourController(dragon, name), _adjacentLanes(adjacentLanes) {
  AddProperty(BehaviourProperty::DoDamage);
  AddProperty(BehaviourProperty::ValidateTarget);
  dragon->OnDoDamage.Add(this, &TeslaBehaviourController::Attack);
}

bool TeslaBehaviourController::IsTargetValid(BattleEntityController* entity) const {
  const BattleDragonController& dragon = *GetDragon();
  if (!dragon.CanReach(entity)) return false;
  // One behind it, or of another lane, gets no discharge.
  if (entity->Is(EntityKind::Stone)) return dragon.FindObstacleInRange() != nullptr;
  return dragon.IsInLanesAround(*entity, _adjacentLanes);
}

void TeslaBehaviourController::Update(int /*deltaMillis*/) {
  BattleDragonController& dragon = *GetDragon();
  // An obstacle draws the discharge, and before a stone the dragon gives up any other target.
  if (dragon.GetState() != DragonState::Moving || dragon.FindObstacleInRange()) return;
  Nearest<BattleDragonController> nearest;
  for (BattleLaneController* lane : GetMap().GetLanesAround(*dragon.GetLane(), _adjacentLanes)) {
    ForEachEnemy(dragon, lane->GetDragons(), [&](BattleDragonController& enemy) {
      if (GetModel()->CanTarget(*enemy.GetModel()) && dragon.IsTargetValidAndInRange(&enemy, 0)) {
        nearest.Offer(&enemy, dragon.DistanceTo(enemy));
      }
    });
  }
  if (!nearest.Entity) return;
  dragon.SetAttackTarget(nearest.Entity);
  dragon.SetState(DragonState::Attacking);
}

void TeslaBehaviourController::Attack() {
  BattleDragonController& dragon = *GetDragon();
  if (ObstacleController* obstacle = dragon.FindObstacleInRange()) {
    Strike(*obstacle);
    return;
  }
  for (BattleLaneController* lane : GetMap().GetLanesAround(*dragon.GetLane(), _adjacentLanes)) {
    ForEachEnemy(dragon, lane->GetDragons(), [&](BattleDragonController& enemy) {
      if (GetModel()->CanDamage(*enemy.GetModel()) && dragon.IsTargetValid(&enemy, true) &&
          dragon.DistanceToXY(enemy) < dragon.GetReachTo(enemy)) {
        Strike(enemy);
      }
    });
  }
}

void TeslaBehaviourController::Strike(BattleEntityController& target) {
  const HitInfo hit{GetDragon()->GetDamage(), GetModel()->GetInstanceID(), Fix64Vector::zero};
  if (GetModel()->ThrowsProjectile()) {
    GetMap().Launch<ProjectileController>(GetDragon(), &target, hit, BattleDragonController::kProjectileSpeed,
                                          false, nullptr, true);
  } else {
    target.Hit(hit);
  }
}

// ---- spike ----

SpikeBehaviourController::SpikeBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                   int distance)
    : DragonBehaviourController(dragon, name), _distance(distance) {
  AddProperty(BehaviourProperty::DoDamage);
  dragon->OnDoDamage.Add(this, &SpikeBehaviourController::Attack);
}

void SpikeBehaviourController::Attack() {
  const BattleDragonController& dragon = *GetDragon();
  const HitInfo hit{dragon.GetDamage(), GetModel()->GetInstanceID(), dragon.GetPosition()};
  const auto thrust = [&](BattleEntityController& enemy) {
    if (dragon.IsInRange(enemy, _distance) && !dragon.IsBehindMe(enemy)) enemy.Hit(hit);
  };
  BattleLaneController& lane = *dragon.GetLane();
  ForEachEnemy(dragon, lane.GetDragons(), [&](BattleDragonController& enemy) {
    if (GetModel()->CanTarget(*enemy.GetModel())) thrust(enemy);
  });
  ForEachEnemy(dragon, lane.GetObstacles(), thrust);
}

// ---- thrown projectiles ----

ThrowProjectilesBehaviourController::ThrowProjectilesBehaviourController(
    BattleDragonController* dragon, std::string_view name, int radius, int projectileSpeed,
    int projectileFiringAngle, bool parabollicBehaviour, bool adjacentLanes)
    : DragonBehaviourController(dragon, name),
      _radius(radius),
      _projectileSpeed(projectileSpeed),
      _projectileFiringAngle(projectileFiringAngle),
      _parabollicBehaviour(parabollicBehaviour),
      _adjacentLanes(adjacentLanes) {
  AddProperty(BehaviourProperty::DoDamage);
  dragon->OnDoDamage.Add(this, &ThrowProjectilesBehaviourController::Shoot);
}

void ThrowProjectilesBehaviourController::Shoot() {
  BattleDragonController* dragon = GetDragon();
  // What another ability has just struck may have been the dragon's end.
  if (!dragon->GetAttackTarget()) return;
  _attackTarget = dragon->GetAttackTarget();
  const HitInfo hit{dragon->GetDamageOnTarget(), GetModel()->GetInstanceID(),
                    GetMap().GetParticlePosition(_attackTarget->GetPosition())};
  const auto explode = ProjectileController::ExplosionCallback::Unguarded(
      this, &ThrowProjectilesBehaviourController::OnProjectileExplodeInRadius);
  if (_parabollicBehaviour) {
    GetMap().Launch<ParabollicProjectileController>(dragon, _attackTarget, hit, _projectileSpeed, false,
                                                    _projectileFiringAngle, explode);
  } else {
    GetMap().Launch<ProjectileController>(dragon, _attackTarget, hit, _projectileSpeed, false,
                                          _radius >= 1 ? explode : nullptr, false);
  }
}

void ThrowProjectilesBehaviourController::OnProjectileExplodeInRadius(const Fix64Vector& explosionPosition) {
  const BattleDragonController& dragon = *GetDragon();
  const int dealer = GetModel()->GetInstanceID();
  const HitInfo hit{dragon.GetDamageOnTarget(), dealer, explosionPosition};
  const HitInfo castleHit{dragon.GetCastleDamage(), dealer, explosionPosition};
  if (_attackTarget->Is(EntityKind::AttackPoint)) {
    _attackTarget->Hit(castleHit);
    return;
  }
  // Around the target as it stands now, not where the projectile came down.
  const Fix64Vector centre = GetMap().GetParticlePosition(_attackTarget->GetPosition());
  const auto isReached = [&](const BattleEntityController& enemy) {
    return dragon.DistanceToPosition(centre, enemy) <= _radius;
  };
  bool hasHitCastle = false;
  for (BattleLaneController* lane : GetMap().GetLanesAround(*dragon.GetLane(), _adjacentLanes)) {
    ForEachEnemy(dragon, lane->GetDragons(), [&](BattleDragonController& enemy) {
      if (GetModel()->CanTarget(*enemy.GetModel()) && isReached(enemy)) enemy.Hit(hit);
    });
    ForEachEnemy(dragon, lane->GetObstacles(), [&](ObstacleController& obstacle) {
      if (!isReached(obstacle)) return;
      if (!obstacle.Is(EntityKind::AttackPoint)) {
        obstacle.Hit(hit);
      } else if (!std::exchange(hasHitCastle, true)) {
        obstacle.Hit(castleHit);
      }
    });
  }
}

// ---- shuriken ----

ShurikenBehaviourController::ShurikenBehaviourController(BattleDragonController* dragon,
                                                         std::string_view name, int radius, int bounces,
                                                         bool adjacentLanes)
    : DragonBehaviourController(dragon, name),
      _radius(radius),
      _bounces(bounces),
      _adjacentLanes(adjacentLanes) {
  AddProperty(BehaviourProperty::DoDamage);
  dragon->OnDoDamage.Add(this, &ShurikenBehaviourController::Shoot);
}

void ShurikenBehaviourController::Shoot() {
  const HitInfo hit{GetDragon()->GetDamage(), GetModel()->GetInstanceID(), Fix64Vector::zero};
  GetMap().Launch<RicochetProjectileController>(GetDragon(), GetDragon()->GetAttackTarget(), hit,
                                                BattleDragonController::kProjectileSpeed, _radius, _bounces,
                                                _adjacentLanes);
}

// ---- axe ----

AxeDamageBehaviourController::AxeDamageBehaviourController(BattleDragonController* dragon,
                                                           std::string_view name, int distance)
    : DragonBehaviourController(dragon, name), _distance(distance) {
  AddProperty(BehaviourProperty::DoDamage);
  AddProperty(BehaviourProperty::ValidateTarget);
  AddProperty(BehaviourProperty::ValidateTargetToDealDamage);
  AddProperty(BehaviourProperty::StartMovingAfterEnemyDies);
  dragon->OnDoDamage.Add(this, &AxeDamageBehaviourController::Attack);
}

bool AxeDamageBehaviourController::IsReached(const BattleEntityController* entity, int distance) const {
  return entity && entity->IsAlive() && GetDragon()->DistanceTo(*entity) <= distance &&
         entity->IsTargetable() && GetDragon()->IsInOwnLane(*entity);
}

bool AxeDamageBehaviourController::IsTargetValid(BattleEntityController* entity) const {
  return IsReached(entity, GetModel()->GetRange());
}

bool AxeDamageBehaviourController::IsTargetValidToDealDamage(BattleEntityController* entity) const {
  return IsReached(entity, _distance);
}

void AxeDamageBehaviourController::Attack() {
  BattleDragonController* self = GetDragon();
  const HitInfo hit{self->GetDamage(), GetModel()->GetInstanceID(), Fix64Vector::zero};
  const HitInfo castleHit{self->GetCastleDamage(), hit.DamageDealerId, hit.DamagePosition};
  ForEachEnemy(*self, self->GetLane()->GetDragons(), [&](BattleDragonController& enemy) {
    if (GetModel()->CanDamage(*enemy.GetModel()) && self->DistanceTo(enemy) <= _distance)
      GetMap().Strike(self, &enemy, hit);
  });
  ForEachEnemy(*self, self->GetLane()->GetObstacles(), [&](ObstacleController& obstacle) {
    if (self->DistanceTo(obstacle) <= _distance)
      obstacle.Hit(obstacle.Is(EntityKind::AttackPoint) ? castleHit : hit);
  });
}

// ---- bomber ----

BomberBehaviourController::BomberBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                     int radius, bool adjacentLanes)
    : DragonBehaviourController(dragon, name), _radius(radius), _adjacentLanes(adjacentLanes) {
  AddProperty(BehaviourProperty::DoDamage);
  AddProperty(BehaviourProperty::ValidateTarget);
  dragon->OnDoDamage.Add(this, &BomberBehaviourController::DropBomb);
}

bool BomberBehaviourController::IsTargetValid(BattleEntityController* entity) const {
  const BattleDragonController& self = *GetDragon();
  if (!entity || !entity->IsAlive() || !entity->IsTargetable() || !self.IsInOwnLane(*entity)) return false;
  const int range = self.GetReachTo(*entity);
  // The bomber may have flown past its target, but not too far.
  return self.DistanceTo(*entity) < range && self.IsAheadOrJustBehind(*entity, range);
}

void BomberBehaviourController::DropBomb() {
  const Fix64Vector ground = GetMap().GetParticlePosition(GetDragon()->GetPosition());
  auto* dropPoint = GetMap().Make<BattleEntityController>();
  dropPoint->GetModel()->SetPosition(ground);
  const HitInfo hit{GetDragon()->GetDamageOnTarget(), GetModel()->GetInstanceID(), ground};
  GetMap().Launch<ProjectileController>(GetDragon(), dropPoint, hit, BattleDragonController::kProjectileSpeed,
                                        false,
                                        ProjectileController::ExplosionCallback::Unguarded(
                                            this, &BomberBehaviourController::OnExplosionCallback),
                                        false);
}

void BomberBehaviourController::OnExplosionCallback(const Fix64Vector& /*explosionPosition*/) {
  BattleDragonController* self = GetDragon();
  const Fix64Vector centre = GetMap().GetParticlePosition(self->GetPosition());
  const HitInfo hit{self->GetDamage(), GetModel()->GetInstanceID(), centre};
  const HitInfo castleHit{self->GetCastleDamage(), hit.DamageDealerId, centre};
  Blast blast;
  for (BattleLaneController* lane : GetMap().GetLanesAround(*self->GetLane(), _adjacentLanes)) {
    ForEachEnemy(*self, lane->GetDragons(), [&](BattleDragonController& enemy) {
      if (GetModel()->CanDamage(*enemy.GetModel()) && self->DistanceToPosition(centre, enemy) <= _radius)
        GetMap().Strike(self, &enemy, hit);
    });
    ForEachEnemy(*self, lane->GetObstacles(), [&](ObstacleController& obstacle) {
      if (self->DistanceToPosition(centre, obstacle) <= _radius && blast.Harms(obstacle))
        obstacle.Hit(obstacle.Is(EntityKind::AttackPoint) ? castleHit : hit);
    });
  }
}

// ---- chain lightning ----

ElectricChainBehaviourController::ElectricChainBehaviourController(BattleDragonController* dragon,
                                                                   std::string_view name, int distance,
                                                                   int multiplier, bool adjacentLanes,
                                                                   int maxTimes)
    : DragonBehaviourController(dragon, name),
      _propagationDistance(distance),
      _hitEnemies(dragon->GetStorage().GetResource()),
      _multiplier(multiplier),
      _adjacentLanes(adjacentLanes),
      _maxTimes(maxTimes) {
  AddProperty(BehaviourProperty::DoDamage);
  dragon->OnDoDamage.Add(this, &ElectricChainBehaviourController::Attack);
}

void ElectricChainBehaviourController::Attack() {
  _hitEnemies.clear();
  BattleEntityController* target = GetDragon()->GetAttackTarget();
  Fix64 damage = GetDragon()->GetDamage();
  for (int hop = 0; target && hop < _maxTimes; ++hop) {
    damage += GetDragon()->GetDamage() * _multiplier / 100 * hop;
    target->Hit({damage, GetModel()->GetInstanceID(), GetDragon()->GetPosition()});
    _hitEnemies.push_back(target);
    target = ClosesNonHitEnemy(target);
  }
}

BattleDragonController* ElectricChainBehaviourController::ClosesNonHitEnemy(
    BattleEntityController* source) const {
  if (!source->Is(EntityKind::Dragon)) return nullptr;
  Nearest<BattleDragonController> nearest{.Distance = _propagationDistance};
  for (BattleLaneController* lane : GetMap().GetLanesAround(*GetDragon()->GetLane(), _adjacentLanes)) {
    if (GetMap().IsThereAnyStoneInFrontOfMe(*GetDragon(), *lane, _propagationDistance)) continue;
    for (BattleDragonController* dragon : lane->GetDragons()) {
      if (dragon->IsAlive() && source->IsSameTeam(*dragon) && GetModel()->CanTarget(*dragon->GetModel()) &&
          std::find(_hitEnemies.begin(), _hitEnemies.end(), dragon) == _hitEnemies.end()) {
        nearest.Offer(dragon, source->DistanceTo(*dragon));
      }
    }
  }
  return nearest.Entity;
}

// ---- burst ----

FuguBehaviourController::FuguBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                 int distance, bool adjacentLanes)
    : DragonBehaviourController(dragon, name), _adjacentLanes(adjacentLanes) {
  GetModel()->SetRange(distance);
  AddProperty(BehaviourProperty::DoDamage);
  dragon->OnDoDamage.Add(this, &FuguBehaviourController::Attack);
}

void FuguBehaviourController::Attack() {
  if (ObstacleController* obstacle = GetDragon()->FindObstacleInRange()) {
    HitTarget(obstacle, false);
    return;
  }
  for (BattleLaneController* lane : GetMap().GetLanesAround(*GetDragon()->GetLane(), _adjacentLanes)) {
    ForEachEnemy(*GetDragon(), lane->GetDragons(), [this](BattleDragonController& enemy) {
      if (enemy.IsAlive() && GetModel()->CanDamage(*enemy.GetModel()) &&
          GetDragon()->IsInRange(enemy, GetDragon()->GetReachTo(enemy)) && enemy.IsTargetable()) {
        HitTarget(&enemy, _adjacentLanes);
      }
    });
  }
}

void FuguBehaviourController::HitTarget(BattleEntityController* target, bool adjacentLanes) {
  HitInfo hit{GetDragon()->GetDamage(), GetModel()->GetInstanceID(), GetDragon()->GetPosition()};
  if (!GetModel()->ThrowsProjectile()) {
    target->Hit(hit);
    return;
  }
  hit.DamagePosition = GetDragon()->GetAttackTarget()->GetPosition();
  GetMap().Launch<ProjectileController>(GetDragon(), target, hit, BattleDragonController::kProjectileSpeed,
                                        adjacentLanes, nullptr, true);
}

}  // namespace Game::DeterministicBattle::Controller
