/*
 * Gives goal definitions their initial parameters and log text, and looks up how many goals a pool
 * shows.
 */
#include "game/model/goals/GoalsJsonData.h"

#include "engine/core/Enums.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/Log.h"

namespace KT::Model::Game::Goals {

GoalModelJsonData::GoalModelJsonData() : Parameters(Engine::Make<Quarrow::Attributes::AttrDic>()) {}

std::string GoalModelJsonData::ToString() const {
  return "[Goal: Id=" + std::to_string(Id) + " Order=" + std::to_string(Order) +
         ", Type=" + Engine::GetEnumName(Type) + "]";
}

int GoalPoolConfiguration::GetMaxGoals(int hqLevel) const {
  // Levels count from 1, the array from 0: level 20 reads entry 19, while level 21 is logged and
  // gives 0.
  if (hqLevel >= 1 && hqLevel <= kHQLevels) return MaxGoalsForTH[static_cast<std::size_t>(hqLevel) - 1];
  LOG_E("GameData",
        "the goal pool \"" + Id + "\" has no limit for headquarters of level " + std::to_string(hqLevel));
  return 0;
}

}  // namespace KT::Model::Game::Goals
