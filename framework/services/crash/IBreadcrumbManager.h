#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "engine/core/Watched.h"

namespace Quarrow::Crash {

/// A short trail of what the app did last, which goes with the report of a crash.
class IBreadcrumbManager {
 public:
  virtual ~IBreadcrumbManager() = default;

  /// Cheap: no file is touched.
  virtual void Log(std::string_view info) = 0;
  virtual void DumpToFile() = 0;
  /// Deletes the files of this run and of the one before.
  virtual void RemoveData() = 0;
  /// What was last dumped; empty without a file.
  virtual std::string GetCurrentBreadcrumb() const = 0;
  /// What the run before left behind.
  virtual std::string GetOldBreadcrumb() const = 0;
  virtual bool HasOldBreadcrumb() const = 0;

  /// An exception that is left here is reported at the crash reporter's next tick.
  const std::exception_ptr& GetLogException() const { return _logException; }
  void SetLogException(std::exception_ptr exception) { _logException = std::move(exception); }

 private:
  std::exception_ptr _logException;
};

class EmptyBreadcrumbManager : public IBreadcrumbManager, public Engine::Watched {
 public:
  void Log(std::string_view) override {}
  void DumpToFile() override {}
  void RemoveData() override {}
  std::string GetCurrentBreadcrumb() const override { return {}; }
  std::string GetOldBreadcrumb() const override { return {}; }
  bool HasOldBreadcrumb() const override { return false; }
};

}  // namespace Quarrow::Crash
