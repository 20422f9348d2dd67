#include "game/battle/units/dragons/DragonEffects.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/Accumulator.h"

namespace Game::DeterministicBattle::Controller {

// ---- melt ----

MeltOverTimeBehaviourController::MeltOverTimeBehaviourController(BattleDragonController* dragon,
                                                                 std::string_view name, int time)
    : DragonBehaviourController(dragon, name), _healthByTime(GetModel()->GetMaxHealth() / time) {}

void MeltOverTimeBehaviourController::Update(int deltaMillis) {
  const Fix64 damage = Accumulate(_accumulatedDamage, _healthByTime * deltaMillis);
  if (damage > 0) GetDragon()->Hit({damage, -1, Fix64Vector::zero});
}

void MeltOverTimeBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState == DragonState::Moving) OnWalkStarts();
}

// ---- poison ----

PoisonBehaviourController::PoisonBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                     int timeBetweenDamage, int duration, Fix64 damage)
    : DragonBehaviourController(dragon, name),
      _timeBetweenDamage(timeBetweenDamage),
      _currentTimeToDamage(timeBetweenDamage),
      _damage(damage) {
  _timeRemaining = duration;
}

void PoisonBehaviourController::OnAttach() {
  GetMap().Announce(this);
}

void PoisonBehaviourController::Update(int deltaMillis) {
  _timeRemaining -= deltaMillis;
  if (_timeRemaining <= 0) {
    QueueRemoval();
    return;
  }
  _currentTimeToDamage -= deltaMillis;
  if (_currentTimeToDamage > 0) return;
  _currentTimeToDamage = _timeBetweenDamage;
  GetDragon()->Hit({_damage, -1, Fix64Vector::zero});
}

// ---- rage ----

RageBehaviourController::RageBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                 int rageFactor, int exitTime)
    : DragonBehaviourController(dragon, name), _rageFactor(rageFactor) {
  _timeRemaining = exitTime;
}

void RageBehaviourController::Update(int deltaMillis) {
  _timeRemaining -= deltaMillis;
  if (_timeRemaining > 0) return;
  AddRage(-_rageFactor);
  QueueRemoval();
}

void RageAttackBehaviourController::AddRage(int share) {
  GetModel()->SetAttackSpeedRageFactor(GetModel()->GetAttackSpeedRageFactor() + share);
}

RageMovementBehaviourController::RageMovementBehaviourController(BattleDragonController* dragon,
                                                                 std::string_view name, int rageFactor,
                                                                 int exitTime, bool showEffect)
    : RageBehaviourController(dragon, name, rageFactor, exitTime), _showEffect(showEffect) {}

void RageMovementBehaviourController::OnAttach() {
  RageBehaviourController::OnAttach();
  if (_showEffect) GetMap().Announce(this);
}

void RageMovementBehaviourController::AddRage(int share) {
  GetModel()->SetMovementSpeedRageFactor(GetModel()->GetMovementSpeedRageFactor() + share);
}

// ---- rejuvenation ----

RejuvenationBehaviourController::RejuvenationBehaviourController(BattleDragonController* dragon,
                                                                 std::string_view name, int distance,
                                                                 int duration, int healAmount)
    : DragonBehaviourController(dragon, name),
      _healAmount(healAmount),
      _movementSpeed(distance / (Fix64(duration) / 1000)),
      _lastSpeed(GetModel()->GetSpeed()) {
  _timeRemaining = duration;
  AddProperty(BehaviourProperty::FindTarget);
}

void RejuvenationBehaviourController::OnAttach() {
  GetModel()->SetSpeed(_movementSpeed);
  GetDragon()->ForgetTargets();
  UpdateBehav(_timeRemaining);
  GetDragon()->SetState(DragonState::MovingBackwards);
}

void RejuvenationBehaviourController::UpdateBehav(int duration) {
  auto* running = GetModel()->FindBehaviour<RejuvenationBehaviourController>();
  // Of two that come in one step, the first one isn't active yet.
  for (BaseBehaviorController* behaviour : GetModel()->GetBehavioursToAdd()) {
    if (!running) running = dynamic_cast<RejuvenationBehaviourController*>(behaviour);
  }
  if (running != this) {
    running->_timeRemaining = duration;
    QueueRemoval();
  } else {
    GetMap().Announce(this);
  }
}

void RejuvenationBehaviourController::Update(int deltaMillis) {
  // A charge that has ended meanwhile gave the dragon its own speed back, for good.
  if (GetModel()->GetSpeed() == GetModel()->GetOriginalSpeed()) _lastSpeed = GetModel()->GetSpeed();
  _timeRemaining -= deltaMillis;
  if (_timeRemaining <= 0) {
    GetModel()->SetSpeed(_lastSpeed);
    // Also of attack, which the end of a stun may have given it on the way.
    GetDragon()->ForgetTargets();
    RemoveProperty(BehaviourProperty::FindTarget);
    GetDragon()->SetState(DragonState::Moving);
    QueueRemoval();
    return;
  }
  GetDragon()->SetMovementTarget(FindMovementTarget());
  CheckStonesBehind();
  const Fix64 heal = AccumulateWhole(_accumulatedHealAmount, Fix64(deltaMillis * _healAmount) / 1000);
  if (heal > 0) GetDragon()->Heal({heal, -1, Fix64Vector::zero});
}

BattleEntityController* RejuvenationBehaviourController::FindMovementTarget() const {
  const BattleDragonController& dragon = *GetDragon();
  BattleEntityController* nearest = nullptr;
  int nearestDistance = std::numeric_limits<int>::max();
  for (ObstacleController* obstacle : dragon.GetLane()->GetObstacles()) {
    if (!obstacle->CanBeAttacked() || !obstacle->IsAlive()) continue;
    if (!obstacle->CanBeAttackedBothTeams() && !dragon.IsSameTeam(*obstacle)) continue;
    const bool isStone = obstacle->Is(EntityKind::Stone);
    if (isStone && (!dragon.IsBehindMe(*obstacle) || GetModel()->GetMoves() == MovementMode::Air)) continue;
    const int distance = dragon.DistanceToXY(*obstacle);
    if (distance >= nearestDistance) continue;
    nearest = obstacle;
    nearestDistance = distance;
  }
  return nearest;
}

void RejuvenationBehaviourController::CheckStonesBehind() {
  const BattleEntityController* target = GetDragon()->GetMovementTarget();
  if (target && target->Is(EntityKind::Stone) && GetDragon()->IsBehindMe(*target) &&
      GetDragon()->IsInRange(*target, BattleLaneController::kThreeQuarterTileSize)) {
    GetModel()->SetSpeed(0);
  }
}

}  // namespace Game::DeterministicBattle::Controller
