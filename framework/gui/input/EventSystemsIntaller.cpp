/*
 * Binds the event system to a factory method that copies a template whenever the binding has to
 * make one. Initialize only forces that by resolving it, and is bound only if the settings ask for
 * creation at the start. The copy is remembered so that Dispose can destroy its object.
 */
#include "framework/gui/input/EventSystemsIntaller.h"

#include "engine/resources/Assets.h"
#include "engine/scene/World.h"
#include "framework/core/dependency/DependencyContainer.h"

namespace Quarrow::EventSystems {

using namespace Dependency;
using Engine::EventSystem;
using Engine::SceneObject;

ENGINE_REGISTER([] { Engine::Register<EventSystemsIntaller>("Quarrow.EventSystems.EventSystemsIntaller"); });

void EventSystemsIntaller::InstallBindings() {
  auto& container = GetContainer();
  if (Settings.CreateAlways) Bind<IInitializable>(container).ToInstance(this);
  Add<IDisposable>(container, this);
  Rebind<EventSystem>(container).ToMethod({this, &EventSystemsIntaller::CreateEventSystem});
}

void EventSystemsIntaller::Initialize() {
  Resolve<EventSystem>(GetContainer());
}

Provided<EventSystem> EventSystemsIntaller::CreateEventSystem() {
  const SceneObject& prefab =
      *Engine::Require(Engine::Assets::Get().LoadTemplate(Settings.EventSystemPrefab));
  SceneObject* parent = Resolve<SceneObject>(GetContainer());
  SceneObject* object = Engine::Copy(prefab, parent);
  object->SetName(prefab.GetName());
  if (!parent) Engine::World::Get().GetScenes().Keep(*object);
  _eventSystem = Engine::Require(object->Get<EventSystem>());
  return _eventSystem.Get();
}

void EventSystemsIntaller::Dispose() {
  // The reference is still empty if nobody has resolved the event system, and then there is
  // nothing to destroy.
  if (_eventSystem) Engine::Destroy(_eventSystem->GetObject());
}

}  // namespace Quarrow::EventSystems
