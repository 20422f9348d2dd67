#pragma once

#include <string_view>

#include "game/model/dragons/DragonModel.h"
#include "game/persistence/gamedata/BaseGameDataParser.h"

/// Reads the dragon cards. What the map and the screens show of them stands in a sheet of its own, which only
/// completes the dragons that are here.
namespace KT::Model::Persistence::Parsers::GameDataParsers::DragonsBattleDataParser {

/// In place of the dragons that the table had.
void ParseDragonsArray(Game::Dragons::DragonModelDictionary& dragons, IStreamReader& reader,
                       std::string_view version);

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::DragonsBattleDataParser
