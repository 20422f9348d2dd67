#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::AdminPanel {

/// Binds nothing, not even its own start-up step: the event system is made by whoever needs it first.
class AdminPanelInstaller final : public Dependency::ServiceInstaller, public Dependency::IInitializable {
 public:
  void InstallBindings() override {}
  /// Makes sure of the event system, through which the panel's button is pressed.
  void Initialize() override;

  BOOST_DESCRIBE_CLASS(AdminPanelInstaller, (ServiceInstaller), (), (), ())
};

}  // namespace Quarrow::AdminPanel
