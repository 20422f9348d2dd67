#pragma once

#include <string_view>
#include <vector>

#include "framework/attributes/IStreamReader.h"

namespace Quarrow::Attributes {
class AttrList;
}
namespace KT::Model::Game {
class GameData;
namespace Rewards {
class RewardModel;
}
}  // namespace KT::Model::Game

namespace KT::Model::Persistence::Parsers::InboxDataParsers::InboxDataParser {

/// The sheet "inbox_v2": the tabs of the inbox, in place of those that there were.
void ParseCategories(Game::GameData& gameData, Quarrow::Attributes::IStreamReader& reader,
                     std::string_view version);

/// The rewards that a message brings. Only resources count, and each becomes a reward of its own. What can't
/// be read is left out.
std::vector<Game::Rewards::RewardModel> ParseMessageRewards(const Quarrow::Attributes::AttrList& rewards);

}  // namespace KT::Model::Persistence::Parsers::InboxDataParsers::InboxDataParser
