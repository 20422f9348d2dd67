#include "game/battle/units/dragons/DeathBehaviours.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/EnemiesInLane.h"
#include "game/battle/units/LaneObstacles.h"
#include "game/battle/units/dragons/AbilityParts.h"
#include "game/battle/units/projectiles/SpecialProjectiles.h"

namespace Game::DeterministicBattle::Controller {

// ---- run and explosion ----

SpecialDeathAnimationBehaviourController::SpecialDeathAnimationBehaviourController(
    BattleDragonController* dragon, std::string_view name, Fix64 damage, int radius, Fix64 deathDistance,
    int deathDelayMillis, bool adjacentLanes)
    : DragonBehaviourController(dragon, name),
      _damage(damage),
      _radius(radius),
      _deathDistance(deathDistance),
      _adjacentLanes(adjacentLanes),
      _deathDelay(deathDelayMillis),
      _deathDelayMillis(deathDelayMillis),
      _movementSpeed(deathDistance / deathDelayMillis * 1000) {
  AddProperty(BehaviourProperty::Death);
}

void SpecialDeathAnimationBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState != DragonState::Dead || GetMap().IsBattleEnded()) return;
  UnRegisterStateChanges();
  BattleDragonController& dragon = *GetDragon();
  TeamAttackPointController* castle = dragon.FindEnemyCastle();
  if (castle && dragon.DistanceTo(*castle) < GetModel()->GetRange()) {
    RemoveProperty(BehaviourProperty::Death);
    return;
  }
  GetModel()->SetCurrentHealth(1);
  _deathMovementTarget = castle;
  _isDead = true;
  _deathPosition = dragon.GetPosition();
  _deathPosition.x += dragon.GetTeamModel()->IsLeftsidePlayer() ? _deathDistance : -_deathDistance;
  _deathPosition.x = dragon.KeepOnBoard(_deathPosition.x);
  GetModel()->SetSpeed(_movementSpeed);
  OnDeathStarts();
}

void SpecialDeathAnimationBehaviourController::Update(int deltaMillis) {
  if (!_isDead) return;
  FlyTowards(*GetModel(), _deathPosition, _movementSpeed, Fix64(deltaMillis) / 1000);
  _deathDelayMillis -= deltaMillis;
  if (_deathDelayMillis >= 1) return;
  _isDead = false;
  Explode();
}

void SpecialDeathAnimationBehaviourController::Explode() {
  OnExplode();
  GetDragon()->Hit({GetModel()->GetCurrentHealth(), -1, Fix64Vector::zero});
  const Fix64Vector centre = GetMap().GetParticlePosition(GetModel()->GetPosition());
  for (BattleLaneController* lane : GetMap().GetLanesAround(*GetDragon()->GetLane(), _adjacentLanes)) {
    HitLane(*lane, centre);
  }
  RemoveProperty(BehaviourProperty::Death);
}

void SpecialDeathAnimationBehaviourController::HitLane(BattleLaneController& lane,
                                                       const Fix64Vector& centre) {
  const BattleDragonController& dragon = *GetDragon();
  const auto isReached = [&](const BattleEntityController& enemy) {
    return dragon.DistanceToPosition(centre, enemy) <= _radius;
  };
  const HitInfo hit{_damage, GetModel()->GetInstanceID(), dragon.GetPosition()};
  ForEachEnemy(dragon, lane.GetDragons(), [&](BattleDragonController& enemy) {
    if (GetModel()->CanDamage(*enemy.GetModel()) && isReached(enemy)) enemy.Hit(hit);
  });
  ForEachEnemy(dragon, lane.GetObstacles(), [&](ObstacleController& obstacle) {
    if (!isReached(obstacle)) return;
    if (obstacle.Is(EntityKind::AttackPoint)) {
      obstacle.Hit({dragon.GetDamage(), hit.DamageDealerId, hit.DamagePosition});
    } else if (obstacle.CanBeSecondaryAttacked()) {
      obstacle.Hit(hit);
    }
  });
}

// ---- dragons ----

SpawnOnDeathBehaviourController::SpawnOnDeathBehaviourController(BattleDragonController* dragon,
                                                                 std::string_view name, int spawnedId,
                                                                 int spawnedAmount, int deathDelayMillis,
                                                                 bool adjacentLanes, bool spawnSameLane)
    : DragonBehaviourController(dragon, name),
      _spawnedId(spawnedId),
      _spawnedAmount(spawnedAmount),
      _deathDelayMillis(deathDelayMillis),
      _adjacentLanes(adjacentLanes),
      _spawnSameLane(spawnSameLane) {}

void SpawnOnDeathBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState != DragonState::Dead || GetMap().IsBattleEnded()) return;
  UnRegisterStateChanges();
  auto* spawner = GetMap().Make<SpawnDragonsController>(_spawnedId, _spawnedAmount, GetModel()->GetLevel(),
                                                        _deathDelayMillis, _adjacentLanes, _spawnSameLane);
  spawner->GetModel()->SetTeam(GetModel()->GetTeam());
  spawner->GetModel()->SetPosition(GetModel()->GetPosition());
  GetDragon()->GetLane()->AddObstacle(spawner);
  GetMap().Announce(spawner);
}

// ---- wave ----

void WaveBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState != DragonState::Dead || GetMap().IsBattleEnded()) return;
  // Several hits in one step may each ask for the death.
  UnRegisterStateChanges();
  if (TeamAttackPointController* castle = GetDragon()->FindEnemyCastle()) {
    GetMap().Launch<WaveProjectileController>(GetDragon(), castle, HitInfo{0, 0, Fix64Vector::zero}, _speed,
                                              false);
  }
  QueueRemoval();
}

}  // namespace Game::DeterministicBattle::Controller
