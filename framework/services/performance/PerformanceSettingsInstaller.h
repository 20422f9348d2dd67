#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::PerformanceSettings {

class PerformanceSettingsManager;

/// For a game that makes no manager of its own.
class PerformanceSettingsInstaller final : public Dependency::Installer, public Dependency::IInitializable {
 public:
  void InstallBindings() override;
  void Initialize() override;

 private:
  Dependency::Provided<PerformanceSettingsManager> CreatePerformanceSettingsManager();

  BOOST_DESCRIBE_CLASS(PerformanceSettingsInstaller, (Installer), (), (), ())
};

}  // namespace Quarrow::PerformanceSettings
