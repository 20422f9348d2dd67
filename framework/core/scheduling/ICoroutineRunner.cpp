#include "framework/core/scheduling/ICoroutineRunner.h"

namespace Quarrow::Utils {

std::shared_ptr<Engine::RunningRoutine> ImmediateCoroutineRunner::StartCoroutine(Engine::Routine routine) {
  while (routine.Step()) {
  }
  auto ended = std::make_shared<Engine::RunningRoutine>(std::move(routine));
  ended->Stop();
  return ended;
}

Engine::Routine CoroutineUtils::WaitForRealSeconds(float time) {
  if (time > 0) co_yield Engine::RealSeconds{time};
}

}  // namespace Quarrow::Utils
