#include "game/battle/sim/BattleEntityController.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/sim/StateHash.h"

namespace Game::DeterministicBattle::Controller {

BattleEntityController::BattleEntityController(MapController& map, EntityKind kind)
    : BattleEntityController(map, kind, map.GetStorage().Make<BattleEntityModel>()) {}

BattleStorage& BattleEntityController::GetStorage() const {
  return _map.GetStorage();
}

std::int32_t BattleEntityController::GetHashCode() const {
  return StateHash(*_model);
}

int BattleEntityController::DistanceStraight(const BattleEntityController& other) const {
  Fix64Vector between = other.GetPosition() - GetPosition();
  between.x = GetClampedPoint(other.GetPosition().x) - GetClampedPoint(GetPosition().x);
  return std::abs(int(between.GetMagnitude())) - other._model->GetRadius() - _model->GetRadius();
}

}  // namespace Game::DeterministicBattle::Controller
