#pragma once

#include <initializer_list>

#include "game/model/goals/GoalsJsonData.h"

namespace KT {

/// Nothing in the game starts the goals, so this does, with rows of its own: a figure on the map offers so
/// many at once.
void StartGoals(int shownAtOnce, std::initializer_list<Model::Game::Goals::GoalTypes> types);

}  // namespace KT
