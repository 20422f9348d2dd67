/*
 * Passes log lines to a replaceable logger, and the console's lines to registered listeners.
 * Without a logger, a static one writes to the console. Verbose, debug and info all end in `Log`,
 * so a logger can't tell them apart. Listeners hang on the console and not on the logger: a line
 * that a replaced logger keeps from the console doesn't reach them.
 */
#include "framework/core/Log.h"

#include <algorithm>
#include <vector>

namespace Quarrow::Base {
namespace Log {
namespace {

struct InternalLogger final : ILogger, IBreadcrumbLogger {
  void Log(std::string_view message) override { Engine::Console::Write(Engine::LogKind::Message, message); }
  void LogWarning(std::string_view message) override {
    Engine::Console::Write(Engine::LogKind::Warning, message);
  }
  void LogError(std::string_view message) override {
    Engine::Console::Write(Engine::LogKind::Error, message);
  }
  void LogException(const std::exception& exception) override {
    // `typeid` on a reference to a polymorphic class gives the object's own type, so a
    // `std::runtime_error` isn't reported as a plain `std::exception`.
    Engine::Console::Write(Engine::LogKind::Exception,
                           Engine::Readable(typeid(exception).name()) + ": " + exception.what());
  }
  void Leave(std::string_view message) override { Log(message); }
};

InternalLogger defaultLogger;
Engine::Ref<ILogger> presentLogger;
Engine::Ref<IBreadcrumbLogger> presentBreadcrumbLogger;

// Asked anew for each line, so a logger that is set or goes away counts from the next line on.
ILogger& Logger() {
  ILogger* logger = presentLogger.Get();
  return logger ? *logger : defaultLogger;
}

std::string Tagged(std::string_view tag, std::string_view message) {
  return '[' + std::string(tag) + "] " + std::string(message);
}

}  // namespace

void SetLogger(Engine::Ref<ILogger> logger) {
  presentLogger = std::move(logger);
}
void SetBreadcrumbLogger(Engine::Ref<IBreadcrumbLogger> logger) {
  presentBreadcrumbLogger = std::move(logger);
}

void v(std::string_view message) {
  Logger().Log(message);
}
// The tagged text is a temporary that ends with this call, so a logger that keeps a message must
// copy it.
void v(std::string_view tag, std::string_view message) {
  v(Tagged(tag, message));
}
void d(std::string_view message) {
  Logger().Log(message);
}
void d(std::string_view tag, std::string_view message) {
  d(Tagged(tag, message));
}
void i(std::string_view message) {
  Logger().Log(message);
}
void i(std::string_view tag, std::string_view message) {
  i(Tagged(tag, message));
}
void w(std::string_view message) {
  Logger().LogWarning(message);
}
void w(std::string_view tag, std::string_view message) {
  w(Tagged(tag, message));
}
void e(std::string_view message) {
  Logger().LogError(message);
}
void e(std::string_view tag, std::string_view message) {
  e(Tagged(tag, message));
}
void x(const std::exception& exception) {
  Logger().LogException(exception);
}

void b(std::string_view breadcrumb) {
  IBreadcrumbLogger* logger = presentBreadcrumbLogger.Get();
  (logger ? *logger : defaultLogger).Leave(breadcrumb);
}

}  // namespace Log

bool DebugUtils::IsDebugBuild() {
#ifdef DEVELOPMENT_BUILD
  return true;
#else
  return false;
#endif
}

}  // namespace Quarrow::Base

namespace Quarrow::Utils::LogCallbackHandler {
namespace {

// The first use hooks `HandleLog` into the console, and just once, as a local static is
// initialised a single time.
std::vector<LogCallback>& Callbacks() {
  static std::vector<LogCallback> callbacks = [] {
    Engine::Console::OnLine().Add(
        [](const Engine::LogLine& line) { HandleLog(line.Text, line.Stack, line.Kind); });
    return std::vector<LogCallback>();
  }();
  return callbacks;
}

}  // namespace

void RegisterLogCallback(LogCallback callback) {
  Callbacks().push_back(std::move(callback));
}

void UnregisterLogCallback(const LogCallback& callback) {
  std::vector<LogCallback>& callbacks = Callbacks();
  const auto found = std::find(callbacks.begin(), callbacks.end(), callback);
  if (found != callbacks.end()) callbacks.erase(found);
}

void HandleLog(const std::string& condition, const std::string& stackTrace, Engine::LogKind type) {
  std::vector<LogCallback>& callbacks = Callbacks();
  // Goes by index, because a listener that registers another may make the vector move its storage,
  // which would break iterators.
  for (std::size_t i = 0; i < callbacks.size(); i++) {
    // A listener may change the list that holds it.
    const LogCallback callback = callbacks[i];
    callback(condition, stackTrace, type);
  }
  // Swept after the loop, since erasing inside it would shift the listeners still to come.
  std::erase_if(callbacks, [](const LogCallback& callback) { return !callback; });
}

}  // namespace Quarrow::Utils::LogCallbackHandler
