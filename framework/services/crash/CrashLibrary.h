#pragma once

#include "engine/platform/Platform.h"

namespace Quarrow::Crash {

/// Calls a function of the native library that catches crashes and holds the breadcrumbs.
inline Engine::PlatformValue CallCrashLibrary(std::string_view function,
                                              const Engine::PlatformArguments& arguments = {}) {
  return Engine::GetPlatformClass("qw_engine_crash_reporter").Call(function, arguments);
}

}  // namespace Quarrow::Crash
