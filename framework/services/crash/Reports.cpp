#include "framework/services/crash/Reports.h"

#include "engine/core/Base64.h"
#include "engine/scene/World.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/core/platform/FileUtils.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/text/DateText.h"
#include "framework/core/text/NumberText.h"
#include "framework/core/text/StringUtils.h"
#include "framework/core/text/Utf8.h"

namespace Quarrow::Crash {

using Attributes::AttrDic;
using Attributes::MakeDic;
using Utils::Utf8::Repair;

Report::Report() : Uuid(Utils::RandomUtils::GetUuid()) {}

OutOfMemoryReport::OutOfMemoryReport(std::int64_t memoryWarning, std::string version) {
  CrashVersion = std::move(version);
  if (memoryWarning == 0) {
    _message += " NO MEMORY WARNING TIMESTAMP";
    Timestamp = Utils::TimeUtils::GetTimestamp();
  } else {
    const std::chrono::sys_seconds date{std::chrono::seconds(memoryWarning)};
    _message += Utils::Format(" RECEIVED MEMORY WARNING AT {0} ts: {1}",
                              Utils::FormatDate(date, "%m/%d/%Y %H:%M:%S"), memoryWarning);
    Timestamp = memoryWarning;
  }
}

DeviceReport::DeviceReport(std::string crashPath)
    : CrashPath(std::move(crashPath)), LogPath(GetLogPathFromCrashPath(CrashPath)) {
  const std::filesystem::path path(CrashPath);
  Uuid = path.filename().string();
  const std::vector<std::string> fields = Utils::StringUtils::Split(path.stem().string(), FileSeparator);
  const auto timestamp = Utils::NumberText::ParseInteger<std::int64_t>(fields.front());
  // The name becomes the key of the stored report.
  if (!timestamp || !Engine::IsSafePath(Uuid))
    throw Engine::FormatError("'" + Uuid + "' is no name of a crash file");
  Timestamp = *timestamp;
  if (fields.size() > 1) CrashVersion = fields[1];
}

std::string DeviceReport::GetLogPathFromCrashPath(const std::string& crashPath) {
  return std::filesystem::path(crashPath).replace_extension(LogExtension).string();
}

std::string DeviceReport::ReadStackTraceFromCrashPath(const std::string& crashPath) {
  return Engine::ToBase64(Engine::ReadFile(crashPath).value_or(""));
}

std::string DeviceReport::GetLog() const {
  return Repair(Engine::ReadFile(LogPath).value_or(""));
}

void DeviceReport::Remove() {
  Utils::FileUtils::DeleteFile(CrashPath);
  Utils::FileUtils::DeleteFile(LogPath);
}

std::string DeviceReport::ToString() const {
  return Utils::Format("[Crash {0} : {1} Paths [ {2} {3} ]]", Uuid, Timestamp, CrashPath, LogPath);
}

static std::shared_ptr<AttrDic> MakeLog(const Hardware::IDeviceInfo& device, std::uint64_t userId,
                                        const char* kind, std::shared_ptr<AttrDic> details) {
  const Hardware::IAppInfo& app = *Engine::Require(device.GetAppInfo());
  return MakeDic({
      {"platform", device.GetPlatform()},
      {"ts", Utils::TimeUtils::GetTimestamp()},
      {"user_id", std::to_string(userId)},
      {"device", MakeDic({{"os", device.GetPlatformVersion()},
                          {"model", device.GetModel()},
                          {"language", device.GetLanguage()}})},
      {"client", MakeDic({{"version", app.GetVersion()},
                          {"bundle_version", app.GetShortVersion() + '-' + app.GetVersion()},
                          {"language", app.GetLanguage()}})},
      {kind, std::move(details)},
  });
}

std::shared_ptr<AttrDic> MakeExceptionLog(const LoggedException& exception,
                                          const Hardware::IDeviceInfo& device, std::uint64_t userId) {
  const std::string& scene = Engine::World::Get().GetScenes().GetActive().GetName();
  return MakeLog(device, userId, "exception",
                 MakeDic({{"uuid", exception.Uuid},
                          {"log", Repair(exception.Log)},
                          {"stacktrace", Repair(exception.StackTrace)},
                          {"loadedlevel", scene},
                          {"handled", exception.IsHandled}}));
}

std::shared_ptr<AttrDic> MakeCrashLog(const Report& report, const Hardware::IDeviceInfo& device,
                                      std::uint64_t userId, const std::string& breadcrumb) {
  const auto crash = MakeDic({{"uuid", report.Uuid},
                              {"stacktrace", report.GetStackTrace()},
                              {"logcat", report.GetLog()},
                              {"breadcrumb", Repair(breadcrumb)}});
  if (report.Timestamp > 0) crash->SetValue("real_crash_time", report.Timestamp);
  if (!report.CrashVersion.empty()) crash->SetValue("crash_build_id", report.CrashVersion);
  return MakeLog(device, userId, "crash", crash);
}

}  // namespace Quarrow::Crash
