#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::ScriptEvents {

/// Binds the framework's two dispatchers and what runs scripts. At the start it adds every bridge of the
/// container to both, whichever installer bound it.
class ScriptEventsInstaller final : public Dependency::ServiceInstaller, public Dependency::IInitializable {
 public:
  void InstallBindings() override;
  void Initialize() override;

  BOOST_DESCRIBE_CLASS(ScriptEventsInstaller, (ServiceInstaller), (), (), ())
};

}  // namespace Quarrow::ScriptEvents
