#include "framework/services/crash/BreadcrumbManager.h"

#include "framework/core/TimeUtils.h"
#include "framework/core/platform/FileUtils.h"
#include "framework/core/platform/PathsManager.h"
#include "framework/core/text/DateText.h"
#include "framework/services/crash/CrashLibrary.h"

namespace Quarrow::Crash {

void BreadcrumbManagerBinding::SetMaxLogs(int maxLogs) {
  CallCrashLibrary("QWEngineBreadcrumbManager_SetMaxLogs", {maxLogs});
}
void BreadcrumbManagerBinding::SetDumpFilePath(const std::string& directory, const std::string& file) {
  CallCrashLibrary("QWEngineBreadcrumbManager_SetDumpFilePath", {directory, file});
}
void BreadcrumbManagerBinding::Log(const std::string& line) {
  CallCrashLibrary("QWEngineBreadcrumbManager_Log", {line});
}
void BreadcrumbManagerBinding::DumpToFile() {
  CallCrashLibrary("QWEngineBreadcrumbManager_DumpToFile");
}
void BreadcrumbManagerBinding::Clear() {
  CallCrashLibrary("QWEngineBreadcrumbManager_Clear");
}

BreadcrumbManager::BreadcrumbManager() {
  Log("Breadcrumb Log");
  Utils::PathsManager::CallOnLoaded(SetUpFiles);
}

void BreadcrumbManager::SetUpFiles() {
  // Once for a directory: a second copy would pass this run's dump off as the last run's.
  static std::string setUpDirectory;
  const std::string directory = BreadcrumbDirectoryPath();
  if (std::exchange(setUpDirectory, directory) == directory) return;
  BreadcrumbManagerBinding::SetDumpFilePath(directory, BreadcrumbFilename());
  if (const auto dumped = Engine::ReadFile(BreadcrumbLogPath()))
    Engine::WriteFile(BreadcrumbLogPath(LastSessionBreadcrumbsName), *dumped, Engine::Access::OwnerOnly);
}

std::string BreadcrumbManager::BreadcrumbDirectoryPath() {
  return Utils::PathsManager::AppPersistentDataPath() + "/breadcrumb/";
}

std::string BreadcrumbManager::BreadcrumbFilename(const std::string& name) {
  return "Breadcrumb" + (name.empty() ? name : '-' + name) + ".log";
}

void BreadcrumbManager::Log(std::string_view info) {
  const Utils::LocalDateTime now = Utils::TimeUtils::ToLocal(Utils::TimeUtils::GetNow());
  BreadcrumbManagerBinding::Log(Utils::FormatDate(now, "%Y/%m/%d %H:%M:%S \t").append(info));
}

void BreadcrumbManager::RemoveData() {
  Utils::FileUtils::DeleteFile(BreadcrumbLogPath());
  Utils::FileUtils::DeleteFile(BreadcrumbLogPath(LastSessionBreadcrumbsName));
}

std::string BreadcrumbManager::GetCurrentBreadcrumb() const {
  return Engine::ReadFile(BreadcrumbLogPath()).value_or("");
}

std::string BreadcrumbManager::GetOldBreadcrumb() const {
  return Engine::ReadFile(BreadcrumbLogPath(LastSessionBreadcrumbsName)).value_or("");
}

bool BreadcrumbManager::HasOldBreadcrumb() const {
  return Utils::FileUtils::ExistsFile(BreadcrumbLogPath(LastSessionBreadcrumbsName));
}

}  // namespace Quarrow::Crash
