#include "framework/core/scene/ObjectPool.h"

#include <gmock/gmock.h>

#include "engine/particles/ParticleSystem.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/scene/World.h"
#include "framework/core/platform/DeviceUtils.h"

namespace Quarrow::Pooling {
namespace {

using testing::ElementsAre;

class Spark final : public Engine::Component, public IRecyclable {
 public:
  void OnSpawn() override {
    Log += GetObject()->IsActiveInHierarchy() && ObjectPool::IsSpawned(GetObject()) ? "s" : "?";
  }
  void OnRecycle() override { Log += GetObject()->IsActiveInHierarchy() ? "r" : "?"; }
  std::string Log;
};

class ObjectPoolTest : public testing::Test {
 protected:
  ObjectPoolTest() {
    template_->Add<Spark>();
    template_->Add<Engine::ParticleSystem>();
    template_->GetTransform().SetLocalPosition({1, 2, 3});
  }
  void RunFrame() {
    clock.Advance(0.1);
    world.RunFrame();
  }
  Engine::ManualClock clock;
  Engine::World world{clock};
  std::unique_ptr<SceneObject> owner = std::make_unique<SceneObject>("effect");
  SceneObject* template_ = owner.get();
};

TEST_F(ObjectPoolTest, HandsOutCopiesInTheOrderOfTheirReturn) {
  ASSERT_TRUE(ObjectPool::CreatePool(template_, 2));
  EXPECT_EQ(ObjectPool::CreatePool(template_, 0), nullptr);
  SceneObject* first = ObjectPool::Spawn(template_, nullptr, {5, 0, 0});
  SceneObject* second = ObjectPool::Spawn(template_);
  SceneObject* third = ObjectPool::Spawn(template_);
  EXPECT_EQ(first->GetTransform().GetPosition(), Vector3(5, 0, 0));
  EXPECT_TRUE(first->Get<Engine::ParticleSystem>()->IsPlaying());
  EXPECT_EQ(ObjectPool::CountSpawned(template_), 3);

  ObjectPool::Recycle(second);
  ObjectPool::Recycle(first);
  ObjectPool::Recycle(first);  // twice is harmless
  EXPECT_EQ(first->Get<Spark>()->Log, "sr");
  EXPECT_FALSE(first->IsActive());
  EXPECT_THAT(ObjectPool::GetPooled(template_), ElementsAre(second, first));
  Engine::Destroy(second);
  EXPECT_EQ(ObjectPool::Spawn(template_), first) << "what was destroyed meanwhile is skipped";

  ObjectPool::DestroyAll(template_);
  EXPECT_TRUE(third->IsGone());
  EXPECT_TRUE(ObjectPool::IsPooled(template_));
}

TEST_F(ObjectPoolTest, FreshCopiesAreAsLargeAsIdleOnes) {
  const Spark& spark = *template_->Get<Spark>();
  SceneObject* large = Engine::Create("large");
  large->GetTransform().SetLocalScale({2, 2, 2});
  CreatePool(spark, 1);
  for (int i = 0; i < 2; i++) EXPECT_EQ(Spawn(&spark, large)->GetTransform().GetLocalScale().X, 0.5f) << i;
  std::vector<Spark*> sparks{nullptr};
  EXPECT_EQ(GetSpawned(spark, sparks).size(), 2u);
  RecycleAll(spark);
  EXPECT_EQ(GetPooled(spark, sparks, true).size(), 4u);
}

TEST_F(ObjectPoolTest, KnowsItsOwnCopies) {
  const Engine::Ref<SceneObject> foreign = ObjectPool::Spawn(template_);
  EXPECT_FALSE(ObjectPool::IsSpawned(foreign.Get()));
  ObjectPool::Recycle(foreign.Get());
  EXPECT_EQ(foreign, nullptr);

  ObjectPool::CreatePool(template_, 1);
  SceneObject* copy = ObjectPool::Spawn(template_);
  ObjectPool::GetPooledObjects().Clear();
  ObjectPool::Recycle(copy);
  EXPECT_TRUE(copy->IsActive()) << "without its pool it stays";
}

TEST_F(ObjectPoolTest, ShowsATemplateForOneFrame) {
  SceneObject* eye = Engine::Create("eye");
  eye->SetTag("MainCamera");
  eye->Add<Engine::Camera>();
  ObjectPool::CreatePool(template_, 1);
  ObjectPool::CreatePool(template_, 1);
  EXPECT_EQ(template_->GetTransform().GetPosition(), Vector3(0, 0, 2));
  RunFrame();
  EXPECT_EQ(template_->GetTransform().GetPosition(), Vector3(1, 2, 3));
  EXPECT_TRUE(template_->IsActive());
}

TEST(DeviceUtils, CountInWholeDots) {
  const std::pair<float, int> cases[] = {{210, 6}, {420, 12}, {480, 13}, {100, 2}, {0, 0}};
  for (const auto& [density, threshold] : cases) {
    EXPECT_EQ(Utils::PixelDragThresholdCorrector::GetThreshold(density), threshold);
  }
}

TEST(DeviceUtils, PicturesAreWrittenAndReadBack) {
  const Engine::Texture picture(2, 1, {255, 0, 0, 255, 0, 0, 255, 128});
  EXPECT_EQ(Engine::Texture::Decode(picture.EncodePng())->GetPixels(), picture.GetPixels());
  EXPECT_TRUE(Utils::ImageUtils::SaveTextureToFile(picture, "/proc/nowhere/x.png")
                  .Msg.starts_with("Could not write"));
}

}  // namespace
}  // namespace Quarrow::Pooling
