#pragma once

#include <string_view>

#include "game/persistence/gamedata/BaseGameDataParser.h"

namespace KT::Common::Services {
class GlobalsModel;
}
namespace KT::Model::Game {
class GameData;
namespace ZIZCombat {
struct ZIZConstantsModel;
}
}  // namespace KT::Model::Game

/// Reads everything that the battle needs: the cards with their behaviours and levels, and its tuning.
namespace KT::Model::Persistence::Parsers::GameDataParsers::ZIZCombatParser {

/// Throws where the sheet is no object. A second sheet replaces the tables that it has too; behaviours,
/// towers and spells go even where it has none.
void Parse(Game::GameData& gameData, IStreamReader& reader, std::string_view version);

/// Works out the places and timings of the board from the battle's settings. Throws where a place is missing.
void ParseConstants(const Common::Services::GlobalsModel& globals,
                    Game::ZIZCombat::ZIZConstantsModel& constants);

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::ZIZCombatParser
