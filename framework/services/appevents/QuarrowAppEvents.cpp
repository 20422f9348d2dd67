/*
 * Creates the component for the current platform and stands in front of it. Calls go inwards
 * through `Pick` and `Forward`, which take a pointer to an interface method and check that the
 * component still exists. Events come outwards through `Relay`, which raises this object's event
 * of the same name with the same arguments.
 */
#include "framework/services/appevents/QuarrowAppEvents.h"

#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "framework/services/appevents/PlatformAppEvents.h"

namespace Quarrow::AppEvents {
namespace {

BaseAppEvents* CreatePlatformEvents(Engine::SceneObject* parent) {
  Engine::SceneObject* object = Engine::Create("Quarrow.AppEvents.QuarrowAppEvents", parent);
  if (!parent) Engine::World::Get().GetScenes().Keep(*object);
  switch (Engine::GetPlatform()) {
    case Engine::Platform::Android:
      return object->Add<AndroidAppEvents>();
    case Engine::Platform::Ios:
      return object->Add<IosAppEvents>();
    default:
      return object->Add<EngineAppEvents>();
  }
}

}  // namespace

template <class... A>
void QuarrowAppEvents::Relay(Engine::Event<A...> IAppEvents::*event) {
  (*_appEvents.*event).Add({this, [this, event](A... arguments) { (this->*event)(arguments...); }});
}

// `_defaultCoroutine` gets its runner from `_appEvents`, so `_appEvents` has to stay declared
// before it.
QuarrowAppEvents::QuarrowAppEvents(Engine::SceneObject* parent)
    : _appEvents(CreatePlatformEvents(parent)), _defaultCoroutine(_appEvents.Get()) {
  Relay(&IAppEvents::WasCovered);
  Relay(&IAppEvents::ReceivedMemoryWarning);
  Relay(&IAppEvents::OpenedFromSource);
  Relay(&IAppEvents::ApplicationQuit);
  Relay(&IAppEvents::LevelWasLoaded);
}

Utils::PriorityCoroutineAction& QuarrowAppEvents::GetAfterGameWasLoaded() {
  return _appEvents ? _appEvents->GetAfterGameWasLoaded() : _defaultCoroutine;
}

// The member pointer names a virtual method, so the component's own override answers.
Utils::PriorityAction& QuarrowAppEvents::Pick(Utils::PriorityAction& (IAppEvents::*list)()) {
  return _appEvents ? (*_appEvents.*list)() : _default;
}

void QuarrowAppEvents::Forward(void (IAppEvents::*trigger)()) {
  if (_appEvents) (*_appEvents.*trigger)();
}

}  // namespace Quarrow::AppEvents
