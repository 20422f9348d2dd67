#include <ctime>
#include <deque>
#include <filesystem>

#include "engine/core/Files.h"
#include "engine/platform/StandIn.h"
#include "engine/scene/World.h"

/// Plays the library that writes down crashes, and what the client did before them. It catches no crash of
/// its own accord.
namespace Engine {
namespace {

struct Handler {
  std::string Folder;
  std::string Version;
  std::string Separator;
  std::string CrashExtension;
  std::string LogExtension;
  bool IsEnabled = false;
};
std::vector<Handler> handlers;  // by their handles, from 1

std::deque<std::string> trail;
std::size_t most = 200;
std::filesystem::path dumpFile;

std::string WriteTrail() {
  std::string text;
  for (const std::string& line : trail) text += line + '\n';
  return text;
}

PlatformValue Create(const PlatformArguments& arguments) {
  const auto text = [&arguments](std::size_t index) { return Take<std::string>(arguments, index); };
  handlers.push_back({text(0), text(1), text(2), text(3), text(4)});
  return static_cast<std::int64_t>(handlers.size());
}

auto Switch(bool isEnabled) {
  return [isEnabled](const PlatformArguments& arguments) -> PlatformValue {
    At(handlers, Take<std::int64_t>(arguments, 0) - 1).IsEnabled = isEnabled;
    return {};
  };
}

/// The client is left with what a crash leaves behind, and ends.
PlatformValue ForceCrash(const PlatformArguments&) {
  for (const Handler& handler : handlers) {
    if (!handler.IsEnabled) continue;
    const std::string file =
        handler.Folder + '/' + std::to_string(std::time(nullptr)) + handler.Separator + handler.Version;
    WriteFile(file + handler.CrashExtension, "A crash that was asked for\n");
    WriteFile(file + handler.LogExtension, WriteTrail());
  }
  World::Get().Quit();
  return {};
}

PlatformValue SetMost(const PlatformArguments& arguments) {
  most = static_cast<std::size_t>(std::max(0, Take<std::int32_t>(arguments, 0)));
  return {};
}

PlatformValue SetDumpFile(const PlatformArguments& arguments) {
  dumpFile = std::filesystem::path(Take<std::string>(arguments, 0)) / Take<std::string>(arguments, 1);
  return {};
}

PlatformValue Log(const PlatformArguments& arguments) {
  trail.push_back(Take<std::string>(arguments, 0));
  while (trail.size() > most) trail.pop_front();
  return {};
}

PlatformValue Dump(const PlatformArguments&) {
  if (!dumpFile.empty()) WriteFile(dumpFile, WriteTrail());
  return {};
}

PlatformValue Clear(const PlatformArguments&) {
  trail.clear();
  return {};
}

const struct CrashLibrary {
  CrashLibrary() {
    RegisterPlatformClass("qw_engine_crash_reporter",
                          {nullptr, StandIn::Make({{"QWEngineCrashReporterCreate", Create},
                                                   {"QWEngineCrashReporterEnable", Switch(true)},
                                                   {"QWEngineCrashReporterDisable", Switch(false)},
                                                   {"QWEngineCrashReporterDestroy", Switch(false)},
                                                   {"QWEngineCrashReporterForceCrash", ForceCrash},
                                                   {"QWEngineBreadcrumbManager_SetMaxLogs", SetMost},
                                                   {"QWEngineBreadcrumbManager_SetDumpFilePath", SetDumpFile},
                                                   {"QWEngineBreadcrumbManager_Log", Log},
                                                   {"QWEngineBreadcrumbManager_DumpToFile", Dump},
                                                   {"QWEngineBreadcrumbManager_Clear", Clear}})});
  }
} library;

}  // namespace
}  // namespace Engine
