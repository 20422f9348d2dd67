#pragma once

#include <string>
#include <vector>

#include "game/model/goals/GoalsJsonData.h"
#include "game/player/Forward.h"

/// The player's lists of completed and claimed goals, which hold their ids.
namespace KT::Model::User::GoalLists {

using Game::Goals::GoalModelJsonData;

bool Contains(const std::vector<int>& goals, int id);
/// Those of one giver.
int GetNumCompletedGoalsInCategory(const UserData& player, const std::string& category);
/// Whether the goals of each giver that have to come first are completed.
bool HasCompletedGoalsBefore(const UserData& player, const GoalModelJsonData& goal);

}  // namespace KT::Model::User::GoalLists
