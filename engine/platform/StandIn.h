#pragma once

#include <functional>
#include <map>

#include "engine/platform/Platform.h"

namespace Engine {

/// Plays an object of the device's side by tables of what its methods do and its fields hold.
class StandIn : public PlatformObject {
 public:
  using Methods = std::map<std::string, std::function<PlatformValue(const PlatformArguments&)>, std::less<>>;
  using Fields = std::map<std::string, std::function<PlatformValue()>, std::less<>>;

  explicit StandIn(Methods methods, Fields fields = {})
      : _methods(std::move(methods)), _fields(std::move(fields)) {}

  PlatformValue Call(std::string_view method, const PlatformArguments& arguments) override;
  PlatformValue GetField(std::string_view name) override;

  static std::shared_ptr<PlatformObject> Make(Methods methods, Fields fields = {}) {
    return Engine::Make<StandIn>(std::move(methods), std::move(fields));
  }

 private:
  Methods _methods;
  Fields _fields;
};

/// A method without effect.
inline PlatformValue Nothing(const PlatformArguments&) {
  return {};
}

/// What a call was given; a `PlatformError` where it is missing or of another kind.
template <class T>
T Take(const PlatformArguments& arguments, std::size_t index) {
  if (index >= arguments.size()) throw PlatformError("An argument is missing");
  return As<T>(arguments[index]);
}

}  // namespace Engine
