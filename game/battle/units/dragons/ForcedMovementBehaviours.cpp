#include "game/battle/units/dragons/ForcedMovementBehaviours.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"

namespace Game::DeterministicBattle::Controller {

namespace {

/// While it is pushed, nobody moves a dragon out of the way.
constexpr int kPushedWeight = 1000;

/// A movement that takes no time takes a millisecond.
Fix64 SpeedFor(Fix64 distance, int time) {
  return distance / std::max(time, 1);
}

void StopFight(BattleDragonController& dragon) {
  dragon.ForgetTargets();
  dragon.SetMillisSinceLastAttack(0);
  dragon.SetMillisSinceLastAttackStarted(0);
}

}  // namespace

// ---- along the lane ----

JumpBackBehaviourController::JumpBackBehaviourController(BattleDragonController* dragon,
                                                         std::string_view name, int time, Fix64 distance)
    : JumpBackBehaviourController(dragon, name, time, distance,
                                  dragon->GetTeamModel()->IsLeftsidePlayer() ? -1 : 1, false, false) {}

JumpBackBehaviourController::JumpBackBehaviourController(BattleDragonController* dragon,
                                                         std::string_view name, int time, Fix64 distance,
                                                         Fix64 direction, bool pushingForward,
                                                         bool forceDirection)
    : DragonBehaviourController(dragon, name),
      _speed(SpeedFor(distance, time)),
      _distance(distance),
      _direction(direction),
      _pushingForward(pushingForward),
      _forceDirection(forceDirection) {
  _timeRemaining = time;
}

void JumpBackBehaviourController::OnAttach() {
  AddProperty(BehaviourProperty::Movement);
  AddProperty(BehaviourProperty::Attack);
  _originalWeight = GetModel()->GetWeight();
  GetModel()->SetWeight(kPushedWeight);
  StopFight(*GetDragon());
  ReplaceSlows(*GetModel(), kStunFactor);
  CleanUpPrevious();
  GetDragon()->SetState(DragonState::PushBack);
}

void JumpBackBehaviourController::CleanUpPrevious() {
  for (BaseBehaviorController* behaviour : GetModel()->GetBehaviours()) {
    auto* running = dynamic_cast<JumpBackBehaviourController*>(behaviour);
    if (!running || GetModel()->IsLeaving(running)) continue;
    running->_timeRemaining = _timeRemaining;
    running->_speed = _speed;
    running->_distance = _distance;
    // From here on the running push stands still, and the dragon stays as heavy as it made it. Recorded
    // battles rely on it.
    running->_direction = 0;
    running->_pushingForward = false;
    running->_forceDirection = false;
    running->_originalWeight = _originalWeight;
    QueueRemoval();
  }
}

bool JumpBackBehaviourController::IsStoneInTheWay() const {
  for (const ObstacleController* obstacle : GetDragon()->GetLane()->GetObstacles()) {
    if (obstacle->Is(EntityKind::Stone) && GetDragon()->IsBehindMe(*obstacle) != _pushingForward &&
        GetDragon()->IsInRange(*obstacle, BattleLaneController::kThreeQuarterTileSize)) {
      return true;
    }
  }
  return false;
}

void JumpBackBehaviourController::Update(int deltaMillis) {
  if (!_forceDirection && IsStoneInTheWay()) {
    ResetBehaviour();
    return;
  }
  const Fix64 step = _speed * deltaMillis * _direction;
  Fix64Vector position = GetModel()->GetPosition();
  position.x = GetDragon()->KeepOnBoard(position.x + step);
  GetModel()->SetPosition(position);
  _timeRemaining -= deltaMillis;
  // Towards smaller x the budget grows: there only the time ends the push.
  if (_timeRemaining >= 1) _distance -= step;
  if (_timeRemaining < 1 || _distance <= 0) ResetBehaviour();
}

void JumpBackBehaviourController::ResetBehaviour() {
  BattleDragonController& dragon = *GetDragon();
  RemoveProperty(BehaviourProperty::Movement);
  RemoveProperty(BehaviourProperty::Attack);
  GetModel()->SetWeight(_originalWeight);
  QueueRemoval();
  StopFight(dragon);
  ReplaceSlows(*GetModel(), 0);
  if (BattleEntityController* enemy = dragon.FindClosestEnemy(true, true)) {
    dragon.SetAttackTarget(enemy);
    dragon.SetState(DragonState::Attacking);
  } else {
    dragon.SetState(DragonState::Moving);
  }
  OnStop();
}

// ---- into the air ----

JumpUpBehaviourController::JumpUpBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                     int timeUp, int timeDown, Fix64 distance)
    : DragonBehaviourController(dragon, name),
      _jumpTime(timeDown),
      _jumpDistance(distance),
      _phaseTimeRemaining(timeDown),
      _speed(SpeedFor(distance, timeUp)),
      _distance(distance) {}

void JumpUpBehaviourController::OnAttach() {
  GetDragon()->SetState(DragonState::PushBack);
  GetDragon()->ForgetTargets();
  AddProperty(BehaviourProperty::Movement);
  AddProperty(BehaviourProperty::Attack);
  CleanUpPrevious();
}

void JumpUpBehaviourController::CleanUpPrevious() {
  if (auto* running = GetModel()->FindBehaviour<JumpUpBehaviourController>()) {
    GetModel()->GetBehavioursToRemove().push_back(running);
    return;
  }
  auto& queue = GetModel()->GetBehavioursToAdd();
  const auto queued = std::find_if(queue.begin(), queue.end(), [](BaseBehaviorController* behaviour) {
    return dynamic_cast<JumpUpBehaviourController*>(behaviour) != nullptr;
  });
  if (queued != queue.end() && *queued != this) queue.erase(queued);
}

void JumpUpBehaviourController::Update(int deltaMillis) {
  const Fix64 step = _speed * deltaMillis;
  Fix64Vector position = GetModel()->GetPosition();
  position.z = _isGoingUp ? position.z + step : Fix64Math::Max(position.z - step, 0);
  GetModel()->SetPosition(position);
  _phaseTimeRemaining -= deltaMillis;
  if (_isGoingUp) {
    _distance -= step;
    if (_phaseTimeRemaining >= 1 && _distance > 0) return;
    _phaseTimeRemaining = _jumpTime;
    _distance = _jumpDistance;
    _speed = SpeedFor(_jumpDistance, _jumpTime);
    _isGoingUp = false;
  } else if (_phaseTimeRemaining < 1 || step <= 0) {
    // The end of a stun may have given it a target up there. Whoever has one looks for none while it walks.
    GetDragon()->ForgetTargets();
    GetDragon()->SetState(DragonState::Moving);
    QueueRemoval();
  }
}

}  // namespace Game::DeterministicBattle::Controller
