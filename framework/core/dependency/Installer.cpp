/*
 * Loads the list of global installers from its resource path and installs its entries in order,
 * passing over empty ones and those that aren't marked as global.
 */
#include "framework/core/dependency/Installer.h"

#include "engine/resources/Assets.h"

namespace Quarrow::Dependency {

ENGINE_REGISTER([] {
  Engine::Register<GlobalDependencyConfigurer>("Quarrow.Dependency.GlobalDependencyConfigurer");
});

std::shared_ptr<GlobalDependencyConfigurer> GlobalDependencyConfigurer::Load() {
  return Engine::Assets::Get().Load<GlobalDependencyConfigurer>(ResourcePath);
}

void GlobalDependencyConfigurer::InstallBindings() {
  for (const auto& installer : _installers) {
    if (installer && installer->IsGlobal()) GetContainer().Install(installer);
  }
}

}  // namespace Quarrow::Dependency
