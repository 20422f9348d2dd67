#pragma once

#include <string_view>

#include "game/model/goals/GoalsJsonData.h"
#include "game/persistence/gamedata/BaseGameDataParser.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::GoalsParser {

/// Reads goal givers, icons, pools and goals from a sheet of their own, which the configuration's document
/// doesn't have. Every table without a fixed name holds the goals of the giver with that name.
/// Throws where the sheet is no object.
void Parse(Game::Goals::GoalsJsonData& goals, IStreamReader& reader, std::string_view version);

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::GoalsParser
