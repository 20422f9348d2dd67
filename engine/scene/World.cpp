#include "engine/scene/World.h"

#include "engine/core/Console.h"
#include "engine/scene/Quality.h"

namespace Engine {
namespace {

World* current = nullptr;

/// After a long pause only so much game time is made up for in fixed steps.
constexpr double kLongestCatchUp = 0.25;

}  // namespace

World::World(const Clock& clock) : _time(clock), _routines(_time), _scenes((current = this, *this)) {}

World::~World() {
  End();
  _scenes.Close();
  Free();
  current = nullptr;
}

World& World::Get() {
  if (!current) throw InvalidOperationError("There is no world");
  return *current;
}

void World::RunFrame() {
  _time.BeginFrame();

  RunPosted();
  Guarded("messages", [this] { OnMessages(); });
  _scenes.Step();
  Guarded("touches", [this] { OnTouches(); });
  Guarded("the update scheduler", [this] { OnSchedule(); });

  StartNew();
  RunFixedSteps();
  _frameSteps.Run<&Component::OnFrame>();

  Guarded("tweens", [this] { OnTweens(); });
  _routines.StepFrame();
  Guarded("animation", [this] { OnAnimation(); });
  _lateSteps.Run<&Component::OnLateFrame>();

  Guarded("drawing", [this] { OnDraw(); });
  _routines.StepEndOfFrame();
  Free();
}

std::size_t World::TakePlaceForPart() {
  static std::size_t count = 0;
  return count++;
}

void World::Post(std::function<void()> call) {
  const std::lock_guard lock(_postedGuard);
  _posted.push_back(std::move(call));
}

void World::RunPosted() {
  Console::Deliver();
  std::vector<std::function<void()>> posted;
  {
    const std::lock_guard lock(_postedGuard);
    posted.swap(_posted);
  }
  for (const auto& call : posted) Guarded("a posted call", call);
}

void World::Enter(Component& component) {
  const unsigned hooks = component._type->Hooks;
  if (!component._hasStarted) {
    if (hooks) _new.push_back(&component);
    return;
  }
  if (hooks & Hook::FixedStep) _fixedSteps.Add(component);
  if (hooks & Hook::Frame) _frameSteps.Add(component);
  if (hooks & Hook::LateFrame) _lateSteps.Add(component);
}

void World::Leave(Component& component) {
  _fixedSteps.Remove(component);
  _frameSteps.Remove(component);
  _lateSteps.Remove(component);
}

void World::StartNew() {
  // Starting one may enable others, which then start in the same frame.
  for (std::size_t i = 0; i < _new.size(); i++) {
    Component& component = *_new[i];
    if (!component._isRunning || component._hasStarted) continue;
    component._hasStarted = true;
    Enter(component);
    Guarded(component._type->ShortName, [&] { component.OnStart(); });
  }
  _new.clear();
}

void World::RunFixedSteps() {
  const double now = _time.GetNow();
  _fixedDue = std::max(_fixedDue, now - kLongestCatchUp);
  const float chosen = Quality::Get().FixedStep;
  const double step = chosen > 0 ? std::max(chosen, 0.001f) : kFixedStep;
  while (_fixedDue + step <= now) {
    _fixedDue += step;
    _fixedSteps.Run<&Component::OnFixedStep>();
  }
}

void World::Bury(std::unique_ptr<SceneObject> object) {
  _buriedObjects.push_back(std::move(object));
}
void World::Bury(std::unique_ptr<Component> component) {
  _buriedComponents.push_back(std::move(component));
}

void World::Free() {
  // A destructor may destroy others.
  while (!_buriedObjects.empty() || !_buriedComponents.empty()) {
    std::erase_if(_new, [](const Component* component) { return component->IsGone(); });
    // Freed from the last to the first: components before the objects on which they were.
    const auto objects = std::exchange(_buriedObjects, {});
    const auto components = std::exchange(_buriedComponents, {});
  }
}

void World::Tell(const std::function<void(Component&)>& message) {
  for (Component* component : FindAll<Component>()) {
    if (!component->IsGone()) Guarded(GetTypeName(*component), [&] { message(*component); });
  }
}

void World::End() {
  if (std::exchange(_hasEnded, true)) return;
  Tell([](Component& component) { component.OnQuit(); });
}

void World::SetIsPaused(bool isPaused) {
  if (_isPaused == isPaused) return;
  _isPaused = isPaused;
  if (!isPaused) _time.MarkReturn();
  Tell([isPaused](Component& component) { component.OnPause(isPaused); });
}

void World::SetHasFocus(bool hasFocus) {
  Tell([hasFocus](Component& component) { component.OnFocus(hasFocus); });
}

namespace {

/// The active objects of a tree that pass a test.
template <class Test>
void CollectActive(SceneObject& top, const Test& isIt, std::vector<SceneObject*>& found) {
  if (!top.IsActiveInHierarchy()) return;
  if (isIt(top)) found.push_back(&top);
  for (SceneObject* child = top.GetFirstChild(); child; child = child->GetNextSibling()) {
    CollectActive(*child, isIt, found);
  }
}

template <class Test>
std::vector<SceneObject*> FindActive(const Test& isIt) {
  std::vector<SceneObject*> found;
  for (const Scene* scene : World::Get().GetScenes().GetLoaded()) {
    for (SceneObject* object : scene->GetObjects()) CollectActive(*object, isIt, found);
  }
  return found;
}

}  // namespace

SceneObject* FindObject(std::string_view nameOrPath) {
  const std::size_t slash = nameOrPath.find('/');
  const std::string_view name = nameOrPath.substr(0, slash);
  for (SceneObject* object : FindActive([name](const SceneObject& o) { return o.GetName() == name; })) {
    if (slash == std::string_view::npos) return object;
    SceneObject* found = object->FindChild(nameOrPath.substr(slash + 1));
    if (found && found->IsActiveInHierarchy()) return found;
  }
  return nullptr;
}

void SendTo(std::string_view objectName, std::string_view method, const Argument& argument) {
  if (SceneObject* object = FindObject(objectName)) object->Send(method, argument);
}

}  // namespace Engine
