/*
 * Makes the component on request by adding it to the container's scene object; while that object
 * is absent or adds nothing, the result stays empty and the next request tries again.
 */
#include "framework/core/dependency/EngineComponentBinding.h"

namespace Quarrow::Dependency {

Instance EngineComponentBindingBase::Resolve() {
  if (!_instance) {
    auto* services = DependencyContainerExtensions::Resolve<Engine::SceneObject>(_container);
    Engine::Component* component = services ? services->Add(_type) : nullptr;
    if (component) _instance = See(*component);
  }
  return _instance;
}

std::string EngineComponentBindingBase::ToString() const {
  return "[EngineComponentBinding " + _type.ShortName + "]";
}

}  // namespace Quarrow::Dependency
