#include "game/model/levels/PlayerLevelCollection.h"

#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game {

std::string PlayerLevelCollection::GetTitleRewardByLevel(int level) const {
  const PlayerLevel* row = FindRow(level);
  if (!row) ReportMissingLevel(PlayerLevel::kTable, level);
  return row ? Quarrow::Locale::LocalizationUtils::GetLocalizedString(row->Title) : std::string();
}

}  // namespace KT::Model::Game
