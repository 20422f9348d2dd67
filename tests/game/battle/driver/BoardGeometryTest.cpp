#include "game/battle/driver/BoardGeometry.h"

#include <gtest/gtest.h>

#include "game/model/spells/SpellModel.h"

namespace KT::BoardGeometry {
namespace {

TEST(BoardGeometry, ACardStandsOnTheLeftEdgeOfItsCellAndStaysOnItsSide) {
  const std::pair<float, float> cases[] = {{-25, -20}, {-17, -20}, {-16, -20}, {-15.9f, -16}, {0, -4},
                                           {0.1f, 0},  {3.9f, 0},  {4, 4},     {19, 4}};
  for (const auto& [finger, expected] : cases)
    EXPECT_EQ(GetPlayerPosition(finger, 2.5f, 4).X, expected) << finger;
}

TEST(BoardGeometry, BesideTheBoardTheNearestLaneCounts) {
  const std::pair<float, int> cases[] = {{-30, 1},  {-9.9f, 1}, {-0.1f, 2}, {0.1f, 3},
                                         {9.9f, 4}, {10, 4},    {30, 4}};
  for (const auto& [z, expected] : cases) EXPECT_EQ(GetNearestLane(z), expected) << z;
}

TEST(BoardGeometry, TheRightSideSeesTheBoardMirrored) {
  const Fix64Vector point = ToGame({-12, 0, -7.5f});
  EXPECT_EQ(int(point.x + Fix64::Half), 200);
  EXPECT_EQ(int(point.y + Fix64::Half), 50);
  EXPECT_NEAR(ToScene(point, true).X, -12, 0.01);
  EXPECT_NEAR(ToScene(point, false).X, 12, 0.01);
}

TEST(BoardGeometry, ASpellsAreaStaysOnTheBoard) {
  Model::Game::Spells::SpellBehaviorSetModel spell;
  for (const int tiles : {1, 2, 3}) {
    spell.HitSegment = spell.HitSegmentY = 50 * tiles;
    for (const float x : {-30.f, -19.f, 19.f, 30.f}) {
      const float middle = GetSpellPosition(x, 2.5f, spell, false).X;
      EXPECT_EQ(std::abs(middle) + static_cast<float>(tiles) * kCellSizeX / 2, kCastleDistance)
          << tiles << " tiles at " << x;
    }
  }
}

TEST(BoardGeometry, AGroupThatSpansLanesIsPushedInFromTheEdges) {
  using Lanes = std::vector<int>;
  const std::tuple<int, int, Lanes> cases[] = {{1, 3, {3}},         {2, 1, {1, 2}},    {2, 4, {4, 3}},
                                               {3, 1, {1, 2, 3}},   {3, 3, {2, 3, 4}}, {3, 4, {3, 2, 4}},
                                               {4, 2, {1, 2, 3, 4}}};
  for (const auto& [group, lane, expected] : cases) EXPECT_EQ(GetLanesOfVerticalGroup(group, lane), expected);
}

}  // namespace
}  // namespace KT::BoardGeometry
