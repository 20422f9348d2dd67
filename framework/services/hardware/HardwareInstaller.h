#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::Hardware {

struct IDeviceInfo;

/// Binds the device information, and each of its four parts by itself.
class HardwareInstaller final : public Dependency::ServiceInstaller {
 public:
  /// Facts of the app, for platforms that don't tell them.
  struct SettingsData {
    std::string AppSeedId, AppId, AppVersion, AppShortVersion, AppLanguage, AppCountry;
  };
  SettingsData Settings;

  void InstallBindings() override;
  void SetupDeviceInfo(IDeviceInfo& info);

 private:
  Dependency::Provided<IDeviceInfo> CreateDeviceInfo();
  template <class Part>
  void BindPart(const Part* (IDeviceInfo::*get)() const);

  BOOST_DESCRIBE_CLASS(HardwareInstaller, (ServiceInstaller), (Settings), (), ())
};
BOOST_DESCRIBE_STRUCT(HardwareInstaller::SettingsData, (),
                      (AppSeedId, AppId, AppVersion, AppShortVersion, AppLanguage, AppCountry))

}  // namespace Quarrow::Hardware
