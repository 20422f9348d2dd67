#pragma once

#include "engine/platform/Platform.h"

/// The native functions that the client brings along on an iPhone.
namespace Quarrow::Base::IosPlugin {

/// The platform class whose static methods they are.
inline constexpr const char* ClassName = "qw_engine_ios";

/// Where the plugin is missing, throws a `NotImplementedError` with the text `refusal`.
inline Engine::PlatformValue Call(std::string_view function, const Engine::PlatformArguments& arguments = {},
                                  const char* refusal = "Only iOS Supported") {
  Engine::PlatformObject* plugin = Engine::FindPlatformClass(ClassName);
  if (!plugin) throw Engine::NotImplementedError(refusal);
  return plugin->Call(function, arguments);
}

}  // namespace Quarrow::Base::IosPlugin
