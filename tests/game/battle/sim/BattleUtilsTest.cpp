#include "game/battle/sim/BattleUtils.h"

#include <gtest/gtest.h>

#include "game/battle/sim/BattlePositionsConverter.h"

namespace Game::DeterministicBattle {
namespace {

TEST(BattleUtils, FindsColumnsAndTilesOfPoints) {
  struct Case {
    Fix64 X;
    int Column;
    int Centre;
  };
  // Whole numbers round down, quotients towards zero.
  const Case cases[] = {
      {Fix64(99999) / 100, 9, 950}, {1000, 10, 1050}, {-50, 0, 50}, {-130, -1, -50}, {130, 1, 150}};
  for (const Case& expected : cases) {
    const Fix64Vector point(expected.X, expected.X, 7);
    EXPECT_EQ(DeterministicBattleUtils::PosToColumn(point), expected.Column);
    EXPECT_EQ(DeterministicBattleUtils::PosToLane(point), expected.Column);
    EXPECT_EQ(DeterministicBattleUtils::SnapToTile(point), Fix64Vector(expected.Centre, expected.Centre, 7));
  }
  EXPECT_EQ(DeterministicBattleUtils::GetSpellCastlePosition(-1), Fix64Vector(-100, 200, 225));
  EXPECT_EQ(DeterministicBattleUtils::GetSpellCastlePosition(3), Fix64Vector::zero);
}

TEST(BattlePositionsConverter, ShowsEachPlayerTheOwnCastleOnOneSide) {
  using BattlePositionsConverter::EnginePoint;
  const auto isNear = [](const EnginePoint& a, const EnginePoint& b) {
    return std::equal(a.begin(), a.end(), b.begin(),
                      [](float x, float y) { return std::abs(x - y) < 0.001f; });
  };
  const Fix64Vector point(100, 50, 25);
  EXPECT_TRUE(isNear(BattlePositionsConverter::GamePointToEngine(point, true), {-16, 1, -7.5f}));
  EXPECT_TRUE(isNear(BattlePositionsConverter::GamePointToEngine(point, false), {16, 1, -7.5f}));
}

}  // namespace
}  // namespace Game::DeterministicBattle
