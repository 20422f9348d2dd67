#include "framework/services/crash/DeviceCrashReporter.h"

#include "framework/core/Log.h"
#include "framework/core/platform/FileUtils.h"
#include "framework/core/platform/NativeCallsHandler.h"
#include "framework/core/platform/PathsManager.h"
#include "framework/services/crash/CrashLibrary.h"

namespace Quarrow::Crash {

namespace FileUtils = Utils::FileUtils;

DeviceCrashReporter::DeviceCrashReporter(Utils::IUpdateScheduler* updateScheduler,
                                         Network::IHttpClient* httpClient,
                                         const Hardware::IDeviceInfo& deviceInfo,
                                         IBreadcrumbManager* breadcrumbManager, Alert::IAlertView* alertView)
    : BaseCrashReporter(updateScheduler, httpClient, deviceInfo, breadcrumbManager, alertView) {
  Utils::PathsManager::CallOnLoaded({this, &DeviceCrashReporter::OnPathsLoaded});
}

DeviceCrashReporter::~DeviceCrashReporter() {
  if (_nativeObject != 0) CallCrashLibrary("QWEngineCrashReporterDestroy", {_nativeObject});
}

void DeviceCrashReporter::OnPathsLoaded() {
  _crashesBasePath = Utils::PathsManager::TemporaryDataPath() + "/crashes/";
  FileUtils::CreateDirectory(_crashesBasePath);
  ReadPendingCrashes();
  _nativeObject = Engine::As<std::int64_t>(
      CallCrashLibrary("QWEngineCrashReporterCreate",
                       {_crashesBasePath, GetAppVersion(), std::string(1, DeviceReport::FileSeparator),
                        std::string(DeviceReport::CrashExtension), std::string(DeviceReport::LogExtension)}));
}

void DeviceCrashReporter::OnEnable() {
  if (NativeHandler) {
    // It stays registered while the reporter is disabled.
    const Utils::NativeCallsHandler::ArgumentListener listener{this, &DeviceCrashReporter::OnCrashDumped};
    NativeHandler->RemoveListener("OnCrashDumped", listener);
    NativeHandler->RegisterListener("OnCrashDumped", listener);
  }
  CallCrashLibrary("QWEngineCrashReporterEnable", {_nativeObject});
}

void DeviceCrashReporter::OnDisable() {
  CallCrashLibrary("QWEngineCrashReporterDisable", {_nativeObject});
}

void DeviceCrashReporter::ForceCrash() {
  CallCrashLibrary("QWEngineCrashReporterForceCrash");
}

BaseCrashReporter::Reports DeviceCrashReporter::GetPendingCrashes() {
  const auto files = FileUtils::GetFilesInDirectory(_crashesBasePath);
  if (!files) {
    LOG_E("Crash folder '" + _crashesBasePath + "' not found.");
    return {};
  }
  Reports reports;
  for (const std::string& file : *files) {
    if (!file.ends_with(DeviceReport::CrashExtension)) continue;
    try {
      reports.push_back(std::make_shared<DeviceReport>(file));
    } catch (const Engine::FormatError& error) {
      LOG_E(std::string("Exception getting pending crashes: ") + error.what());
    }
  }
  return reports;
}

void DeviceCrashReporter::OnCrashDumped(const std::string& path) {
  GetBreadcrumbManager().Log("Non-Killing Crash Detected");
  // Whatever the message says, only files of the crash folder are deleted.
  const std::string file = _crashesBasePath + std::filesystem::path(path).filename().string();
  if (FileUtils::ExistsFile(file)) FileUtils::DeleteFile(file);
  FileUtils::DeleteFile(DeviceReport::GetLogPathFromCrashPath(file));
  GetBreadcrumbManager().DumpToFile();
}

}  // namespace Quarrow::Crash
