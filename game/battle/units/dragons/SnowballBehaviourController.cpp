#include "game/battle/units/dragons/SnowballBehaviourController.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/EnemiesInLane.h"
#include "game/battle/units/towers/DefenseEffects.h"

namespace Game::DeterministicBattle::Controller {

SnowballBehaviourController::SnowballBehaviourController(BattleDragonController* dragon,
                                                         std::string_view name, int rollTime,
                                                         Fix64 rollDamage, Fix64 rollDamageCastle,
                                                         const FreezeEffect& freeze)
    : DragonBehaviourController(dragon, name),
      _attackedEntities(dragon->GetStorage().GetResource()),
      _rollTime(rollTime),
      _rollDamage(rollDamage),
      _rollDamageCastle(rollDamageCastle),
      _freeze(freeze) {}

void SnowballBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  switch (newState) {
    case DragonState::Attacking:
    case DragonState::Idle:
    case DragonState::MeleeWaitForStone:
    case DragonState::PushBack:
      _isCharging = _firstCharge = false;
      QueueRemoval();
      UnRegisterStateChanges();
      break;
    case DragonState::Moving:
      if (std::exchange(_firstCharge, false)) _isCharging = true;
      break;
    default:
      break;
  }
}

void SnowballBehaviourController::Update(int deltaMillis) {
  if (!_isCharging) return;
  _rollTime -= deltaMillis;
  if (GetDragon()->IsStunOrFrozen()) return;
  Fix64Vector position = GetModel()->GetPosition();
  const Fix64 x = std::exchange(position.x, GetDragon()->KeepOnBoard(position.x));
  GetModel()->SetPosition(position);
  if (position.x != x || _rollTime < 1) _isCharging = false;
  HitDragons();
  HitObstacles();
}

HitInfo SnowballBehaviourController::MakeHit(Fix64 damage) const {
  return {damage, GetModel()->GetInstanceID(), GetModel()->GetPosition()};
}

bool SnowballBehaviourController::Meets(BattleEntityController& enemy) {
  if (!GetDragon()->IsInRange(enemy, GetModel()->GetRange()) ||
      std::find(_attackedEntities.begin(), _attackedEntities.end(), &enemy) != _attackedEntities.end()) {
    return false;
  }
  _attackedEntities.push_back(&enemy);
  return true;
}

void SnowballBehaviourController::HitDragons() {
  ForEachEnemy(*GetDragon(), GetDragon()->GetLane()->GetDragons(), [this](BattleDragonController& enemy) {
    if (!GetModel()->CanTarget(*enemy.GetModel()) || GetDragon()->IsBehindMe(enemy) || !Meets(enemy)) return;
    enemy.Hit(MakeHit(_rollDamage));
    enemy.Freeze(_freeze.GetInfo(GetBehaviourName()));
  });
}

void SnowballBehaviourController::HitObstacles() {
  ForEachEnemy(*GetDragon(), GetDragon()->GetLane()->GetObstacles(), [this](ObstacleController& obstacle) {
    if (!obstacle.CanBeAttacked() || !Meets(obstacle)) return;
    if (obstacle.Is(EntityKind::AttackPoint)) {
      HitCastle();
    } else {
      obstacle.Hit(MakeHit(_rollDamage));
    }
  });
}

void SnowballBehaviourController::HitCastle() {
  TeamController* castle = GetMap().GetEnemyOf(*GetDragon()->GetTeamModel());
  SlowDefenses(*castle, GetBehaviourName(), _freeze.CastleTime, _freeze.CastleAttackFactor);
  castle->Hit(MakeHit(_rollDamageCastle));
}

}  // namespace Game::DeterministicBattle::Controller
