#include "game/model/levels/LevelTable.h"

#include "framework/core/Log.h"
#include "game/model/levels/PlayerLevelCollection.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game {

void ReportMissingLevel(const char* table, int level) {
  LOG_E("GameData", std::string("no row for level ") + std::to_string(level) + " in the " + table);
}

std::string PlayerLevelCollection::GetTitleRewardByLevel(int level) const {
  const PlayerLevel* row = FindRow(level);
  if (!row) ReportMissingLevel(PlayerLevel::kTable, level);
  return row ? Quarrow::Locale::LocalizationUtils::GetLocalizedString(row->Title) : std::string();
}

}  // namespace KT::Model::Game
