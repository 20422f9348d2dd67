#include "engine/physics/Collider.h"

#include <gmock/gmock.h>

#include "engine/scene/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;

class ColliderTest : public testing::Test {
 protected:
  Collider* AddBox(float z, int layer = 0) {
    SceneObject* object = Create("box" + std::to_string(static_cast<int>(z)));
    object->GetTransform().SetPosition({0, 0, z});
    object->SetLayer(layer);
    return object->Add<BoxCollider>();
  }
  static std::vector<std::string> GetNames(std::span<const RayHit> hits) {
    std::vector<std::string> names;
    for (const RayHit& hit : hits) names.push_back(hit.Of ? hit.GetObject()->GetName() : "");
    return names;
  }
  ManualClock clock;
  World world{clock};
  const Ray ahead{{0, 0, 0}, Vector3::Forward()};
};

TEST_F(ColliderTest, RaysMeetTheNearestFirst) {
  AddBox(30);
  AddBox(10);
  AddBox(40, 3);
  AddBox(-10);
  Collider* second = AddBox(20);
  std::array<RayHit, 4> hits;
  hits[3].Of = second;
  EXPECT_EQ(Physics::Cast(ahead, hits, kEndless, 1), 3u);
  EXPECT_THAT(GetNames(hits), ElementsAre("box10", "box20", "box30", ""));
  EXPECT_EQ(Physics::Cast(ahead, std::span(hits).first(2), 35), 2u);
  EXPECT_THAT(GetNames(hits), ElementsAre("box10", "box20", "box30", ""));
  EXPECT_EQ(Physics::CastAll(ahead, 35).size(), 3u);
  second->SetIsEnabled(false);
  EXPECT_THAT(GetNames(Physics::CastAll(ahead)), ElementsAre("box10", "box30", "box40"));
  RayHit hit;
  EXPECT_TRUE(second->Cast(ahead, hit)) << "asked by itself";
  EXPECT_FALSE(second->Cast(ahead, hit, 19));
}

TEST_F(ColliderTest, ShapesMoveTurnAndStretchWithTheirObjects) {
  SceneObject* parent = Create("parent");
  SceneObject* object = Create("object", parent);
  auto* box = object->Add<BoxCollider>();
  box->SetSize({4, 1, 0});
  parent->GetTransform().SetPosition({0, 3, 10});
  RayHit hit;
  EXPECT_FALSE(box->Cast(ahead, hit));
  parent->GetTransform().SetEuler({0, 0, 90});
  parent->GetTransform().SetScale({2, 2, 2});
  ASSERT_TRUE(box->Cast(ahead, hit));
  EXPECT_FLOAT_EQ(hit.Distance, 10);
  EXPECT_FLOAT_EQ(hit.Normal.Z, -1);

  auto* sphere = object->Add<SphereCollider>();
  sphere->SetRadius(2);
  ASSERT_TRUE(sphere->Cast(ahead, hit));
  EXPECT_NEAR(hit.Distance, 10 - std::sqrt(7.f), 1e-4f);
  EXPECT_FALSE(sphere->Cast({{0, 3, 10}, Vector3::Up()}, hit)) << "from inside";
}

TEST_F(ColliderTest, BoundsSurroundAllBelow) {
  SceneObject* top = AddBox(4)->GetObject();
  EXPECT_EQ(GetColliderBounds(*top).GetCenter(), Vector3(0, 0, 4));
  SceneObject* ball = Create("ball", top);
  ball->GetTransform().SetLocalPosition({3, 0, 0});
  ball->GetTransform().SetLocalScale({2, 2, 2});
  ball->Add<SphereCollider>();
  const Bounds bounds = GetColliderBounds(*top);
  EXPECT_EQ(bounds.Least, Vector3(-0.5f, -1, 3));
  EXPECT_EQ(bounds.Most, Vector3(4, 1, 5));
}

}  // namespace
}  // namespace Engine
