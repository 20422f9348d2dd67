#pragma once

#include <string_view>

#include "game/model/dragons/DragonGoldCost.h"
#include "game/model/economy/EconomyResourcesModelList.h"
#include "game/model/levels/PlayerLevelCollection.h"
#include "game/persistence/gamedata/BaseGameDataParser.h"

/// Readers of tables that the configuration's document doesn't have: whoever gets one of them hands it over.
namespace KT::Model::Persistence::Parsers::GameDataParsers {

namespace EconomyResourcesParser {
/// Global values, and the costs of upgrading habitats, in place of what the list had. Throws where the sheet
/// is no object.
void Parse(Game::EconomyResources::EconomyResourcesModelList& list, IStreamReader& reader,
           std::string_view version);
}  // namespace EconomyResourcesParser

namespace BalanceFormulasParser {
/// Adds the formula of each rarity; one that is there already throws.
void Parse(Game::Dragons::DragonGoldProduction& production, IStreamReader& reader, std::string_view version);
}  // namespace BalanceFormulasParser

namespace PlayerLevelsParser {
/// Adds levels. Throws where the sheet is no object.
void Parse(Game::PlayerLevelCollection& playerLevels, IStreamReader& reader, std::string_view version);
}  // namespace PlayerLevelsParser

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
