#include "engine/behaviour/BehaviourTree.h"

#include "engine/scene/World.h"

namespace Engine {
namespace {

/// Performs the tasks directly below an object until one has this outcome, and tells whether one had.
bool PerformUntil(const SceneObject& parent, bool outcome) {
  for (SceneObject* child = parent.GetFirstChild(); child; child = child->GetNextSibling()) {
    if (Require(child->Get<BehaviourTask>())->Perform() == outcome) return true;
  }
  return false;
}

ENGINE_REGISTER([] {
  Register<BehaviourTree>("Engine.BehaviourTree");
  Register<Sequence>("Engine.Sequence");
  Register<Selector>("Engine.Selector");
  Register<ConditionalPredicate>("Engine.ConditionalPredicate");
  Register<InvokeMethod>("Engine.InvokeMethod");
});

}  // namespace

Argument BehaviourTask::Call(std::string_view method) const {
  for (const SceneObject* object = GetObject(); object; object = object->GetParent()) {
    for (Component* component : object->GetComponents()) {
      if (std::optional<Argument> answer = CallByName(*component, method)) return *std::move(answer);
    }
  }
  throw InvalidOperationError("Nothing above the task has the method " + std::string(method));
}

bool Sequence::Perform() {
  return !PerformUntil(*GetObject(), false) || _isOptional;
}

bool Selector::Perform() {
  return PerformUntil(*GetObject(), true);
}

bool InvokeMethod::Perform() {
  Call(_methodName);
  return true;
}

void BehaviourTree::Tick() {
  if (IsRunning()) _root->Perform();
}

void BehaviourTree::OnFrame() {
  if (_isManual) return;
  _untilNextPass -= World::Get().GetTime().GetDelta();
  if (_untilNextPass > 0) return;
  // A long frame makes up for nothing: the next pass would see the same.
  _untilNextPass = std::max(_untilNextPass + _interval, 0.f);
  Tick();
}

}  // namespace Engine
