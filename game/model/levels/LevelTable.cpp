#include "game/model/levels/LevelTable.h"

#include "engine/core/Console.h"
#include "game/model/levels/PlayerLevelCollection.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game {

void ReportMissingLevel(const char* table, int level) {
  Engine::Console::Write(Engine::LogKind::Error,
                         std::string("no row for level ") + std::to_string(level) + " in the " + table);
}

std::string PlayerLevelCollection::GetTitleRewardByLevel(int level) const {
  const PlayerLevel* row = FindRow(level);
  if (!row) ReportMissingLevel(PlayerLevel::kTable, level);
  return row ? Quarrow::Locale::LocalizationUtils::GetLocalizedString(row->Title) : std::string();
}

}  // namespace KT::Model::Game
