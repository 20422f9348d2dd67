#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace Quarrow::Attributes {
class AttrDic;
}
namespace Quarrow::Hardware {
struct IDeviceInfo;
}

namespace Quarrow::Crash {

/// A crash of an earlier run that the backend hasn't heard of yet.
class Report {
 public:
  Report();
  virtual ~Report() = default;

  std::string Uuid;
  /// When it happened, and in which version of the app.
  std::int64_t Timestamp = 0;
  std::string CrashVersion;

  virtual bool IsOutOfMemory() const { return false; }
  virtual std::string GetStackTrace() const { return {}; }
  virtual std::string GetLog() const { return {}; }
  /// Deletes the files that it was found in.
  virtual void Remove() {}
};

/// The system has killed the app in the foreground, which it does only for lack of memory.
class OutOfMemoryReport final : public Report {
 public:
  /// `memoryWarning` is the time of the last one, or 0.
  OutOfMemoryReport(std::int64_t memoryWarning, std::string version);

  bool IsOutOfMemory() const override { return true; }
  std::string GetStackTrace() const override { return _message; }

 private:
  std::string _message = "APP KILLED IN FOREGROUND BECAUSE OF LOW MEMORY.";
};

/// What the native library has written: "<timestamp>-<version>.crash", and a log beside it.
class DeviceReport final : public Report {
 public:
  static constexpr const char* CrashExtension = ".crash";
  static constexpr const char* LogExtension = ".logcat";
  static constexpr char FileSeparator = '-';

  /// Throws a `FormatError` for a file whose name doesn't begin with a number.
  explicit DeviceReport(std::string crashPath);
  static std::string GetLogPathFromCrashPath(const std::string& crashPath);
  /// The file's bytes in Base64.
  static std::string ReadStackTraceFromCrashPath(const std::string& crashPath);

  const std::string CrashPath;
  const std::string LogPath;

  std::string GetStackTrace() const override { return ReadStackTraceFromCrashPath(CrashPath); }
  std::string GetLog() const override;
  void Remove() override;
  std::string ToString() const;
};

// The documents that are stored and uploaded.

struct LoggedException {
  std::string Uuid;
  std::string Log;
  std::string StackTrace;
  /// Handed over by code that caught it, rather than seen in the log.
  bool IsHandled = false;
};

std::shared_ptr<Attributes::AttrDic> MakeExceptionLog(const LoggedException& exception,
                                                      const Hardware::IDeviceInfo& device,
                                                      std::uint64_t userId);
std::shared_ptr<Attributes::AttrDic> MakeCrashLog(const Report& report, const Hardware::IDeviceInfo& device,
                                                  std::uint64_t userId, const std::string& breadcrumb);

}  // namespace Quarrow::Crash
