#include "game/battle/sim/MapController.h"
#include "game/battle/units/DefenseController.h"
#include "game/battle/units/ForcedMovementBehaviours.h"
#include "game/battle/units/LaneObstacles.h"

namespace Game::DeterministicBattle::Controller {

// ---- bowl ----

BowlController::BowlController(MapController& map, DefenseController* controller, BattleLaneController* lane,
                               const Fix64Vector& initialPos, int rollDistance, int rollSpeed, int pushTime,
                               int distancePushed)
    : ObstacleController(map),
      _controller(controller),
      _lane(lane),
      _rollSpeed(rollSpeed),
      _rollDistance(rollDistance),
      _distancePushed(distancePushed),
      _pushTime(pushTime),
      _dragonsAffected(map.GetStorage().GetResource()) {
  BattleEntityModel* model = GetModel();
  model->SetMaxHealth(1);
  model->SetCurrentHealth(1);
  model->SetRadius(kModelRadius);
  model->SetTeam(controller->GetTeam()->GetModel());
  model->SetPosition(initialPos);
}

void BowlController::Update(int deltaMillis) {
  if (!IsAlive()) return;
  const bool isLeftside = GetTeamModel()->IsLeftsidePlayer();
  const Fix64 step = _rollSpeed * (Fix64(deltaMillis) / 1000);
  Fix64Vector position = GetPosition();
  position.x += isLeftside ? step : -step;
  GetModel()->SetPosition(position);
  const Fix64 rolled = isLeftside ? position.x : 1000 - position.x;
  if (rolled > _rollDistance) GetModel()->SetCurrentHealth(0);
  HitDragons();
}

void BowlController::HitDragons() {
  const auto& dragons = _lane->GetDragons();
  for (std::size_t i = 0; i < dragons.size(); ++i) {
    BattleDragonController* dragon = dragons[i];
    if (!dragon->IsAlive() || IsSameTeam(*dragon) || !_controller->CanTarget(*dragon->GetModel())) continue;
    if (std::find(_dragonsAffected.begin(), _dragonsAffected.end(), dragon) != _dragonsAffected.end())
      continue;
    if (DistanceToPositionNoClampped(GetPosition(), *dragon) >= kModelRadius ||
        _controller->IsBehindMe(*dragon)) {
      continue;
    }
    // It shields those after it, too.
    if (dragon->GetModel()->IsPropertyOverridden(BehaviourProperty::Invulnerable)) return;
    dragon->Hit({_controller->GetDamage(), -1, Fix64Vector::zero});
    Attach<JumpBackBehaviourController>(dragon, "Bowler", _pushTime, _distancePushed);
    _dragonsAffected.push_back(dragon);
  }
}

// ---- magma ----

MagmaObstacleController::MagmaObstacleController(MapController& map, TeamModel* team,
                                                 const Fix64Vector& position, BattleLaneController* lane,
                                                 Fix64 damage, int duration, int radius)
    : ObstacleController(map), _damage(damage), _duration(duration) {
  BattleEntityModel* model = GetModel();
  model->SetTeam(team);
  model->SetRadius(radius);
  model->SetPosition(position);
  model->SetLane(lane);
  for (ObstacleController* obstacle : lane->GetObstacles()) {
    auto* pool = As<MagmaObstacleController>(obstacle);
    if (!pool || !pool->_isAlive || !IsSameTeam(*pool) || DistanceTo(*pool) >= 1) continue;
    pool->_duration = duration;
    _isAlive = false;
  }
}

void MagmaObstacleController::Update(int deltaMillis) {
  if (!_isAlive) return;
  _accumulatedDamage += _damage * deltaMillis / 1000;
  if (_accumulatedDamage > 1) {
    const HitInfo burn{std::exchange(_accumulatedDamage, Fix64::Zero), -1, Fix64Vector::zero};
    const auto& dragons = GetLane()->GetDragons();
    for (std::size_t i = 0; i < dragons.size(); ++i) {
      BattleDragonController* dragon = dragons[i];
      if (!dragon->IsAlive() || IsSameTeam(*dragon) || dragon->GetModel()->GetMoves() != MovementMode::Ground)
        continue;
      if (DistanceTo(*dragon) < 1) dragon->Hit(burn);
    }
  }
  _duration -= deltaMillis;
  _isAlive = _duration > 0;
}

}  // namespace Game::DeterministicBattle::Controller
