/*
 * Checks the tables that turn experience into levels, and levels into rewards and titles. Levels
 * are positions in a table, counted from 1, and levels beyond the end mostly read the last row.
 */
#include <gtest/gtest.h>

#include "game/model/levels/PlayerLevelCollection.h"
#include "game/model/levels/XPModel.h"

namespace KT::Model::Game {
namespace {

using Dragons::DragonTypes::Rarity;

TEST(XPModel, FindsTheLevelOfAnyExperience) {
  XPCollection levels;
  // The Level column starts at 7, yet the expected levels are 1 to 3, as the position of the row
  // counts.
  levels.Add({.Level = 7, .Xp = 0, .TotalXp = 0, .CastleHealth = 1000});
  levels.Add({.Level = 8, .Xp = 10, .TotalXp = 10, .CastleHealth = 1100});
  levels.Add({.Level = 9, .Xp = 20, .TotalXp = 30, .CastleHealth = 1210});
  // The level is the last row whose TotalXp is reached, so 29 is still 2 and 30 is 3; -5 reaches
  // none and gets the last level.
  const struct { int Xp, Level; } cases[] = {{0, 1}, {9, 1}, {10, 2}, {29, 2}, {30, 3}, {1000, 3}, {-5, 3}};
  for (const auto& each : cases) EXPECT_EQ(levels.GetLevelByExperience(each.Xp), each.Level) << each.Xp;

  // Reads Xp of the following row, so the last level has nothing left to gain.
  EXPECT_EQ(levels.GetExperienceToNextLevel(1), 10);
  EXPECT_EQ(levels.GetExperienceToNextLevel(2), 20);
  EXPECT_EQ(levels.GetExperienceToNextLevel(3), 0);
  EXPECT_TRUE(levels.IsLastLevel(3));
  EXPECT_EQ(levels.GetHealthByLevel(2), 1100);
  EXPECT_EQ(levels.GetHealthByLevel(12), 1210);
  // Levels without a row are reported, and harmless.
  EXPECT_EQ(levels.GetHealthByLevel(0), 0);
  EXPECT_EQ(XPCollection().GetExperienceByLevel(1), 0);
}

TEST(XPModel, RewardsWhatWasLevelledUp) {
  XPModel xp;
  // The level comes first, followed by the rewards for common, rare, epic and legendary.
  xp.XPCards.Add({1, 1, 2, 3, 4});
  xp.XPCards.Add({2, 10, 20, 30, 40});
  xp.XPRewardHabitats.Add({1, 5, 0, 0, 0});
  EXPECT_EQ(xp.GetXPRewardForCards(1, Rarity::Epic), 3);
  // Level 9 has no row and takes the last one.
  EXPECT_EQ(xp.GetXPRewardForCards(9, Rarity::Legendary), 40);
  EXPECT_EQ(xp.GetXPRewardForCards(1, Rarity::None), 0);
  EXPECT_EQ(xp.GetXPRewardForHabitat(1), 5);
  EXPECT_EQ(XPModel().GetXPRewardForHabitat(1), 0);
  EXPECT_EQ(XPRewardData::GetRarity("rare"), Rarity::Rare);
  // Names are matched by exact case, and an unknown one counts as Common.
  EXPECT_EQ(XPRewardData::GetRarity("Rare"), Rarity::Common);
}

TEST(PlayerLevelCollection, ReadsRewardsAndTitles) {
  PlayerLevelCollection levels;
  levels.Add({.TotalXp = 0, .GoldReward = 5, .Title = "EGG"});
  levels.Add({.TotalXp = 100, .GoldReward = 50, .Title = "HATCHLING"});
  EXPECT_EQ(levels.GetGoldRewardByLevel(1), 5);
  EXPECT_EQ(levels.GetPlayerLevelByLevel(7)->GoldReward, 50);
  EXPECT_EQ(levels.GetTitleRewardByLevel(2), "HATCHLING");
  // Level 0 lies before the first row and gives an empty title, while 7 above was cut back to the
  // last row.
  EXPECT_EQ(levels.GetTitleRewardByLevel(0), "");
}

}  // namespace
}  // namespace KT::Model::Game
