#pragma once

#include <string_view>

#include "game/model/spells/SpellModel.h"
#include "game/persistence/gamedata/BaseGameDataParser.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::SpellsParser {

/// Reads the spells, their behaviours or their levels, whichever the key names, in place of what the table
/// had.
void ParseSpellsSheet(Game::Spells::SpellModelDictionary& spells, IStreamReader& reader, std::string_view key,
                      std::string_view version);

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::SpellsParser
