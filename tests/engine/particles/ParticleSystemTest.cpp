#include "engine/particles/ParticleSystem.h"

#include <gmock/gmock.h>

#include "engine/scene/World.h"

namespace Engine {
namespace {

class ParticleSystemTest : public testing::Test {
 protected:
  ParticleSystemTest() {
    system->SetLoops(false);
    system->SetLifetime({1});
    system->SetRate(10);
  }
  void Run(int frames) {
    for (int i = 0; i < frames; i++) {
      clock.Advance(0.1);
      world.RunFrame();
    }
  }

  ManualClock clock;
  World world{clock};
  ParticleSystem* system = Create("fire")->Add<ParticleSystem>();
};

TEST_F(ParticleSystemTest, LivesUntilItsLastPictureHasGone) {
  Run(9);
  EXPECT_NEAR(static_cast<double>(system->GetParticles().size()), 9, 1);
  EXPECT_GT(system->GetBounds().GetSize().Y, 1);
  system->Stop();
  Run(8);
  EXPECT_TRUE(system->IsAlive());
  Run(4);
  EXPECT_FALSE(system->IsAlive());

  system->Play();
  Run(49);
  EXPECT_TRUE(system->IsPlaying());
  Run(2);
  EXPECT_FALSE(system->IsPlaying()) << "its five seconds are over";
  EXPECT_TRUE(system->IsAlive());
  system->Clear();
  EXPECT_FALSE(system->IsAlive());
}

TEST_F(ParticleSystemTest, BurstsAfterItsDelayAndAtItsSpeed) {
  system->Stop();
  system->SetRate(0);
  system->SetBursts({{0, 5}, {1, 7}});
  system->SetStartDelay(0.45f);
  system->SetSpeed(2);
  system->SetLifetime({10});
  system->Play();
  Run(2);
  EXPECT_THAT(system->GetParticles(), testing::SizeIs(0));
  Run(1);
  EXPECT_THAT(system->GetParticles(), testing::SizeIs(5));
  Run(5);
  EXPECT_THAT(system->GetParticles(), testing::SizeIs(12));
}

TEST_F(ParticleSystemTest, ActsForAllBelow) {
  auto* child = Create("smoke", system->GetObject())->Add<ParticleSystem>();
  system->Stop(false);
  EXPECT_TRUE(system->IsAlive());
  EXPECT_FALSE(system->IsAlive(false));
  system->Stop();
  EXPECT_FALSE(child->IsPlaying());
}

TEST_F(ParticleSystemTest, TrailsShortenUntilTheyDestroyTheirObject) {
  auto* trail = Create("arrow")->Add<TrailRenderer>();
  trail->SetSeconds(0.35f);
  trail->SetDestroysWhenEmpty(true);
  const Ref<SceneObject> arrow = trail->GetObject();
  for (int i = 0; i < 10; i++) {
    arrow->GetTransform().SetPosition({static_cast<float>(i), 0, 0});
    Run(1);
  }
  EXPECT_THAT(trail->GetPoints(), testing::SizeIs(4));
  Run(3);
  EXPECT_TRUE(arrow);
  Run(2);
  EXPECT_FALSE(arrow);
}

}  // namespace
}  // namespace Engine
