#include "game/persistence/gamedata/InboxDataParser.h"

#include "game/model/GameData.h"
#include "game/model/inbox/InboxCategories.h"
#include "game/model/rewards/RewardModel.h"
#include "game/persistence/gamedata/RowFormat.h"

namespace KT::Model::Persistence::Parsers::InboxDataParsers::InboxDataParser {

using namespace GameDataParsers;
using Game::InboxCategory;
using Game::Rewards::RewardModel;
using Game::Rewards::RewardType;

static const RowFormat<InboxCategory> kCategoryFormat = {
    {"Id", Columns::Text<&InboxCategory::IdStr>},
    {"CategoryKey", Columns::Text<&InboxCategory::CategoryKeyStr>},
    {"Default", Columns::Bool<&InboxCategory::IsDefaultCategory>},
};

void ParseCategories(Game::GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[InboxDataParser.ParseCategories] couldn't be parsed");
  Game::InboxCategories& categories = gameData.GetInboxCategories();
  categories.Clear();
  ReadMembers(reader, [&](std::string_view table) {
    if (table != "categories") return false;
    ReadRows(reader, kCategoryFormat, version, [&](InboxCategory category) {
      categories.Add(std::make_shared<InboxCategory>(std::move(category)));
    });
    return true;
  });
}

}  // namespace KT::Model::Persistence::Parsers::InboxDataParsers::InboxDataParser
