/*
 * Checks the lookups of the alliance data: chest levels by contributions, countries by code, roles
 * by rank and scores by level. Each test first asks the empty tables for their fallback, then
 * fills the public containers directly and asks again.
 */
#include "game/model/alliances/AllianceGameData.h"

#include <gtest/gtest.h>

namespace KT::Model::Game::AllianceData {
namespace {

using Common::Services::GlobalsModel;

struct Alliances : testing::Test {
  // Declared first because Data is constructed with it.
  GlobalsModel GameGlobals;
  AllianceGameData Data{GameGlobals};
};

TEST_F(Alliances, FillTheChestLevelByLevel) {
  EXPECT_FALSE(Data.IsMaxChestLevelReached(5));
  EXPECT_EQ(Data.GetLocalContributions(5), 0);
  for (int contributions : {100, 250, 500}) {
    auto& level = Data.AllianceChestLevel.emplace_back();
    level.Contributions = contributions;
    level.RealLevel = static_cast<int>(Data.AllianceChestLevel.size());
  }
  struct {
    // Contributions are the totals at which a level is full, so a total of exactly 100 already
    // belongs to level 2. There 120 gives 120 - 100 = 20 of 250 - 100 = 150. A negative total
    // counts as 0, and beyond the last level the local part grows past its maximum, 350 of 250.
    int Total, RealLevel, Local, LocalMax;
  } const cases[] = {{-5, 1, 0, 100},   {50, 1, 50, 100},   {100, 2, 0, 150},
                     {120, 2, 20, 150}, {500, 3, 250, 250}, {600, 3, 350, 250}};
  for (const auto& [total, realLevel, local, localMax] : cases) {
    EXPECT_EQ(Data.GetAllianceChestLevelByContributions(total)->RealLevel, realLevel) << total;
    EXPECT_EQ(Data.GetLocalContributions(total), local) << total;
    EXPECT_EQ(Data.GetLocalMaxContributions(total), localMax) << total;
    EXPECT_EQ(Data.IsMaxChestLevelReached(total), total >= 500) << total;
  }
  EXPECT_EQ(Data.GetNextChestLevel(0)->RealLevel, 2);
}

TEST_F(Alliances, StandInForUnknownCountries) {
  EXPECT_EQ(Data.GetCountryFlagByCode("ES"), "flag-INT");
  const auto add = [&](const char* name, const char* code) {
    auto& country = Data.Countries.emplace_back();
    country.IdCountryName = name;
    country.CountryCode = code;
  };
  add("WORLD", "INT");
  add("SPAIN", "ES");
  // A second entry with the code INT tells the two lookups apart: asking for INT finds the first
  // one, asking for an unknown code does not.
  add("EARTH", "INT");
  EXPECT_EQ(Data.GetCountryNameByCode("ES"), "SPAIN");
  EXPECT_EQ(Data.GetCountryNameByCode("INT"), "WORLD");
  EXPECT_EQ(Data.GetCountryNameByCode("FR"), "EARTH") << "the last one with the code stands in";
}

TEST_F(Alliances, AllowWhatTheRankMayDo) {
  EXPECT_EQ(Data.GetRoleNameById(0), "");
  Data.Roles = {{.Name = "lead", .KickOut = true}, {.Name = "member"}};
  EXPECT_TRUE(Data.CanMakeKickOut(0));
  // Rank 1 has a role without the right, while -1 and 2 lie outside the table and are refused in
  // the same way.
  for (int rank : {-1, 1, 2}) EXPECT_FALSE(Data.CanMakeKickOut(rank)) << rank;
  EXPECT_EQ(Data.GetLevelRoleMember("stranger"), 1);
  EXPECT_EQ(Data.GetRoleNameById(5), "member");
}

TEST_F(Alliances, KnowTiersInTheOrderOfTheTable) {
  EXPECT_EQ(Data.GetMaxTier(), 0);
  for (int level : {3, 1, 2}) Data.LevelAlliances[level] = level * 100;
  // The result is the level inserted last, not the highest one, so the order of insertion matters
  // to callers.
  EXPECT_EQ(Data.GetMaxTier(), 2);
  EXPECT_EQ(Data.GetScoreforLevel(3), 300);
  EXPECT_EQ(Data.GetScoreforLevel(7), -1);
  EXPECT_EQ(Data.FindWeightByRarity(DragonTypes::Rarity::Epic), 1);
}

}  // namespace
}  // namespace KT::Model::Game::AllianceData
