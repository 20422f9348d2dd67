#pragma once

#include "framework/services/crash/BaseCrashReporter.h"

namespace Quarrow::Utils {
class NativeCallsHandler;
}

namespace Quarrow::Crash {

/// Has the native library catch crashes while it is enabled, and reports the files that earlier runs left.
class DeviceCrashReporter : public BaseCrashReporter {
 public:
  DeviceCrashReporter(Utils::IUpdateScheduler* updateScheduler, Network::IHttpClient* httpClient,
                      const Hardware::IDeviceInfo& deviceInfo,
                      IBreadcrumbManager* breadcrumbManager = nullptr,
                      Alert::IAlertView* alertView = nullptr);
  ~DeviceCrashReporter() override;

  Engine::Ref<Utils::NativeCallsHandler> NativeHandler;

  void ForceCrash() override;

 private:
  void OnPathsLoaded();
  void OnEnable() override;
  void OnDisable() override;
  Reports GetPendingCrashes() override;
  /// A crash that the process has survived leaves a breadcrumb, and no report.
  void OnCrashDumped(const std::string& path);

  std::string _crashesBasePath;
  /// The library's handle for its crash handler; 0 until there is one.
  std::int64_t _nativeObject = 0;
};

/// The one that the client uses.
class QuarrowCrashReporter final : public DeviceCrashReporter {
 public:
  using DeviceCrashReporter::DeviceCrashReporter;
};

}  // namespace Quarrow::Crash
