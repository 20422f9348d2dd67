#pragma once

#include "tests/walks/runner/Act.h"

/// Puts the battle that runs into a given state, past the rules of mana and time.
namespace Walks::Field {

/// "put SIDE CARD COLUMN LANE [LIFE]": a dragon, a spell or a tower. Columns count from 1 at the player's
/// castle, also in parts; lanes count from the viewer. A tower takes the number of its platform.
void Put(const Act& act);
/// "castle SIDE HEALTH": strikes it down to that, flags included.
void StrikeCastle(const Act& act);
/// "opponent quiet" and "opponent awake".
void TellOpponent(const Act& act);
/// "crowd MOST": fails when others cover more dragons than that by more than a quarter.
void CheckCrowd(const Act& act);

}  // namespace Walks::Field
