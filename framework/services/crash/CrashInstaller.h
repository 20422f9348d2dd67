#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::Crash {

class IBreadcrumbManager;
class QuarrowCrashReporter;

/// Binds the breadcrumb manager and the crash reporter. The real reporter needs an event tracker.
class CrashInstaller final : public Dependency::SubInstaller {
 public:
  struct SettingsData {
    bool UseEmpty = false;
    /// Seconds between two uploads of exceptions.
    float SendInterval = 20;
    bool ErrorLogActive = true;
    bool ExceptionLogActive = true;
    bool EnableSendingCrashesBeforeLogin = false;
    int NumRetriesBeforeSendingCrashBeforeLogin = 3;
  };
  SettingsData Settings;

  void InstallBindings() override;

 private:
  Dependency::Provided<IBreadcrumbManager> CreateBreadcrumbManager();
  Dependency::Provided<QuarrowCrashReporter> CreateCrashReporter();
  void SetupCrashReporter(QuarrowCrashReporter& reporter);
};
BOOST_DESCRIBE_STRUCT(CrashInstaller::SettingsData, (),
                      (UseEmpty, SendInterval, ErrorLogActive, ExceptionLogActive,
                       EnableSendingCrashesBeforeLogin, NumRetriesBeforeSendingCrashBeforeLogin))

}  // namespace Quarrow::Crash
