#include "framework/core/scheduling/ICoroutineRunner.h"

#include "engine/scene/World.h"

namespace Quarrow::Utils {

std::shared_ptr<Engine::RunningRoutine> ImmediateCoroutineRunner::StartCoroutine(Engine::Routine routine) {
  while (routine.Step()) {
  }
  auto ended = std::make_shared<Engine::RunningRoutine>(std::move(routine));
  ended->Stop();
  return ended;
}

Engine::Routine CoroutineUtils::WaitForRealSeconds(float time) {
  const Engine::Time& clock = Engine::World::Get().GetTime();
  const double end = clock.GetRealNow() + time;
  while (clock.GetRealNow() < end) co_yield Engine::NextFrame{};
}

}  // namespace Quarrow::Utils
