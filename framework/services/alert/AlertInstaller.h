#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::Alert {

/// Binds the alert from which all others are cloned.
class AlertInstaller final : public Dependency::ServiceInstaller {
 public:
  struct SettingsData {
    /// Drawn by the phone's system instead of the engine.
    bool UseNativeAlert = false;
    /// The path of the drawn alert's template; empty for the usual one.
    std::string EngineAlertViewPrefab;
  };
  SettingsData Settings;

  static bool IsNativeViewAvailable();
  void InstallBindings() override;

 private:
  BOOST_DESCRIBE_CLASS(AlertInstaller, (ServiceInstaller), (Settings), (), ())
};
BOOST_DESCRIBE_STRUCT(AlertInstaller::SettingsData, (), (UseNativeAlert, EngineAlertViewPrefab))

}  // namespace Quarrow::Alert
