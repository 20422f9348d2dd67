/*
 * Declares the installer that binds IAppEvents, which is only forward-declared here, so includers
 * don't depend on its header.
 */
#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::AppEvents {

class IAppEvents;

class AppEventsInstaller final : public Dependency::ServiceInstaller {
 public:
  void InstallBindings() override;

 private:
  Dependency::Provided<IAppEvents> CreateAppEvents();

  BOOST_DESCRIBE_CLASS(AppEventsInstaller, (ServiceInstaller), (), (), ())
};

}  // namespace Quarrow::AppEvents
