#include "game/battle/driver/BoardGeometry.h"

#include "tests/game/battle/BattleFixture.h"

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

class TallSpells : public ::Game::DeterministicBattle::Controller::BattleFixture {};

TEST_F(TallSpells, ReachAllLanesWhereverTheyAreDropped) {
  Model::Game::Spells::SpellBehaviorSetModel* spell = nullptr;
  AddSpellCard(1, "Rage", [&spell](auto& row, auto& level) {
    spell = &row;
    row.HitSegment = 100;
    level.SpellDuration = 330;
  });
  for (const int lanes : {4, 5, 6, 7, 10}) {
    spell->HitSegmentY = 50 * lanes;
    for (const float laneZ : {-7.5f, -2.5f, 2.5f, 7.5f}) {
      SCOPED_TRACE(std::to_string(lanes) + " lanes, dropped at " + std::to_string(laneZ));
      const Vector3 middle = GetSpellPosition(2, laneZ, *spell, false);
      const float half = static_cast<float>(lanes) * kCellSizeY / 2;
      EXPECT_TRUE(middle.Z - half <= -10 && middle.Z + half >= 10) << "shown around " << middle.Z;
      const Fix64Vector target = ToGame(middle);
      for (int lane = 0; lane < kLanes; lane++) Place(0, lane, target.x);
      Map().DeploySpellCard({.UnitModelID = 1, .PosX = int(target.x), .PosY = int(target.y), .UnitLevel = 1});
      Step(3);
      for (auto* lane : Map().GetLanes()) {
        EXPECT_FALSE(lane->GetDragons().at(0)->GetModel()->GetBehaviours().empty()) << lane->GetID();
        lane->GetDragons().clear();
      }
      Step(20);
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
