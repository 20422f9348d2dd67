#include "game/persistence/gamedata/InboxDataParser.h"

#include "game/model/GameData.h"
#include "game/model/inbox/InboxCategories.h"
#include "game/model/rewards/RewardModel.h"
#include "game/persistence/common/CommonParsers.h"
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

/// Nothing for what can't be read.
static std::optional<RewardModel> ParseReward(const Quarrow::Attributes::Attr& attr) {
  try {
    return CommonParsers::RewardParser::ParseRewardModel(*attr.AsDic());
  } catch (const Engine::FormatError&) {
    return std::nullopt;
  }
}

std::vector<RewardModel> ParseMessageRewards(const Quarrow::Attributes::AttrList& list) {
  std::vector<RewardModel> rewards;
  for (const auto& attr : list.GetElements()) {
    std::optional<RewardModel> reward = ParseReward(*attr);
    if (!reward || reward->RewardType != RewardType::Resource || !reward->Resources) continue;
    if (reward->Resources->GetCount() == 1) {
      rewards.push_back(*std::move(reward));
      continue;
    }
    for (int i = 0; i < reward->Resources->GetCount(); i++) {
      RewardModel& part = rewards.emplace_back(reward->NameId + std::to_string(i));
      part.RewardType = RewardType::Resource;
      part.Resources = Game::ResourceList({(*reward->Resources)[i]});
    }
  }
  // A present takes nothing from the player.
  std::erase_if(rewards, [](const RewardModel& reward) { return reward.GetFirstResource()->Amount < 0; });
  return rewards;
}

}  // namespace KT::Model::Persistence::Parsers::InboxDataParsers::InboxDataParser
