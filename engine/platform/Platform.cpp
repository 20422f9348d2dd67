#include "engine/platform/Platform.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <map>
#include <thread>

#include "engine/core/Console.h"

namespace Engine {
namespace {

Platform platform = Platform::Android;

std::map<std::string, PlatformClass>& Classes() {
  static std::map<std::string, PlatformClass> classes;
  return classes;
}

const PlatformClass& FindClass(const std::string& name) {
  const auto found = Classes().find(name);
  if (found == Classes().end()) throw PlatformError("The device has no class " + name);
  return found->second;
}

/// Hands the address to the desktop as one argument, never through a shell. Whether the program can be
/// started: on a plain desktop it runs for as long as the browser that it has opened.
bool OpenOnDesktop(const std::string& url) {
  std::string program = "xdg-open", address = url;
  char* arguments[] = {program.data(), address.data(), nullptr};
  // The browser would hold the game's connections open after the game has closed them.
  posix_spawn_file_actions_t closing;
  posix_spawn_file_actions_init(&closing);
  posix_spawn_file_actions_addclosefrom_np(&closing, STDERR_FILENO + 1);
  pid_t child = 0;
  const int failure = posix_spawnp(&child, program.c_str(), &closing, nullptr, arguments, environ);
  posix_spawn_file_actions_destroy(&closing);
  if (failure != 0) return false;
  std::thread([child] { waitpid(child, nullptr, 0); }).detach();
  return true;
}

std::function<bool(const std::string&)>& UrlOpener() {
  static std::function<bool(const std::string&)> opener = OpenOnDesktop;
  return opener;
}

}  // namespace

Platform GetPlatform() {
  return platform;
}
void SetPlatform(Platform value) {
  platform = value;
}

PlatformValue PlatformObject::Call(std::string_view method, const PlatformArguments&) {
  throw PlatformError("The device has no method " + std::string(method));
}
PlatformValue PlatformObject::GetField(std::string_view name) {
  throw PlatformError("The device has no field " + std::string(name));
}

PlatformValue PlatformRunnable::Call(std::string_view method, const PlatformArguments& arguments) {
  if (method != "run") return PlatformObject::Call(method, arguments);
  _run();
  return {};
}

PlatformClass RegisterPlatformClass(std::string name, PlatformClass platformClass) {
  return std::exchange(Classes()[std::move(name)], std::move(platformClass));
}

std::shared_ptr<PlatformObject> NewPlatformObject(const std::string& className,
                                                  const PlatformArguments& arguments) {
  const PlatformClass& found = FindClass(className);
  if (!found.Make) throw PlatformError("The device makes no objects of " + className);
  return found.Make(arguments);
}

PlatformObject& GetPlatformClass(const std::string& className) {
  const PlatformClass& found = FindClass(className);
  if (!found.Statics) throw PlatformError(className + " has no static members");
  return *found.Statics;
}

PlatformObject* FindPlatformClass(const std::string& className) {
  const auto found = Classes().find(className);
  return found == Classes().end() ? nullptr : found->second.Statics.get();
}

bool OpenUrl(const std::string& url) {
  static constexpr std::string_view kSchemes[] = {"https://", "http://", "mailto:", "market://",
                                                  "itms-apps://"};
  const auto hasScheme = [&url](std::string_view scheme) { return url.starts_with(scheme); };
  if (std::none_of(std::begin(kSchemes), std::end(kSchemes), hasScheme)) {
    Console::Write(LogKind::Warning, "An address with an unknown scheme was not opened");
    return false;
  }
  return UrlOpener()(url);
}

void SetUrlOpener(std::function<bool(const std::string&)> opener) {
  UrlOpener() = opener ? std::move(opener) : OpenOnDesktop;
}

}  // namespace Engine
