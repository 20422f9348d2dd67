#pragma once

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/Callback.h"

/// The device's own system, as the client sees it: classes that are called by name.
///
/// Where there is no such system, stand-ins take the place of its classes. They keep what they are given and
/// answer as a plain phone would; a test registers its own.
namespace Engine {

enum class Platform : int { Android, Ios, TvOs, Other };
/// The client is built for Android phones; on a desk the stand-ins play one.
Platform GetPlatform();
void SetPlatform(Platform platform);

/// The device's side failed: no such class or member, or an exception there.
struct PlatformError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class PlatformObject;
using PlatformValue = std::variant<std::monostate, bool, std::int32_t, std::int64_t, std::string,
                                   std::shared_ptr<PlatformObject>, std::vector<std::string>>;
using PlatformArguments = std::vector<PlatformValue>;

/// An object of the device's side, or one of ours that it calls.
class PlatformObject : public Watched {
 public:
  virtual PlatformValue Call(std::string_view method, const PlatformArguments& arguments);
  virtual PlatformValue GetField(std::string_view name);
};

/// A task for the device's side.
class PlatformRunnable final : public PlatformObject {
 public:
  explicit PlatformRunnable(Callback<void()> run) : _run(std::move(run)) {}
  PlatformValue Call(std::string_view method, const PlatformArguments& arguments) override;

 private:
  Callback<void()> _run;
};

/// What stands in for a class: how its objects are made, and the object that answers for its static members.
struct PlatformClass {
  std::function<std::shared_ptr<PlatformObject>(const PlatformArguments&)> Make;
  std::shared_ptr<PlatformObject> Statics;
};
/// Gives back what stood under the name before, so that a test can put it back.
PlatformClass RegisterPlatformClass(std::string name, PlatformClass platformClass);

std::shared_ptr<PlatformObject> NewPlatformObject(const std::string& className,
                                                  const PlatformArguments& arguments = {});
/// The object through which a class's static methods and fields are reached.
PlatformObject& GetPlatformClass(const std::string& className);
/// The same, or null where the device lacks the class.
PlatformObject* FindPlatformClass(const std::string& className);

/// A result as one kind of value; a `PlatformError` when it is another.
template <class T>
T As(const PlatformValue& value) {
  if (const T* found = std::get_if<T>(&value)) return *found;
  throw PlatformError("The device answered with another kind of value");
}

/// The same for a text, where no answer counts as the empty one.
inline std::string AsText(const PlatformValue& value) {
  return std::holds_alternative<std::monostate>(value) ? std::string() : As<std::string>(value);
}
/// The same for an object, which is never null.
inline std::shared_ptr<PlatformObject> AsObject(const PlatformValue& value) {
  auto object = As<std::shared_ptr<PlatformObject>>(value);
  if (!object) throw PlatformError("The device answered with no object");
  return object;
}

/// Opens an address with the program that the device has for it; false for a scheme that no player would
/// open.
bool OpenUrl(const std::string& url);
/// Whom `OpenUrl` asks; tests listen here instead.
void SetUrlOpener(std::function<bool(const std::string& url)> opener);

}  // namespace Engine
