#pragma once

#include "framework/core/Log.h"
#include "framework/services/crash/IBreadcrumbManager.h"

namespace Quarrow::Crash {

/// The trail itself is held by the native crash library, which can still write it when the client crashes.
namespace BreadcrumbManagerBinding {
void SetMaxLogs(int maxLogs);
void SetDumpFilePath(const std::string& directory, const std::string& file);
void Log(const std::string& line);
void DumpToFile();
void Clear();
}  // namespace BreadcrumbManagerBinding

/// The first one of a process keeps a copy of what the run before has dumped.
class BreadcrumbManager final : public IBreadcrumbManager,
                                public Base::Log::IBreadcrumbLogger,
                                public Engine::Watched {
 public:
  static constexpr const char* LastSessionBreadcrumbsName = "old";

  BreadcrumbManager();

  static std::string BreadcrumbDirectoryPath();
  /// The empty name is that of this run.
  static std::string BreadcrumbFilename(const std::string& name = {});
  static std::string BreadcrumbLogPath(const std::string& name = {}) {
    return BreadcrumbDirectoryPath() + BreadcrumbFilename(name);
  }

  void Log(std::string_view info) override;
  void Leave(std::string_view message) override { Log(message); }
  void DumpToFile() override { BreadcrumbManagerBinding::DumpToFile(); }
  void RemoveData() override;
  std::string GetCurrentBreadcrumb() const override;
  std::string GetOldBreadcrumb() const override;
  bool HasOldBreadcrumb() const override;

 private:
  static void SetUpFiles();
};

}  // namespace Quarrow::Crash
