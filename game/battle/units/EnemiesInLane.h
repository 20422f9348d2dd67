#pragma once

#include "game/battle/sim/BattleEntityController.h"

namespace Game::DeterministicBattle::Controller {

/// Calls `visit` for each unit of a lane's list that stands on the other side, in the order of the list. The
/// visit may hit, and so kill and bring units.
template <class Unit, class Visit>
void ForEachEnemy(const BattleEntityController& self, const BattleList<Unit*>& units, Visit visit) {
  for (std::size_t i = 0; i < units.size(); ++i) {
    Unit* unit = units[i];
    if (!self.IsSameTeam(*unit)) visit(*unit);
  }
}

}  // namespace Game::DeterministicBattle::Controller
