#include "framework/core/scene/SceneBehaviourSingleton.h"

#include "engine/scene/World.h"

namespace Quarrow::Utils {
namespace {

std::map<std::type_index, SingletonState> states;

}  // namespace

SingletonState& SingletonState::Of(std::type_index singletonClass) {
  return states[singletonClass];
}
void SingletonState::ResetAll() {
  states.clear();
}

void SingletonBehaviour::OnWake() {
  SingletonState& state = GetState();
  Engine::Component* own = FindOnObject();
  if (!state.Instance) state.Instance = own;
  if (state.Instance != own) {
    PrintWarn("There is another {0} already; the one on \"{1}\" is ignored", Engine::GetTypeName(*this),
              GetObject()->GetName());
    NotifyInstanceRepeated();
    return;
  }
  Engine::World::Get().GetScenes().Keep(*GetObject());
  if (state.IsAwakened) return;
  PrintLog("{0} wakes on \"{1}\"", Engine::GetTypeName(*this), GetObject()->GetName());
  SingletonAwakened();
  state.IsAwakened = true;
}

void SingletonBehaviour::OnStart() {
  SingletonState& state = GetState();
  if (state.IsStarted) return;
  PrintLog("{0} starts on \"{1}\"", Engine::GetTypeName(*this), GetObject()->GetName());
  SingletonStarted();
  state.IsStarted = true;
}

void SingletonBehaviour::OnDestroy() {
  SingletonState& state = GetState();
  if (state.Instance.Get() != this) return;
  state.IsDestroyed = true;
  PrintLog("{0} is destroyed on \"{1}\"", Engine::GetTypeName(*this), GetObject()->GetName());
  SingletonDestroyed();
}

void SingletonBehaviour::NotifyInstanceRepeated() {
  Engine::Destroy(FindOnObject());
}

std::vector<SingletonBehaviour*> SingletonBehaviour::FindSingletons() {
  return Engine::FindAll<SingletonBehaviour>();
}

void SingletonBehaviour::Print(Engine::LogKind kind, const std::string& text) const {
  std::string name = Engine::GetTypeName(*this);
  std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::toupper(c); });
  const std::int64_t frame = Engine::World::Get().GetTime().GetFrame();
  Engine::Console::Write(kind, Format("<b>[{0}][{1}] {2} </b>", frame, name, text));
}

}  // namespace Quarrow::Utils
