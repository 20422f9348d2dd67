#include "game/battle/units/AreaAttackBehaviours.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/EnemiesInLane.h"
#include "game/battle/units/SpecialProjectiles.h"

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
  return entity && entity->IsAlive() && GetDragon()->IsInRange(*entity, GetModel()->GetRange()) &&
         entity->IsTargetable();
}

void TeslaBehaviourController::Update(int /*deltaMillis*/) {
  BattleDragonController& dragon = *GetDragon();
  if (dragon.GetState() != DragonState::Moving) return;
  BattleDragonController* nearest = nullptr;
  int nearestDistance = std::numeric_limits<int>::max();
  for (BattleLaneController* lane : GetMap().GetLanesAround(*dragon.GetLane(), _adjacentLanes)) {
    ForEachEnemy(dragon, lane->GetDragons(), [&](BattleDragonController& enemy) {
      const int distance = dragon.DistanceTo(enemy);
      if (distance >= nearestDistance || !GetModel()->CanTarget(*enemy.GetModel()) ||
          !dragon.IsTargetValidAndInRange(&enemy, 0)) {
        return;
      }
      nearest = &enemy;
      nearestDistance = distance;
    });
  }
  if (!nearest) return;
  dragon.SetAttackTarget(nearest);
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
      if (GetModel()->CanDamage(*enemy.GetModel()) && dragon.IsTargetValidAndInRange(&enemy, 0)) {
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

}  // namespace Game::DeterministicBattle::Controller
