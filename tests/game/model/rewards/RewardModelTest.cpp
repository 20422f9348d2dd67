#include "game/model/rewards/RewardModel.h"

#include <gtest/gtest.h>

#include "framework/attributes/AttrDic.h"

namespace KT::Model::Game::Rewards {
namespace {

RewardModel Resources(std::vector<Resource> resources) {
  RewardModel reward("bonus");
  reward.RewardType = RewardType::Resource;
  reward.Resources = ResourceList(std::move(resources));
  return reward;
}

TEST(RewardModel, NamesItselfAfterItsFirstResource) {
  RewardModel reward = Resources({Resource(Resource::Type::GEMS, 1234), Resource(Resource::Type::XP, 5)});
  reward.Rarity = 3;
  EXPECT_EQ(reward.GetAmountText(), "1 234");
  EXPECT_EQ(reward.GetInboxThumbnailName(), "ic-silver-gems_thumb");
  EXPECT_EQ(reward.GetSubType(), "GEMS");
  reward.Rarity = 7;
  EXPECT_EQ(reward.GetInboxThumbnailName(), "ic--gems_thumb");
}

TEST(RewardModel, DescribesGoldAsGold) {
  const std::pair<std::vector<Resource>, const char*> cases[] = {
      {{Resource(Resource::Type::GOLD, 500), Resource(Resource::Type::GEMS, 3)},
       "CHEST_REWARD_GOLD_AMOUNT_FORMAT_NAME_KEY"},
      {{Resource(Resource::Type::GEMS, 2)}, "CHEST_REWARD_GEMS_AMOUNT_FORMAT_NAME_KEY"},
      {{Resource(Resource::Type::GEMS, 1)}, "CHEST_REWARD_GEM_AMOUNT_FORMAT_NAME_KEY"},
      {{Resource(Resource::Type::XP, 1)}, ""},
      {{}, ""}};
  for (const auto& [resources, key] : cases) EXPECT_EQ(Resources(resources).GetDescription(), key);
}

TEST(RewardModel, IsStoredWithItsResources) {
  const auto attr =
      Resources({Resource(Resource::Type::GOLD, 5), Resource(Resource::Type::GOLD, 7)}).ToAttr();
  EXPECT_EQ(attr->ToJsonString(),
            R"({"NameId" : "bonus", "Rarity" : 1, "RewardType" : "Resource", "EntityId" : "", )"
            R"("Resource" : {"GOLD" : 12}})");
  EXPECT_FALSE(RewardModel().ToAttr()->ContainsKey("Resource"));
}

TEST(RewardModel, CountsRewards) {
  const int first = RewardModel().GetId();
  EXPECT_EQ(RewardModel().GetId(), first + 1);
}

}  // namespace
}  // namespace KT::Model::Game::Rewards
