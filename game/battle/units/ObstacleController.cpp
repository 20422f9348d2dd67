#include "game/battle/units/ObstacleController.h"

#include "game/battle/sim/StateHash.h"

namespace Game::DeterministicBattle::Controller {

std::int32_t ObstacleController::GetHashCode() const {
  return StateHash(CanBeAttacked(), CanBeSecondaryAttacked(), CanBeAttackedBothTeams()) ^
         BattleEntityController::GetHashCode();
}

}  // namespace Game::DeterministicBattle::Controller
