#include "game/persistence/gamedata/InboxDataParser.h"

#include <gtest/gtest.h>

#include "framework/attributes/JsonStreamReader.h"
#include "framework/attributes/StreamReaderExtensions.h"
#include "game/model/GameData.h"
#include "game/model/inbox/InboxCategories.h"
#include "game/model/rewards/RewardModel.h"

namespace KT::Model::Persistence::Parsers::InboxDataParsers::InboxDataParser {
namespace {

TEST(InboxDataParser, ReadsTheTabs) {
  Game::GameData data;
  const Game::InboxCategories& categories = data.GetInboxCategories();
  EXPECT_EQ(categories.GetDefaultCategory(), "REWARDS");
  data.Load(R"({"inbox_v2": {"categories": [{"Id": 1, "CategoryKey": "NEWS", "Default": "true"},
                                            {"Id": "3", "MinV": "2.0", "Default": true},
                                            {"Id": "2", "Default": true}]}})",
            "1.4");
  EXPECT_EQ(categories.GetCount(), 2);
  EXPECT_EQ(categories.GetDefaultCategory(), "2");
  EXPECT_EQ(categories.GetCategory("1")->CategoryKeyStr, "NEWS");
  data.Load(R"({"inbox_v2": {}})", "1.4");
  EXPECT_EQ(categories.GetCount(), 0);
}

TEST(InboxDataParser, GivesEachResourceOfAMessageARewardOfItsOwn) {
  Quarrow::Attributes::JsonStreamReader reader(R"([
    {"NameId": "bonus", "RewardType": "Resource", "Resource": {"gold": 5, "gems": 2}},
    {"NameId": "one", "RewardType": "Resource", "Resource": {"chest-silver": 1}},
    {"NameId": "theft", "RewardType": "Resource", "Resource": {"gems": -100, "gold": 1}},
    {"NameId": "broken", "RewardType": "Resource", "Resource": {"chest": 1}},
    {"NameId": "empty", "RewardType": "Resource"},
    {"NameId": "card", "RewardType": "Dragon", "EntityId": "ember"}, 5])");
  reader.Read();
  const auto rewards = ParseMessageRewards(*Quarrow::Attributes::ParseArray(reader));
  const std::pair<const char*, const char*> expected[] = {
      {"bonus0", "5 gold"}, {"bonus1", "2 gems"}, {"one", "1 "}, {"theft1", "1 gold"}};
  ASSERT_EQ(rewards.size(), std::size(expected));
  for (std::size_t i = 0; i < rewards.size(); i++) {
    EXPECT_EQ(rewards[i].NameId, expected[i].first);
    EXPECT_EQ(rewards[i].Resources->ToString(), expected[i].second);
  }
}

}  // namespace
}  // namespace KT::Model::Persistence::Parsers::InboxDataParsers::InboxDataParser
