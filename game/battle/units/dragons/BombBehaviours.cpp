#include "game/battle/units/dragons/BombBehaviours.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/EnemiesInLane.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"

namespace Game::DeterministicBattle::Controller {

// ---- bomb ----

void BombBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (_damageTriggered) return;
  if (newState == DragonState::Dead) {
    Explode();
  } else if (newState == DragonState::Attacking) {
    const BattleEntityController* target = GetDragon()->GetAttackTarget();
    const bool isCastle = target && target->Is(EntityKind::AttackPoint);
    if (isCastle ? _values.ExplodeAtCastleContact : _values.ExplodeAtContact) Explode();
  }
}

void BombBehaviourController::Explode() {
  _damageTriggered = true;
  // Asked now: the dragon forgets it when it dies.
  BattleEntityController* target = GetDragon()->GetAttackTarget();
  const bool isArmed = _values.ExplodeAtContact || _values.ExplodeAtCastleContact || _values.ExplodeAtDead;
  if (!isArmed && !target) {
    OnDie();
    return;
  }
  GetDragon()->Hit({GetModel()->GetCurrentHealth(), GetModel()->GetInstanceID(), GetModel()->GetPosition()});
  if (_values.Radius == 0) {
    ApplyHit(target);
  } else {
    HitAround(target);
  }
  OnExplode();
}

void BombBehaviourController::HitAround(const BattleEntityController* attackTarget) {
  const BattleDragonController& bomb = *GetDragon();
  const Fix64Vector centre = GetMap().GetParticlePosition(bomb.GetPosition());
  Blast blast;
  for (BattleLaneController* lane : GetMap().GetLanesAround(*bomb.GetLane(), _values.AdjacentLanes)) {
    const auto& dragons = lane->GetDragons();
    for (std::size_t i = 0; i < dragons.size(); ++i) {
      if (GetModel()->CanDamage(*dragons[i]->GetModel()) &&
          bomb.DistanceToPosition(centre, *dragons[i]) <= _values.Radius) {
        ApplyHit(dragons[i]);
      }
    }
    ForEachEnemy(bomb, lane->GetObstacles(), [&](ObstacleController& obstacle) {
      const bool isAttackedCastle = &obstacle == attackTarget && obstacle.Is(EntityKind::AttackPoint);
      const bool isReached = isAttackedCastle || bomb.DistanceToPosition(centre, obstacle) < _values.Radius;
      if (isReached && blast.Harms(obstacle)) ApplyHit(&obstacle);
    });
  }
}

void BombBehaviourController::ApplyHit(BattleEntityController* entity) {
  if (!entity) return;
  const bool isDragon = entity->Is(EntityKind::Dragon);
  HitInfo hit{isDragon ? _values.Amount : _values.AmountCastle, GetModel()->GetInstanceID(),
              GetModel()->GetPosition()};
  if (GetDragon()->IsSameTeam(*entity)) {
    if (!isDragon || _values.Effect != ExplodeEffectType::Heal) return;
    hit.Damage = -_values.HealAmount;
  }
  const bool isFreeze = _values.Effect == ExplodeEffectType::Freeze;
  if (isDragon || !isFreeze) GetMap().Strike(GetDragon(), entity, hit);
  if (isFreeze) _values.Freeze.Apply(*GetDragon(), entity, GetBehaviourName(), hit);
}

// ---- coral ----

void CoralBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState != DragonState::Dead || GetMap().IsBattleEnded()) return;
  const BattleDragonController& coral = *GetDragon();
  for (BattleLaneController* lane : GetMap().GetLanesAround(*coral.GetLane(), _adjacentLanes)) {
    ForEachEnemy(coral, lane->GetDragons(), [&](BattleDragonController& enemy) {
      if (enemy.IsAlive() && GetModel()->CanTarget(*enemy.GetModel()) && coral.DistanceTo(enemy) < _distance)
        GetMap().Announce(Attach<RootBehaviourController>(&enemy, GetBehaviourName(), _time));
    });
  }
}

}  // namespace Game::DeterministicBattle::Controller
