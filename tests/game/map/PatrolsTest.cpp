#include <cmath>
#include <numbers>

#include "framework/map/tilemap/Building.h"
#include "game/map/dragons/HabitatUnit.h"
#include "tests/support/TouchedWorld.h"

namespace KT::BuildMap::TileMap {
namespace {

class PatrolsTest : public Quarrow::TouchedWorld {
 protected:
  PatrolsTest() { Building->Add<Quarrow::TileMap::Building>(); }

  /// Twelve points on a circle of radius 6.
  PatrolRoute& AddRoute(const std::string& group = "EARTH") {
    SceneObject* route = Engine::Create("route", Engine::Create(group, Patrols));
    for (int i = 0; i < 12; i++) {
      const float angle = static_cast<float>(i) * std::numbers::pi_v<float> / 6;
      Engine::Create("point", route)
          ->GetTransform()
          .SetPosition(Vector3(std::sin(angle), 0, std::cos(angle)) * 6);
    }
    DragonsPatrolController::SetUp(*Building, Building);
    return *route->GetOrAdd<PatrolRoute>();
  }

  HabitatUnit& AddUnit() {
    auto* unit = Engine::Create("dragon", Building)->Add<HabitatUnit>();
    unit->Join(*Building->Get<Habitat>(), PatrolType::EARTH);
    return *unit;
  }

  SceneObject* Building = Engine::Create("habitat");
  SceneObject* Patrols = Engine::Create("Patrols", Building);
};

TEST_F(PatrolsTest, EachNewcomerTakesTheEmptiestRouteAndSpacesTheOthers) {
  AddRoute("LAVA");
  const PatrolRoute& first = AddRoute();
  const std::array units{&AddUnit(), &AddUnit(), &AddUnit()};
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
    ASSERT_NEAR(place.GetLength(), 5.5, 1.5);
    reached.insert(route.GetClosestPatrolPoint(place));
  }
  EXPECT_EQ(reached.size(), 12u);
}

TEST_F(PatrolsTest, TheClosestPointIsNoneThatLiesBehind) {
  PatrolRoute& route = AddRoute();
  route.PatrolPoints = {{0, 0, 0}, {10, 0, 0}, {20, 0, 0}};
  EXPECT_EQ(route.GetClosestPatrolPoint({8, 0, 0}), 1);
  EXPECT_EQ(route.GetClosestPatrolPoint({12, 0, 0}), 2);
  EXPECT_EQ(route.GetClosestPatrolPoint({19, 0, 0}), 0);
  route.PingPong = true;
  EXPECT_EQ(route.GetClosestPatrolPoint({19, 0, 0}), 2);
}

}  // namespace
}  // namespace KT::BuildMap::TileMap
