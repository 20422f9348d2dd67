#pragma once

#include "framework/attributes/storage/AttrStorages.h"
#include "framework/core/dependency/Installer.h"

namespace Quarrow::Attributes {

/// Binds two storages: "volatile" goes with the app's data, "persistent" outlasts the app where the device
/// allows that, with a copy in the first.
class StorageInstaller final : public Dependency::ServiceInstaller {
 public:
  static constexpr const char* VolatileTag = "volatile";
  static constexpr const char* PersistentTag = "persistent";

  struct SettingsData {
    std::string VolatilePrefix;
    std::string PersistentPrefix;
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  Dependency::Provided<IAttrStorage> CreateVolatileStorage();
  Dependency::Provided<IAttrStorage> CreatePersistentStorage();

  BOOST_DESCRIBE_CLASS(StorageInstaller, (ServiceInstaller), (Settings), (), ())
};
BOOST_DESCRIBE_STRUCT(StorageInstaller::SettingsData, (), (VolatilePrefix, PersistentPrefix))

}  // namespace Quarrow::Attributes
