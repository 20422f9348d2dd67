#include "framework/core/SceneBehaviourSingleton.h"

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
  if (!state.Instance) {
    state.Instance = own;
    Engine::World::Get().GetScenes().Keep(*GetObject());
  } else if (state.Instance != own) {
    PrintWarn("There is another " + Engine::GetTypeName(*this) + " already; the one on \"" +
              GetObject()->GetName() + "\" is ignored");
    NotifyInstanceRepeated();
    return;
  }
  if (state.IsAwakened) return;
  PrintLog("Waking on \"" + GetObject()->GetName() + "\"");
  SingletonAwakened();
  state.IsAwakened = true;
}

void SingletonBehaviour::OnStart() {
  SingletonState& state = GetState();
  if (state.IsStarted) return;
  PrintLog("Starting on \"" + GetObject()->GetName() + "\"");
  SingletonStarted();
  state.IsStarted = true;
}

void SingletonBehaviour::OnDestroy() {
  SingletonState& state = GetState();
  if (state.Instance.Get() != this) return;
  state.IsDestroyed = true;
  PrintLog("Destroyed with \"" + GetObject()->GetName() + "\"");
  SingletonDestroyed();
}

void SingletonBehaviour::NotifyInstanceRepeated() {
  Engine::Destroy(FindOnObject());
}

void SingletonBehaviour::PrintLog(std::string_view text) const {
  if (_printTrace) Print(Engine::LogKind::Message, text);
}

void SingletonBehaviour::PrintWarn(std::string_view text) const {
  if (_printTrace) Print(Engine::LogKind::Warning, text);
}

void SingletonBehaviour::PrintError(std::string_view text) const {
  Print(Engine::LogKind::Error, text);
}

void SingletonBehaviour::Print(Engine::LogKind kind, std::string_view text) const {
  std::string name = Engine::GetTypeName(*this);
  std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::toupper(c); });
  Engine::Console::Write(kind, "<b>[" + std::to_string(Engine::World::Get().GetTime().GetFrame()) + "][" +
                                   name + "] " + std::string(text) + " </b>");
}

}  // namespace Quarrow::Utils
