#include "game/model/levels/LevelTable.h"

#include "framework/core/Log.h"

namespace KT::Model::Game {

void ReportMissingLevel(const char* table, int level) {
  LOG_E("GameData", "no row for level " + std::to_string(level) + " in the " + table);
}

}  // namespace KT::Model::Game
