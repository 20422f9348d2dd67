/*
 * Wires the performance settings manager into the dependency container, building it from the login
 * and the persistent storage, and hands it the extra applier in a later step.
 */
#include "framework/services/performance/PerformanceSettingsInstaller.h"

#include "framework/attributes/storage/StorageInstaller.h"
#include "framework/backend/login/ILogin.h"
#include "framework/services/performance/PerformanceSettingsManager.h"

namespace Quarrow::PerformanceSettings {

ENGINE_REGISTER([] {
  Engine::Register<PerformanceSettingsInstaller>("Quarrow.PerformanceSettings.PerformanceSettingsInstaller");
});

void PerformanceSettingsInstaller::InstallBindings() {
  Bind<Dependency::IInitializable>(GetContainer()).ToInstance(this);
  Rebind<PerformanceSettingsManager>(GetContainer())
      .ToMethod({this, &PerformanceSettingsInstaller::CreatePerformanceSettingsManager});
}

Dependency::Provided<PerformanceSettingsManager>
PerformanceSettingsInstaller::CreatePerformanceSettingsManager() {
  auto* login = Resolve<Login::ILogin>(GetContainer());
  auto* storage =
      Resolve<Attributes::IAttrStorage>(GetContainer(), Attributes::StorageInstaller::PersistentTag);
  return Engine::Make<PerformanceSettingsManager>(login, storage);
}

// The applier is set on the finished manager, not passed to its constructor. The manager tests the
// pointer before use, so an entry applied before this step still tunes the engine and merely skips
// the applier.
void PerformanceSettingsInstaller::Initialize() {
  auto* manager = Resolve<PerformanceSettingsManager>(GetContainer());
  manager->ExtraApplier =
      Resolve<PerformanceSettingsManager::IExtraPerformanceSettingsApplier>(GetContainer());
}

}  // namespace Quarrow::PerformanceSettings
