#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/Console.h"
#include "engine/core/Ref.h"

// The log is written through these:
//
//     LOG_E("Chat", "The room is closed");
//     LOG_X(exception);
//
// A level that the build leaves out vanishes together with its arguments. A switch includes the levels below
// it; the game is shipped with errors alone.
#define LOG_V(...) QUARROW_LOG(5, v, __VA_ARGS__)
#define LOG_D(...) QUARROW_LOG(4, d, __VA_ARGS__)
#define LOG_I(...) QUARROW_LOG(3, i, __VA_ARGS__)
#define LOG_W(...) QUARROW_LOG(2, w, __VA_ARGS__)
#define LOG_E(...) QUARROW_LOG(1, e, __VA_ARGS__)
#define LOG_X(...) QUARROW_LOG(1, x, __VA_ARGS__)

#if defined(VANTOR_LOG_VERBOSE)
#define QUARROW_LOG_LEVEL 5
#elif defined(VANTOR_LOG_DEBUG)
#define QUARROW_LOG_LEVEL 4
#elif defined(VANTOR_LOG_INFO)
#define QUARROW_LOG_LEVEL 3
#elif defined(VANTOR_LOG_WARNING)
#define QUARROW_LOG_LEVEL 2
#elif defined(VANTOR_LOG_ERROR)
#define QUARROW_LOG_LEVEL 1
#else
#define QUARROW_LOG_LEVEL 0
#endif
#define QUARROW_LOG(level, write, ...) \
  (QUARROW_LOG_LEVEL < (level) ? void() : ::Quarrow::Base::Log::write(__VA_ARGS__))

namespace Quarrow::Base {

/// The one log of the client. Any thread may write; the sinks are set while the game starts.
namespace Log {

struct ILogger {
  virtual ~ILogger() = default;
  virtual void Log(std::string_view message) = 0;
  virtual void LogWarning(std::string_view message) = 0;
  virtual void LogError(std::string_view message) = 0;
  virtual void LogException(const std::exception& exception) = 0;
};

struct IBreadcrumbLogger {
  virtual ~IBreadcrumbLogger() = default;
  virtual void Leave(std::string_view message) = 0;
};

/// Implementers are `Engine::Watched`. Null, or one that is gone, gives way to the engine's log.
void SetLogger(Engine::Ref<ILogger> logger);
void SetBreadcrumbLogger(Engine::Ref<IBreadcrumbLogger> logger);

// Verbose, debug, info, warning, error, exception: call them through the macros above.
void v(std::string_view message);
void v(std::string_view tag, std::string_view message);
void d(std::string_view message);
void d(std::string_view tag, std::string_view message);
void i(std::string_view message);
void i(std::string_view tag, std::string_view message);
void w(std::string_view message);
void w(std::string_view tag, std::string_view message);
void e(std::string_view message);
void e(std::string_view tag, std::string_view message);
void x(const std::exception& exception);

/// Leaves a breadcrumb: what happened before a crash. In every build.
void b(std::string_view breadcrumb);

}  // namespace Log

namespace DebugUtils {

/// Whether this is a build for development.
bool IsDebugBuild();

}  // namespace DebugUtils
}  // namespace Quarrow::Base

/// Listeners for every line of the engine's log, whoever wrote it.
namespace Quarrow::Utils::LogCallbackHandler {

/// Takes the text, the stack trace and the kind.
using LogCallback = Engine::Callback<void(const std::string&, const std::string&, Engine::LogKind)>;

/// A listener that is registered twice is called twice; one registered during a call is called in it.
void RegisterLogCallback(LogCallback callback);
/// Removes the first one that is equal.
void UnregisterLogCallback(const LogCallback& callback);
void HandleLog(const std::string& condition, const std::string& stackTrace, Engine::LogKind type);

}  // namespace Quarrow::Utils::LogCallbackHandler
