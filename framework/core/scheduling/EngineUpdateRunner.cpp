#include "framework/core/scheduling/EngineUpdateRunner.h"

#include "engine/scene/World.h"

namespace Quarrow::Utils {

std::shared_ptr<Engine::RunningRoutine> EngineUpdateRunner::StartCoroutine(Engine::Routine routine) {
  return routine.IsDone() ? nullptr : Run(std::move(routine));
}

void EngineUpdateRunner::StopCoroutine(const std::shared_ptr<Engine::RunningRoutine>& running) {
  if (running) running->Stop();
}

void EngineUpdateRunner::OnEnable() {
  Engine::World::Get().OnSchedule.Add({this, &EngineUpdateRunner::Tick});
}
void EngineUpdateRunner::OnDisable() {
  Engine::World::Get().OnSchedule.Remove({this, &EngineUpdateRunner::Tick});
}

void EngineUpdateRunner::Tick() {
  const Engine::Time& time = Engine::World::Get().GetTime();
  const float scale = time.GetScale();
  _scheduler.Update(time.GetDelta(), scale == 0 ? 0 : time.GetDelta() / scale);
}

}  // namespace Quarrow::Utils
