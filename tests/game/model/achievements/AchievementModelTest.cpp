/*
 * Feeds a collection of achievement tiers in mixed order and checks the sorting, the grouping by
 * name and both kinds of lookup.
 */
#include "game/model/achievements/AchievementModel.h"

#include <gmock/gmock.h>

namespace KT::Model::Game::Achievements {
namespace {

std::shared_ptr<AchievementModel> Tier(std::string name, int order, int tier) {
  auto model = std::make_shared<AchievementModel>();
  model->Name = std::move(name);
  model->Order = order;
  model->Tier = tier;
  return model;
}

TEST(AchievementsCollection, SortsAndGroupsItsTiers) {
  AchievementsCollection achievements;
  EXPECT_TRUE(achievements.IsEmpty());
  achievements.SetInternalData(
      {Tier("wins", 2, 3), Tier("wins", 2, 1), Tier("gold", 1, 2), Tier("gold", 1, 1), Tier("wins", 2, 2)});

  std::string order;
  // Writes the names and tier numbers into one string, so a single comparison covers the order of
  // the groups and of the tiers within them.
  for (const auto& [name, tiers] : achievements.GetGroupedByName()) {
    order += name;
    for (const AchievementModel* tier : tiers) order += std::to_string(tier->Tier);
  }
  EXPECT_EQ(order, "gold12wins123");
  // Of several tiers with one name the lowest is returned, though tier 3 was handed in first.
  // Names are matched by case.
  EXPECT_EQ(achievements.FindByName("wins")->Tier, 1);
  EXPECT_EQ(achievements.FindByName("Wins"), nullptr);
  // FindByName answers an unknown name with null, while GetByName throws and puts the name into
  // its message.
  EXPECT_THAT(
      [&] { achievements.GetByName("chests"); },
      testing::ThrowsMessage<Engine::KeyNotFoundError>("Could not find an Achievement with name chests"));
}

}  // namespace
}  // namespace KT::Model::Game::Achievements
