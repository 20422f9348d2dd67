#pragma once

#include "framework/core/dependency/Installer.h"
#include "framework/core/platform/NativeCallsHandler.h"

namespace Quarrow::Base {

/// Gives the services their part in the frame, and the messages of the platform.
class BaseInstaller final : public Dependency::ServiceInstaller, public Dependency::IInitializable {
 public:
  void InstallBindings() override;
  /// Puts everything that is bound as `IUpdateable` on the scheduler.
  void Initialize() override;

 private:
  Dependency::Provided<Utils::NativeCallsHandler> CreateNativeCallsHandler();
  BOOST_DESCRIBE_CLASS(BaseInstaller, (ServiceInstaller), (), (), ())
};

}  // namespace Quarrow::Base
