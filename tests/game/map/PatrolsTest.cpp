/*
 * Checks how dragons share the patrol routes of a habitat and walk along them. The first fixture
 * builds a bare habitat with circular routes, on which units join, get spaced out and are followed
 * for many seconds. The second loads real dragon figures, each with its own nest, and watches
 * their resting, walking and facing frame by frame. In both, DragonsPatrolController::SetUp has to
 * run on the building before a dragon is added.
 */
#include <cmath>
#include <numbers>

#include "engine/resources/Assets.h"
#include "framework/map/tilemap/Building.h"
#include "game/creatures/CreatureController.h"
#include "game/map/dragons/HabitatUnit.h"
#include "game/player/cards/DragonInstance.h"
#include "tests/game/creatures/FiguresFixture.h"
#include "tests/support/TouchedWorld.h"

namespace KT::BuildMap::TileMap {
namespace {

class PatrolsTest : public Quarrow::TouchedWorld {
 protected:
  // The members below are initialised before this body runs, so Building already exists. The
  // component's type needs its full name because the member hides the short one.
  PatrolsTest() { Building->Add<Quarrow::TileMap::Building>(); }

  /// Twelve points on a circle of radius 6.
  PatrolRoute& AddRoute(const std::string& group = "EARTH") {
    SceneObject* route = Engine::Create("route", Engine::Create(group, Patrols));
    for (int i = 0; i < 12; i++) {
      // Steps of 30 degrees, starting at (0, 0, 6) and turning towards positive X.
      const float angle = static_cast<float>(i) * std::numbers::pi_v<float> / 6;
      Engine::Create("point", route)
          ->GetTransform()
          .SetPosition(Vector3(std::sin(angle), 0, std::cos(angle)) * 6);
    }
    // Runs after the points are in place and again for each further route, so the controller knows
    // the new one too.
    DragonsPatrolController::SetUp(*Building, Building);
    return *route->GetOrAdd<PatrolRoute>();
  }

  HabitatUnit& AddUnit() {
    auto* unit = Engine::Create("dragon", Building)->Add<HabitatUnit>();
    // Join needs the Habitat of the building, so the tests add a route, and with it run SetUp,
    // before their first unit.
    unit->Join(*Building->Get<Habitat>(), PatrolType::EARTH);
    return *unit;
  }

  SceneObject* Building = Engine::Create("habitat");
  // Created as a child of Building and so declared after it.
  SceneObject* Patrols = Engine::Create("Patrols", Building);
};

TEST_F(PatrolsTest, EachNewcomerTakesTheEmptiestRouteAndSpacesTheOthers) {
  AddRoute("LAVA");
  const PatrolRoute& first = AddRoute();
  // The units join in the order written, since a braced list is evaluated from left to right. The
  // LAVA route added first is passed over, as these units ask for EARTH.
  const std::array units{&AddUnit(), &AddUnit(), &AddUnit()};
  // Read once the three have joined, because a newcomer can shift the targets of the others.
  // Points 0, 3 and 9 leave gaps of 3, 6 and 3 on the round of 12.
  EXPECT_EQ(units[0]->GetNextPatrolPoint(), 0);
  EXPECT_EQ(units[1]->GetNextPatrolPoint(), 3);
  EXPECT_EQ(units[2]->GetNextPatrolPoint(), 9);
  EXPECT_EQ(first.GetActivePatrollers().size(), 3u);

  const PatrolRoute& second = AddRoute();
  EXPECT_EQ(AddUnit().GetCurrentPatrolRoute(), &second);
}

TEST_F(PatrolsTest, ADragonGoesRoundAndRoundNearItsRoute) {
  const PatrolRoute& route = AddRoute();
  const HabitatUnit& unit = AddUnit();
  std::set<int> reached;
  for (int second = 0; second < 90; second++) {
    Frames(50);
    const Vector3 place = unit.GetTransform().GetPosition();
    // Allows 4 to 7 from the centre, so the dragon may cut the corners of its circle of radius 6
    // but not cross the middle.
    ASSERT_NEAR(place.GetLength(), 5.5, 1.5);
    reached.insert(route.GetClosestPatrolPoint(place));
  }
  EXPECT_EQ(reached.size(), 12u);
}

TEST_F(PatrolsTest, TheClosestPointIsNoneThatLiesBehind) {
  PatrolRoute& route = AddRoute();
  route.PatrolPoints = {{0, 0, 0}, {10, 0, 0}, {20, 0, 0}};
  EXPECT_EQ(route.GetClosestPatrolPoint({8, 0, 0}), 1);
  // Point 1 is nearer, 2 away against 8, but it lies behind a walker heading for point 2.
  EXPECT_EQ(route.GetClosestPatrolPoint({12, 0, 0}), 2);
  // On a closed route the leg after the last point leads back to point 0, and seen that way 19 is
  // already past 20. With PingPong the last point is where the walker turns, so it still lies
  // ahead.
  EXPECT_EQ(route.GetClosestPatrolPoint({19, 0, 0}), 0);
  route.PingPong = true;
  EXPECT_EQ(route.GetClosestPatrolPoint({19, 0, 0}), 2);
}

/// Two dragons of one kind, each in a nest of its own.
class DragonsAtHome : public FiguresFixture {
 protected:
  CreatureController& AddDragon() {
    SceneObject* nest = Engine::Copy(*Engine::Assets::Get().LoadTemplate("models/buildings/habitat"));
    nest->Add<Quarrow::TileMap::Building>();
    CreatureController* dragon = CreatureController::LoadCreatureController(Make<DragonInstance>(&Dragon),
                                                                            CreatureAnimatorType::Map, "", 1);
    DragonsPatrolController::SetUp(*nest, nest).AddDragon(*dragon);
    return *dragon;
  }

  // Declared before Dragons, whose initialiser calls AddDragon and takes the address of this
  // model.
  DragonModel Dragon = *GetPractice().GetDragons().FindByCreatureType("fire_01");
  std::array<CreatureController*, 2> Dragons{&AddDragon(), &AddDragon()};
};

TEST_F(DragonsAtHome, RestAndWalkEachInItsOwnTimeAndNeverShowTheirBacks) {
  std::array<std::string, 2> days;
  for (int frame = 0; frame < 1800; frame++) {
    RunFrames(1);
    for (std::size_t i = 0; i < Dragons.size(); i++) {
      const CreatureController& dragon = *Dragons[i];
      const HabitatUnit& unit = *dragon.Get<HabitatUnit>();
      const Vector3 front = unit.GetCurrentPatrolRoute()->GetTransform().GetForward() * -1;
      // For directions of length 1 a product above 0.5 means less than 60 degrees off the front.
      // The assertion stops at the first frame that fails and names it.
      ASSERT_GT(Dot(dragon.GetDragonGameObject()->GetTransform().GetForward(), front), 0.5f) << frame;
      // Adds one letter per frame, so the two strings can be counted and also compared as
      // timelines. If both dragons kept the same rhythm, the strings would be equal.
      days[i] += unit.MoveSpeed > 0 ? 'w' : 'r';
    }
  }
  for (const std::string& day : days) {
    EXPECT_GT(std::ranges::count(day, 'w'), 100);
    EXPECT_GT(std::ranges::count(day, 'r'), 600);
  }
  EXPECT_NE(days[0], days[1]);
}

}  // namespace
}  // namespace KT::BuildMap::TileMap
