#pragma once

#include "framework/core/dependency/DependencyContainer.h"
#include "framework/scripts/ScriptEventDispatcher.h"

namespace Quarrow::ScriptEvents {

/// Ties a service to both dispatchers. On the typed one it carries out actions and raises what the service
/// reports; on the other it gives both their names. Each dispatcher disposes it, so `Dispose` comes twice.
class Bridge : public IEventsBridge, public IScriptEventsBridge, public Engine::Watched {
 public:
  using IScriptEventsBridge::Load;
  void Load(IEventDispatcher& dispatcher) override { _dispatcher = &dispatcher; }

 protected:
  /// What comes before the load is dropped.
  void Raise(const AnyEvent& event) const {
    if (_dispatcher && event) _dispatcher->Raise(event);
  }

  Engine::Ref<IEventDispatcher> _dispatcher;
};

/// Binds a bridge so that `ScriptEventsInstaller` finds it.
template <std::derived_from<Bridge> T>
void BindBridge(Dependency::DependencyContainer& container,
                Engine::Callback<Dependency::Provided<T>()> create) {
  Dependency::Rebind<T>(container).ToMethod(std::move(create));
  Dependency::Bind<IEventsBridge>(container).template ToLookup<T>();
  Dependency::Bind<IScriptEventsBridge>(container).template ToLookup<T>();
}

/// For a bridge that is made from one service of the container.
template <std::derived_from<Bridge> T, class Service>
void BindBridge(Dependency::DependencyContainer& container) {
  const auto create = [&container] {
    return Engine::Make<T>(*Engine::Require(Dependency::Resolve<Service>(container)));
  };
  BindBridge<T>(container, {&container, create});
}

}  // namespace Quarrow::ScriptEvents
