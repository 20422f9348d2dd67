#pragma once

#include "game/battle/sim/Forward.h"

namespace Game::DeterministicBattle::Controller::CollisionAvoidanceController {

/// Pushes overlapping dragons of one lane apart, the lighter ones further. Only dragons that move alike, on
/// the ground or in the air, get in each other's way.
void UpdateUnitsAvoidance(BattleLaneController& lane);

/// By weight. For `ListExtensions::InsertionSort` only: it never calls two dragons equal.
int CompareWeightAndPos(const BattleDragonController* dragon1, const BattleDragonController* dragon2);

}  // namespace Game::DeterministicBattle::Controller::CollisionAvoidanceController
