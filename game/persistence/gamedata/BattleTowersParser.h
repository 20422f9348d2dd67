#pragma once

#include <string_view>

#include "game/model/towers/BattleTowerModel.h"
#include "game/persistence/gamedata/BaseGameDataParser.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::BattleTowersParser {

/// Reads the towers, their behaviours or their levels, whichever the key names, in place of what the table
/// had.
void ParseTowersSheet(Game::BattleTowers::BattleTowerModelDictionary& towers, IStreamReader& reader,
                      std::string_view key, std::string_view version);

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::BattleTowersParser
