#include "game/battle/view/dragons/ElbowRoom.h"

#include <gtest/gtest.h>

namespace Game::DeterministicBattle::View {
namespace {

using Engine::Vector3;

constexpr float kFrame = 1 / 60.f;
constexpr float kFarAway = 100;

TEST(ElbowRoom, AFigureWhoseUnitIsPushedAsideFollowsAtAWalk) {
  ElbowRoom room;
  Vector3 unit{3, 0, 0};
  room.Resist(unit, 0.1f);
  float before = 0;
  for (int i = 0; i < 600; i++) {
    room.Step(unit, 0, kFarAway, kFrame);
    const float now = unit.X + room.GetOffset().X;
    EXPECT_LT(std::abs(now - before), 0.16f) << i;
    before = now;
  }
  EXPECT_NEAR(before, unit.X, 0.01f);
}

TEST(ElbowRoom, AFigureWhoseUnitIsThrownFarHurriesAfterIt) {
  ElbowRoom room;
  const Vector3 unit{12, 0, 0};
  room.Resist({24, 0, 0}, 0.1f);
  for (int i = 0; i < 60; i++) room.Step(unit, 0, kFarAway, kFrame);
  EXPECT_LT(room.GetOffset().GetLength(), 5);
}

TEST(ElbowRoom, FriendsPartAndEnemiesFaceEachOtherOrPassBy) {
  const ElbowRoom::Figure own{.Place = {0, 0, 0.1f}, .IsPlayer = true, .Id = 1};
  const auto getOffset = [&own](const ElbowRoom::Figure& other, bool stops) {
    ElbowRoom room;
    room.Avoid(own, other, stops);
    room.Step(own.Place, 0, kFarAway, kFrame);
    return room.GetOffset();
  };
  const Vector3 friendly = getOffset({.Place = {0, 0, -0.1f}, .IsPlayer = true, .Id = 2}, true);
  EXPECT_GT(friendly.Z, 0);
  EXPECT_EQ(friendly.X, 0);
  const Vector3 hostile = getOffset({.Place = {0, 0, -0.1f}, .IsPlayer = false, .Id = 2}, true);
  EXPECT_LT(hostile.X, 0);
  EXPECT_EQ(hostile.Z, 0);
  const Vector3 passing = getOffset({.Place = {0.5f, 0, -0.1f}, .IsPlayer = false, .Id = 2}, false);
  EXPECT_EQ(passing.X, 0);
  EXPECT_GT(passing.Z, 0);
}

TEST(ElbowRoom, ATallFigureComesForwardWithinItsLane) {
  const auto getPlace = [](float farthestZ) {
    ElbowRoom room;
    for (int i = 0; i < 100; i++) room.Step({0, 0, 7.5f}, 7.5f, farthestZ, kFrame);
    return 7.5f + room.GetOffset().Z;
  };
  EXPECT_FLOAT_EQ(getPlace(6.5f), 6.5f);
  EXPECT_FLOAT_EQ(getPlace(1), 5.2f);
}

}  // namespace
}  // namespace Game::DeterministicBattle::View
