/*
 * Drags a dragon towards the centre of a tornado and hurts it at intervals. Each Update counts
 * down the remaining time, then deals any damage due, then moves the dragon a step that grows with
 * the speed gained so far. Stones gathered on attaching block its way. Redirect hands a running
 * behaviour a new pull.
 */
#include "game/battle/units/spells/TornadoBehaviourController.h"

#include "game/battle/sim/MapController.h"

namespace Game::DeterministicBattle::Controller {

TornadoBehaviourController::TornadoBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                       const TornadoPull& pull, Fix64 speed)
    : DragonBehaviourController(dragon, name),
      _pull(pull),
      _speed(speed),
      _currentTimeToDamage(pull.TimeBetweenDamage),
      _stonesInMap(dragon->GetStorage().GetResource()) {
  _timeRemaining = pull.Duration;
  AddProperty(BehaviourProperty::Movement);
}

void TornadoBehaviourController::OnAttach() {
  ChooseMovementTarget();
  for (BattleLaneController* lane : GetMap().GetLanes()) {
    for (ObstacleController* obstacle : lane->GetObstacles()) {
      // Gathered once; a stone that spans two lanes is listed twice, which does not alter the test
      // for a blocked way.
      if (obstacle->CanBeAttackedBothTeams()) _stonesInMap.push_back(obstacle);
    }
  }
  GetMap().Announce(this);
}

void TornadoBehaviourController::ChooseMovementTarget() {
  GetDragon()->SetMovementTarget(GetDragon()->FindClosestEnemy(false, true));
}

// Time starts anew, while the speed gained and the wait for the next hit carry over.
void TornadoBehaviourController::Redirect(const TornadoPull& pull) {
  _pull = pull;
  _timeRemaining = pull.Duration;
  ChooseMovementTarget();
}

void TornadoBehaviourController::Update(int deltaMillis) {
  _timeRemaining -= deltaMillis;
  // Checked first, so the update in which time runs out neither hits nor pulls.
  if (_timeRemaining <= 0) {
    QueueRemoval();
    RemoveProperty(BehaviourProperty::Movement);
    ChooseMovementTarget();
    return;
  }
  _currentTimeToDamage -= deltaMillis;
  if (_currentTimeToDamage <= 0) {
    _currentTimeToDamage = _pull.TimeBetweenDamage;
    GetDragon()->Hit({_pull.Damage, GetModel()->GetInstanceID(), Fix64Vector::zero});
  }
  Pull(deltaMillis);
}

void TornadoBehaviourController::Pull(int deltaMillis) {
  const Fix64Vector way = _pull.TornadoPosition - GetModel()->GetPosition();
  const Fix64 distance = _speed * (Fix64(deltaMillis) / 1000);
  // Raised after the step was computed and before the early returns, so a blocked dragon gains
  // speed too. At speed 200 and acceleration 400, 50 ms give a step of 10 and a new speed of 220.
  _speed += _pull.AccelerationSpeed * deltaMillis / 1000;
  // In the very centre nothing pulls.
  if (way.IsZero()) return;
  const Fix64Vector direction = way.GetNormalized();
  const Fix64Vector position = GetModel()->GetPosition() + direction * distance;
  if (IsThereAnyStoneInRange(position)) return;
  GetModel()->SetDirection(direction);
  GetModel()->SetPosition(position);

  BattleLaneController& lane = *GetDragon()->GetLane();
  // Past half a tile from its lane's origin, the dragon is handed to the next lane.
  const Fix64 across = position.y - lane.GetOrigin().y;
  if (across < -BattleLaneController::kHalfTileSize) {
    lane.MoveDragonToNeighbour(GetDragon(), -1);
  } else if (across > BattleLaneController::kHalfTileSize) {
    lane.MoveDragonToNeighbour(GetDragon(), 1);
  }
}

bool TornadoBehaviourController::IsThereAnyStoneInRange(const Fix64Vector& position) const {
  return std::any_of(_stonesInMap.begin(), _stonesInMap.end(), [&](const ObstacleController* stone) {
    return stone->IsAlive() && GetDragon()->IsInRange(*stone, position, GetModel()->GetRange());
  });
}

}  // namespace Game::DeterministicBattle::Controller
