#include "game/battle/units/Summons.h"

#include "game/battle/sim/BattleUtils.h"
#include "game/battle/sim/MapController.h"

namespace Game::DeterministicBattle::Controller {

void Summons::Release(MapController& map, const TeamModel& side, int laneId, Fix64 x,
                      BattleList<Fix64Vector>& positions) const {
  positions.clear();
  const int column = DeterministicBattleUtils::PosToColumn({x, 0, 0});
  const auto release = [&](int lane, int amount) {
    positions.push_back(
        map.SpawnDragonFromBehaviour(CardID, lane, column, x, side.GetIdx(), Level, false, amount));
  };
  constexpr int kLast = MapController::kNumLanes - 1;
  if (!AdjacentLanes) {
    release(laneId, Amount);
  } else if (laneId == 0 || laneId == kLast) {
    release(laneId, Amount + 1);
    release(laneId == 0 ? 1 : kLast - 1, Amount);
  } else {
    for (int lane = laneId - 1; lane <= laneId + 1; ++lane) release(lane, Amount);
  }
}

}  // namespace Game::DeterministicBattle::Controller
