#include "framework/attributes/storage/StorageInstaller.h"

#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/platform/PathsManager.h"

namespace Quarrow::Attributes {

ENGINE_REGISTER([] { Engine::Register<StorageInstaller>("Quarrow.Attributes.StorageInstaller"); });

void StorageInstaller::InstallBindings() {
  auto& container = GetContainer();
  Bind<IAttrStorage>(container, VolatileTag).ToMethod({this, &StorageInstaller::CreateVolatileStorage});
  Bind<IAttrStorage>(container, PersistentTag).ToMethod({this, &StorageInstaller::CreatePersistentStorage});
  Utils::PathsManager::Init();
}

Dependency::Provided<IAttrStorage> StorageInstaller::CreateVolatileStorage() {
  return std::make_shared<PlayerPrefsAttrStorage>(Settings.VolatilePrefix);
}

Dependency::Provided<IAttrStorage> StorageInstaller::CreatePersistentStorage() {
  auto& container = GetContainer();
  const auto* device = Resolve<Hardware::IDeviceInfo>(container);
  auto persistent =
      std::make_shared<PersistentAttrStorage>(device ? device->GetUid() : "0", Settings.PersistentPrefix);
  // Disposed with the container.
  Add<IDisposable>(container, persistent);
  auto* first = Resolve<IAttrStorage>(container, VolatileTag);
  return std::make_shared<TransitionAttrStorage>(*Engine::Require(first), persistent);
}

}  // namespace Quarrow::Attributes
