#include "engine/scene/Component.h"

#include "engine/core/Console.h"
#include "engine/scene/World.h"

namespace Engine {

bool GivenFields::Has(std::string_view name) const {
  return std::ranges::find(Names, name) != Names.end();
}

void Component::SetIsEnabled(bool isEnabled) {
  _isEnabled = isEnabled;
  UpdateRunning();
}

void Component::Wake() {
  if (_isAwake || IsGone() || !_object->IsActiveInHierarchy()) return;
  _isAwake = true;
  Guarded(_type->ShortName, [this] { OnWake(); });
}

void Component::UpdateRunning() {
  const bool isRunning = _isEnabled && _isAwake && !_isEnding && _object->IsActiveInHierarchy();
  if (isRunning == _isRunning) return;
  _isRunning = isRunning;
  if (isRunning) {
    World::Get().Enter(*this);
    Guarded(_type->ShortName, [this] { OnEnable(); });
  } else {
    World::Get().Leave(*this);
    Guarded(_type->ShortName, [this] { OnDisable(); });
  }
}

void Component::Halt() {
  // Its last hooks may destroy it once more, or its object.
  if (std::exchange(_isEnding, true)) return;
  StopRoutines();
  UpdateRunning();
}

void Component::Finish() {
  Halt();
  if (std::exchange(_isFinished, true)) return;
  if (_isAwake) Guarded(_type->ShortName, [this] { OnDestroy(); });
  StopRoutines();
}

std::shared_ptr<RunningRoutine> Component::Run(Routine routine, std::string name) {
  if (IsGone() || !_object->IsActiveInHierarchy()) {
    Console::Write(LogKind::Warning, GetTypeName(*this) + " of \"" + _object->GetName() +
                                         "\" can't run a routine while its object is inactive");
    auto never = std::make_shared<RunningRoutine>(std::move(routine));
    never->Stop();
    return never;
  }
  std::erase_if(_routines, [](const auto& running) { return running->IsDone(); });
  const auto running = std::make_shared<RunningRoutine>(std::move(routine), std::move(name));
  // Known before its first stretch, which may stop all routines or deactivate the object.
  _routines.push_back(running);
  World::Get().GetRoutines().Start(running);
  return running;
}

bool Component::RunsRoutine(std::string_view name) const {
  return std::ranges::any_of(
      _routines, [name](const auto& running) { return running->GetName() == name && !running->IsDone(); });
}

void Component::StopRoutines() {
  const auto routines = std::exchange(_routines, {});
  for (const auto& running : routines) running->Stop();
}

void Component::StopRoutines(std::string_view name) {
  const auto routines = _routines;
  for (const auto& running : routines) {
    if (running->GetName() == name) running->Stop();
  }
}

}  // namespace Engine
