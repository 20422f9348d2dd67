#include "game/battle/sim/BattleLaneController.h"

#include "game/battle/sim/CollisionAvoidanceController.h"
#include "game/battle/sim/InsertionSort.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using BattleLane = BattleFixture;

TEST_F(BattleLane, PlacesUnitsByColumnAndSide) {
  BattleLaneController& lane = Lane(2);
  EXPECT_EQ(lane.ColumnToPosition(3), Fix64Vector(300, 250, 0));
  EXPECT_EQ(lane.PositionToColumn(999), 9);
  EXPECT_EQ(lane.PositionToColumn(1000), 10);
  EXPECT_EQ(lane.PositionToColumn(-50), 0);
  for (const int team : {0, 1}) {
    auto* model = Map().Make<BattleDragonModel>();
    model->SetDeployOffset({20, -20, 0});
    auto* dragon = Map().Make<BattleDragonController>(model, &Team(team));
    lane.Add(dragon, 3);
    EXPECT_EQ(dragon->GetPosition(), team == 0 ? Fix64Vector(320, 230, 0) : Fix64Vector(380, 230, 0));
  }
}

TEST_F(BattleLane, TheLighterOfTwoGivesWay) {
  BattleDragonController* heavy = Place(0, 0, 500, {.Radius = 20, .Weight = 3});
  BattleDragonController* light = Place(0, 0, 510, {.Radius = 20, .Weight = 1});
  light->GetModel()->SetPosition({510, 80, 0});
  heavy->GetModel()->SetPosition({500, 50, 0});
  CollisionAvoidanceController::UpdateUnitsAvoidance(Lane(0));
  const Fix64Vector lightMoved = light->GetPosition() - Fix64Vector(510, 80, 0);
  const Fix64Vector heavyMoved = heavy->GetPosition() - Fix64Vector(500, 50, 0);
  EXPECT_GT(lightMoved.x, 0);
  EXPECT_LT(heavyMoved.x, 0);
  // The heavy one stands still and counts half: 1.5 to 1.
  EXPECT_EQ(int(lightMoved.x / -heavyMoved.x * 100 + Fix64::Half), 150);
}

TEST_F(BattleLane, ThoseOnOneLineDrawWhereToGo) {
  Place(0, 0, 500, {.Radius = 20});
  Place(0, 0, 510, {.Radius = 20});
  Place(0, 0, 515, {.Radius = 20, .Moves = MovementMode::Air});
  Map().ToString();
  CollisionAvoidanceController::UpdateUnitsAvoidance(Lane(0));
  EXPECT_FALSE(Map().GetGameEvents().IsEmpty());
  const std::string events = Map().GetGameEvents().ToString();
  EXPECT_EQ(std::count(events.begin(), events.end(), '\n'), 1);
  EXPECT_NE(events.find("collision avoidance"), std::string::npos);
}

TEST_F(BattleLane, APushIsRepeatedForEachLaterNeighbour) {
  BattleDragonController* pushed = Place(0, 0, 500, {.Radius = 10});
  BattleDragonController* other = Place(0, 0, 510, {.Radius = 10});
  other->GetModel()->SetPosition({510, 90, 0});
  pushed->GetModel()->SetPosition({500, 75, 0});
  const auto push = [&] {
    CollisionAvoidanceController::UpdateUnitsAvoidance(Lane(0));
    const Fix64 moved = pushed->GetPosition().x - 500;
    other->GetModel()->SetPosition({510, 90, 0});
    pushed->GetModel()->SetPosition({500, 75, 0});
    return moved;
  };
  const Fix64 once = push();
  EXPECT_LT(once, 0);
  Place(0, 0, 900);
  EXPECT_EQ(push(), once * 2);
  Place(0, 0, 800);
  EXPECT_EQ(push(), once * 3);
}

TEST_F(BattleLane, PushesThatCancelOutLeaveRoomForFurtherOnes) {
  BattleDragonModel* pushed = Place(0, 0, 500, {.Radius = 50})->GetModel();
  BattleDragonModel* behind = Place(0, 0, 470, {.Radius = 50})->GetModel();
  const auto push = [&] {
    pushed->SetPosition({500, 50, 0});
    behind->SetPosition({470, 20, 0});
    CollisionAvoidanceController::UpdateUnitsAvoidance(Lane(0));
    return pushed->GetPosition();
  };
  const Fix64Vector once = push();
  // Somebody pushes it back as hard, and a third one touches it only where it stands by then.
  Place(0, 0, 0, {.Radius = 50})->GetModel()->SetPosition(once + Fix64Vector(30, 30, 0));
  Place(0, 0, 0, {.Radius = 50})->GetModel()->SetPosition(once + Fix64Vector(97, 20, 0));
  EXPECT_LT(push().x, once.x);
}

TEST_F(BattleLane, AnObstacleInTwoLanesIsUpdatedOnceAndLeavesBoth) {
  StoneController* stone = PlaceStone(0, 1, 500, 6000);
  Lane(2).AddObstacle(stone);
  Step(10);
  // 6000 in 60 seconds: a little over 33 in ten steps.
  EXPECT_EQ(int(Health(stone)), 5966);
  stone->Kill();
  Step();
  for (const int lane : {1, 2}) EXPECT_EQ(Lane(lane).GetObstacles().size(), 2);
}

/// Moves its dragon on in the first step.
class Mover : public DragonBehaviourController {
 public:
  Mover(BattleDragonController* dragon, std::string_view name, int direction)
      : DragonBehaviourController(dragon, name), Direction(direction) {}
  void Update(int) override {
    ++Updates;
    const int direction = std::exchange(Direction, 0);
    if (direction != 0) GetDragon()->GetLane()->MoveDragonToNeighbour(GetDragon(), direction);
  }
  void DragonMovedToAnotherLane() override { ++Moves; }
  int Direction;
  int Updates = 0;
  int Moves = 0;
};

TEST_F(BattleLane, WhoChangesLaneUpwardsActsTwiceAndTheNextMissesItsTurn) {
  auto* up = Attach<Mover>(Place(0, 1, 500), "", 1);
  auto* next = Attach<Mover>(Place(0, 1, 600), "", 0);
  auto* down = Attach<Mover>(Place(0, 3, 500), "", -1);
  auto* off = Attach<Mover>(Place(0, 0, 500), "", -1);
  Step();
  EXPECT_EQ(up->Updates, 2);
  EXPECT_EQ(up->Moves, 1);
  EXPECT_EQ(next->Updates, 0);
  EXPECT_EQ(down->Updates, 1);
  EXPECT_EQ(down->GetDragon()->GetLane(), &Lane(2));
  // There is no lane below the first.
  EXPECT_EQ(off->GetDragon()->GetLane(), &Lane(0));
  EXPECT_EQ(off->Moves, 0);
}

TEST(InsertionSort, FollowsItsStepsWhereTheComparisonIsNoOrdering) {
  std::vector<std::pair<int, char>> list{{2, 'a'}, {1, 'b'}, {2, 'c'}, {1, 'd'}, {1, 'b'}};
  // Nothing is equal: those at one place pass each other, others don't.
  ListExtensions::InsertionSort(list, [](const auto& a, const auto& b) {
    if (a.first != b.first) return a.first < b.first ? -1 : 1;
    return a.second != b.second ? -1 : 1;
  });
  std::string order;
  for (const auto& [weight, name] : list) order += name;
  EXPECT_EQ(order, "bdbac");
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
