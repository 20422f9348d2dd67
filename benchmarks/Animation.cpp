#include "benchmarks/Figures.h"
#include "engine/animation/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/scene/World.h"
#include "engine/tween/Tween.h"

namespace {

using namespace Engine;

constexpr int kAnimators = 60;
constexpr int kJoints = 15;

std::shared_ptr<StateMachine> MakeMachine(bool loops) {
  std::vector<Track> tracks;
  for (int i = 0; i < kJoints; i++) {
    tracks.push_back({.Path = "joint" + std::to_string(i),
                      .Moves = TrackKind::Rotation,
                      .Keys = {{0, 0}, {0.3f, 40, 10}, {0.7f, -40}, {1, 0}}});
  }
  const StateMachine::State state{"Walk", Make<Clip>(1.f, loops, std::move(tracks))};
  return Make<StateMachine>(std::vector<StateMachine::Parameter>{{"speed"}},
                            std::vector<StateMachine::Layer>{{{state}}});
}

/// Microseconds of a frame with a crowd of dragons, a burning one for every third.
double TimeCrowd(bool moves) {
  ManualClock clock;
  World world(clock);
  const std::shared_ptr<StateMachine> machine = MakeMachine(moves);
  for (int i = 0; i < kAnimators; i++) {
    SceneObject* dragon = Create("dragon");
    for (int j = 0; j < kJoints; j++) Create("joint" + std::to_string(j), dragon);
    dragon->Add<Animator>()->SetMachine(machine);
    if (i % 3 != 0) continue;
    auto* fire = Create("fire", dragon)->Add<ParticleSystem>();
    fire->SetLoops(moves);
    if (!moves) fire->Stop();
    if (moves) Tween::Scale(*dragon, Vector3(2, 2, 2), {.Seconds = 1, .Times = 0, .Swings = true});
  }
  const auto runFrame = [&] {
    clock.Advance(1.0 / 60);
    world.RunFrame();
  };
  for (int i = 0; i < 100; i++) runFrame();
  return Figures::Time(runFrame) * 1e6;
}

}  // namespace

FIGURES(animation) {
  Figures::Print("animation.still", TimeCrowd(false), "us");
  Figures::Print("animation.moving", TimeCrowd(true), "us");
}
