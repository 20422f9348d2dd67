#include <gmock/gmock.h>

#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "framework/core/scene/GameObjectExtension.h"
#include "framework/core/scene/TransformExtension.h"

namespace Quarrow::Base {
namespace {

class ObjectHelpersTest : public testing::Test {
 protected:
  Engine::ManualClock clock;
  Engine::World world{clock};
  SceneObject* a = Engine::Create("A");
  SceneObject* b = Engine::Create("B", a);
  SceneObject* c = Engine::Create("C", b);
};

TEST_F(ObjectHelpersTest, WalkTheHierarchy) {
  EXPECT_EQ(GetFullPath(c), "/A/B/C");
  c->Add<Engine::BoxCollider>();
  a->Add<Engine::BoxCollider>();
  EXPECT_EQ(GetParentWithComponent<Engine::Collider>(b), a);
  std::vector<Engine::Collider*> found;
  GetObjectsOfTypeRecursiveDown(a, found);
  EXPECT_EQ(found.size(), 2u);
  SetRecursiveColliderActive(a, false);
  EXPECT_FALSE(found[1]->IsEnabled());
  EXPECT_EQ(FindOrCreateChildGameObject(a, "C"), c);
  EXPECT_EQ(FindOrCreateChildGameObject(a, "D")->GetParent(), a);
  b->SetIsActive(false);
  RemoveChildren(b, false);
  EXPECT_EQ(b->GetChildCount(), 1);
  RemoveChildren(b, true);
  EXPECT_EQ(b->GetChildCount(), 0);
}

TEST_F(ObjectHelpersTest, CountScriptsOnlyAndDestroyComponentsLater) {
  struct Script : Engine::Component {};
  const Engine::Ref<Script> script = b->Add<Script>();
  b->Add<Engine::BoxCollider>();
  EXPECT_THAT(GetInterfaceComponentsInChildren<Script>(a), testing::ElementsAre(script.Get()));
  DestroyAfterThisSeconds(script.Get(), 0.5);
  EXPECT_TRUE(script);
  clock.Advance(0.6);
  world.RunFrame();
  EXPECT_FALSE(script);
  EXPECT_FALSE(b->IsGone());
}

TEST_F(ObjectHelpersTest, TurnTowardsThings) {
  Transform& transform = a->GetTransform();
  EXPECT_NEAR(GetYAngleToDir(transform, Vector3::Right()), 90, 1e-3);
  RotateYToPoint(transform, {5, 0, 0}, 0.5f);
  EXPECT_NEAR(transform.GetEuler().Y, 45, 1e-3);
  SetLocalPositionY(transform, 3);
  SetRotationY(transform, 10);
  EXPECT_EQ(transform.GetLocalPosition(), Vector3(0, 3, 0));
  EXPECT_NEAR(transform.GetEuler().Y, 10, 1e-3);
  b->GetTransform().SetPosition({1, 2, 3});
  AddAsChildRelative(a, b);
  EXPECT_LT((b->GetTransform().GetLocalPosition() - Vector3(1, 2, 3)).GetLength(), 1e-4f);
}

TEST_F(ObjectHelpersTest, FindTheGroundInTheView) {
  auto* camera = a->Add<Engine::Camera>();
  a->GetTransform().SetPosition({0, 10, 0});
  a->GetTransform().SetEuler({45, 0, 0});
  EXPECT_LT((WorldPosFromScreenNormalized(*camera, {0, 0}) - Vector3(0, 0, 10)).GetLength(), 1e-3f);
  a->GetTransform().SetEuler({-45, 0, 0});
  EXPECT_EQ(WorldPosFromScreenNormalized(*camera, {0, 0}), Vector3());
}

TEST(EngineLayer, IsNeverTheFirst) {
  Utils::EngineLayer layer;
  layer.Set(31);
  layer.Set(0);
  layer.Set(32);
  EXPECT_EQ(layer.GetLayerIndex(), 31);
  EXPECT_EQ(layer.GetMask(), std::numeric_limits<std::int32_t>::min());
}

}  // namespace
}  // namespace Quarrow::Base
