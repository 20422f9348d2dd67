#pragma once

#include "game/battle/sim/Forward.h"

namespace Game::DeterministicBattle::Controller {

/// Dragons that a unit brings into battle, again and again.
struct Summons {
  int CardID = 0;
  int Level = 1;
  /// For each lane.
  int Amount = 0;
  /// They come to the neighbouring lanes too. At the edge of the board the lane itself gets one more.
  bool AdjacentLanes = false;

  /// Releases them at an x of a lane. `positions` then holds the place of the last one of each lane.
  void Release(MapController& map, const TeamModel& side, int laneId, Fix64 x,
               BattleList<Fix64Vector>& positions) const;
};

}  // namespace Game::DeterministicBattle::Controller
