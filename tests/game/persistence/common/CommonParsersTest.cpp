#include "game/persistence/common/CommonParsers.h"

#include <gtest/gtest.h>

#include "framework/attributes/JsonStreamReader.h"
#include "framework/attributes/StreamReaderExtensions.h"

namespace KT::Model::Persistence::Parsers::CommonParsers {
namespace {

using Game::Resource;
using Game::Rewards::RewardType;

std::shared_ptr<AttrDic> Parse(const char* json) {
  Quarrow::Attributes::JsonStreamReader reader{std::string(json)};
  reader.Read();
  return ParseObject(reader);
}

TEST(CommonParsers, AddUpEqualResources) {
  const auto list =
      ResourceListParser::Parse(*Parse(R"({"gold": 100, "chest-silver": 1, "GOLD": "50", "Tin": 3})"));
  ASSERT_EQ(list.GetCount(), 3);
  EXPECT_EQ(list[0].ResourceType, Resource::Type::GOLD);
  EXPECT_EQ(list[0].Amount, 150);
  EXPECT_EQ(list[1].ResourceType, Resource::Type::CHEST);
  EXPECT_EQ(list[1].ChestName, "chest_silver");
  EXPECT_EQ(list[2].ResourceType, Resource::Type::NONE);
  EXPECT_THROW(ResourceListParser::Parse(*Parse(R"({"Chest": 1})")), Engine::FormatError);
}

TEST(CommonParsers, FindGoldOrGemsInAText) {
  const std::pair<const char*, Resource::Type> cases[] = {{"hammer", Resource::Type::GOLD},
                                                          {"GemsPack", Resource::Type::GEMS},
                                                          {"goldGems", Resource::Type::GOLD},
                                                          {"", Resource::Type::GOLD}};
  for (const auto& [text, type] : cases) EXPECT_EQ(ResourceParser::GetResourceByString(text), type) << text;
  EXPECT_FALSE(ResourceParser::ParseResources("hammer", 5));
  EXPECT_EQ(ResourceParser::ParseResources("gemsPack", 5)->TypeName, "gemsPack");
}

TEST(CommonParsers, ReadRewards) {
  const auto gold =
      RewardParser::ParseRewardModel(*Parse(R"({"RewardType": "resource", "Resource": {"gold": 10}})"));
  ASSERT_TRUE(gold);
  EXPECT_EQ(gold->NameId, "temp");
  EXPECT_EQ(gold->Resources->GetResourceAmountByType(Resource::Type::GOLD), 10);
  const auto dragon = RewardParser::ParseRewardModel(
      *Parse(R"({"NameId": "x", "RewardType": "Dragon", "EntityId": "Frost"})"));
  ASSERT_TRUE(dragon);
  EXPECT_EQ(dragon->EntityId, "Frost");
  EXPECT_EQ(dragon->GetId(), gold->GetId() + 1);
  EXPECT_FALSE(dragon->Resources);

  for (const char* unknown :
       {R"({"EntityId": "Frost"})", R"({"RewardType": "Resource", "Resource": {"tin": 1}})"}) {
    EXPECT_FALSE(RewardParser::ParseRewardModel(*Parse(unknown))) << unknown;
  }
}

TEST(CommonParsers, ReadNumbersByNumber) {
  const auto numbers =
      BasicDictionaryParser::ParseIntKeyIntValueDictionary(*Parse(R"({"7": 1, " 2": "5", "3": []})"));
  EXPECT_EQ(*numbers.Find(2), 5);
  EXPECT_EQ(*numbers.Find(3), 0);
  EXPECT_THROW(BasicDictionaryParser::ParseIntKeyIntValueDictionary(*Parse(R"({"a": 1})")),
               Engine::FormatError);
  EXPECT_THROW(BasicDictionaryParser::ParseIntKeyIntValueDictionary(*Parse(R"({"1": 1, "01": 2})")),
               Engine::DuplicateKeyError);
}

}  // namespace
}  // namespace KT::Model::Persistence::Parsers::CommonParsers
