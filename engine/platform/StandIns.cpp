#include "engine/core/Data.h"
#include "engine/platform/Platform.h"
#include "engine/resources/Files.h"
#include "engine/resources/Preferences.h"
#include "engine/scene/World.h"

/// The classes of an Android phone that every client meets at its start.
namespace Engine {
namespace {

/// Answers by a table of methods and fields.
class StandIn final : public PlatformObject {
 public:
  using Methods = std::map<std::string, std::function<PlatformValue(const PlatformArguments&)>, std::less<>>;
  using Fields = std::map<std::string, PlatformValue, std::less<>>;
  explicit StandIn(Methods methods, Fields fields = {})
      : _methods(std::move(methods)), _fields(std::move(fields)) {}

  PlatformValue Call(std::string_view method, const PlatformArguments& arguments) override {
    const auto found = _methods.find(method);
    return found == _methods.end() ? PlatformObject::Call(method, arguments) : found->second(arguments);
  }
  PlatformValue GetField(std::string_view name) override {
    const auto found = _fields.find(name);
    return found == _fields.end() ? PlatformObject::GetField(name) : found->second;
  }

 private:
  Methods _methods;
  Fields _fields;
};

std::shared_ptr<PlatformObject> MakeStandIn(StandIn::Methods methods, StandIn::Fields fields = {}) {
  return Make<StandIn>(std::move(methods), std::move(fields));
}

PlatformValue RunOnUiThread(const PlatformArguments& arguments) {
  // The device's own thread would run it a little later, too.
  const auto task = As<std::shared_ptr<PlatformObject>>(arguments.at(0));
  World::Get().Post([task] { task->Call("run", {}); });
  return {};
}

std::shared_ptr<PlatformObject> MakeActivity() {
  const auto nothing = [](const PlatformArguments&) { return PlatformValue(); };
  const auto packages = MakeStandIn({{"getLaunchIntentForPackage", nothing}});
  return MakeStandIn({
      {"getApplication", [application = MakeStandIn({})](const auto&) { return application; }},
      {"getContentResolver", [resolver = MakeStandIn({})](const auto&) { return resolver; }},
      {"getPackageManager", [packages](const auto&) { return packages; }},
      {"runOnUiThread", RunOnUiThread},
      {"startActivity", nothing},
  });
}

/// Texts under a group, a prefix and a key, which outlast the client.
class PersistentTexts final : public PlatformObject {
 public:
  PersistentTexts() : _texts((Folders::Get().Persistent / "storage.json").string()) {}

  PlatformValue Call(std::string_view method, const PlatformArguments& arguments) override {
    std::string key;
    for (std::size_t i = 0; i < 3; i++) key += QuoteJson(As<std::string>(arguments.at(i)));
    if (method == "getAttrForKey") return _texts.GetText(key, As<std::string>(arguments.at(3)));
    if (method == "contains") return _texts.Has(key);
    if (method == "setAttrForKey") {
      _texts.SetText(key, As<std::string>(arguments.at(3)));
    } else if (method == "removeAttrForKey") {
      _texts.Delete(key);
    } else {
      return PlatformObject::Call(method, arguments);
    }
    return _texts.Save();
  }

 private:
  Preferences _texts;
};

const struct StandIns {
  StandIns() {
    RegisterPlatformClass("android.os.Build$VERSION",
                          {nullptr, MakeStandIn({}, {{"SDK_INT", std::int32_t{33}}})});
    RegisterPlatformClass("engine.Player", {nullptr, MakeStandIn({}, {{"currentActivity", MakeActivity()}})});
    RegisterPlatformClass("es.quarrow.engine.base.PersistentAttrStorage",
                          {[](const PlatformArguments&) { return Make<PersistentTexts>(); }, nullptr});
    // Messages come by `SendTo`, from whatever plays the device's side: no sender has to be set up.
    RegisterPlatformClass("es.quarrow.engine.base.QWNativeCallsSender",
                          {nullptr, MakeStandIn({{"Init", [](const auto&) { return PlatformValue(); }}})});
  }
} standIns;

}  // namespace
}  // namespace Engine
