#include "game/player/progress/GoalLists.h"

#include <algorithm>

#include "game/model/GameData.h"
#include "game/player/UserData.h"

namespace KT::Model::User::GoalLists {

bool Contains(const std::vector<int>& goals, int id) {
  return std::ranges::find(goals, id) != goals.end();
}

int GetNumCompletedGoalsInCategory(const UserData& player, const std::string& category) {
  return static_cast<int>(
      std::ranges::count_if(player.GetGameDataRef().GetGoals().AllGoals, [&](const auto& goal) {
        return goal->Category == category && Contains(player.CompletedGoals, goal->Id);
      }));
}

bool HasCompletedGoalsBefore(const UserData& player, const GoalModelJsonData& goal) {
  for (const auto& [giver, count] : goal.MinGoals) {
    if (GetNumCompletedGoalsInCategory(player, giver) < count) return false;
  }
  return true;
}

}  // namespace KT::Model::User::GoalLists
