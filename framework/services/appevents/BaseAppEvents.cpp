/*
 * Subscribes to scene loads on waking, runs the two load lists in order, lets a single quit
 * through, and clears the lists and three of the events on disposal. A subclass that overrides
 * `OnWake` has to call this one, or level loads go unreported.
 */
#include "framework/services/appevents/BaseAppEvents.h"

#include "engine/scene/World.h"

namespace Quarrow::AppEvents {

void BaseAppEvents::OnWake() {
  Engine::World::Get().GetScenes().OnLoaded.Add({this, &BaseAppEvents::OnSceneLoaded});
}

void BaseAppEvents::TriggerGameWasLoaded() {
  _gameWasLoaded.Run();
  _afterGameWasLoaded.Run();
}

void BaseAppEvents::TriggerApplicationQuit() {
  // A quit that the game asks for is reported by the engine as well.
  if (!std::exchange(_hasQuit, true)) ApplicationQuit();
}

void BaseAppEvents::Dispose() {
  _willGoBackground.Clear();
  _wasOnBackground.Clear();
  _gameWasLoaded.Clear();
  _afterGameWasLoaded.Clear();
  _gameWillRestart.Clear();
  WasCovered.Clear();
  ReceivedMemoryWarning.Clear();
  OpenedFromSource.Clear();
}

// A finished routine gives null, which `StopCoroutine` accepts.
std::shared_ptr<Engine::RunningRoutine> BaseAppEvents::StartCoroutine(Engine::Routine routine) {
  return routine.IsDone() ? nullptr : Run(std::move(routine));
}

void BaseAppEvents::StopCoroutine(const std::shared_ptr<Engine::RunningRoutine>& running) {
  if (running) running->Stop();
}

}  // namespace Quarrow::AppEvents
