/*
 * Plays the Android side of the client in both directions. While the program loads, a static
 * object registers classes by name, and their methods and fields mostly read Device when they are
 * asked, so a changed fact shows at once. In the other direction, Activity calls the listeners
 * that the client registered through the played activity and then pauses or resumes the World.
 * SendNativeMessage posts texts to the receiver that the client named through Init, so Init has to
 * come before the first message.
 */
#include "engine/core/Data.h"
#include "engine/core/Event.h"
#include "engine/core/Files.h"
#include "engine/platform/Device.h"
#include "engine/platform/StandIn.h"
#include "engine/resources/Preferences.h"
#include "engine/scene/World.h"

/// The classes of an Android phone that every client meets.
namespace Engine {

// The table goes first; a name that is not in it is left to the base class.
PlatformValue StandIn::Call(std::string_view method, const PlatformArguments& arguments) {
  const auto found = _methods.find(method);
  return found == _methods.end() ? PlatformObject::Call(method, arguments) : found->second(arguments);
}

// A field is a function that runs on each read, so its value may change between two reads.
PlatformValue StandIn::GetField(std::string_view name) {
  const auto found = _fields.find(name);
  return found == _fields.end() ? PlatformObject::GetField(name) : found->second();
}

namespace {

using Object = std::shared_ptr<PlatformObject>;

/// A method that answers with one fact, whatever it is given.
template <class T>
auto Tell(T Device::*fact) {
  // The closure keeps the pointer to the member, not its value, and reads Device when called.
  // Taking a pack of arguments lets it serve both as a method, which gets arguments, and as a
  // field, which gets none.
  return [fact](const auto&...) { return PlatformValue(Device::Get().*fact); };
}

/// Who wants to hear of the client's own changes.
struct Listeners {
  std::vector<Object> OfActivity;
  std::vector<Object> OfMemory;

  // Created on first use, so it is there when the static registration below asks for it. The
  // activity's methods keep references to its two lists, which must therefore stay in this one
  // object.
  static Listeners& Get() {
    static Listeners listeners;
    return listeners;
  }
  static void Call(const std::vector<Object>& listeners, std::string_view method,
                   const PlatformArguments& arguments) {
    // Goes through a copy, because a listener may register another one during the call and so move
    // the list's storage. The newcomer hears of the next event.
    for (const Object& listener : std::vector(listeners)) listener->Call(method, arguments);
  }
};

// The task is taken from the arguments before posting, so a missing one throws at the caller and
// not in a later frame. The closure keeps the task alive until it has run.
PlatformValue RunOnUiThread(const PlatformArguments& arguments) {
  // The device's own thread would run it a little later, too.
  World::Get().Post([task = Take<Object>(arguments, 0)] { task->Call("run", {}); });
  return {};
}

PlatformValue FindLaunch(const PlatformArguments& arguments) {
  const std::vector<std::string>& apps = Device::Get().InstalledApps;
  const auto app = Take<std::string>(arguments, 0);
  // An empty value says that the app is not installed. For an installed one the object has no
  // methods, as its presence is the answer.
  if (std::find(apps.begin(), apps.end(), app) == apps.end()) return {};
  return StandIn::Make({});
}

Object MakePackages() {
  // One object serves for whatever package is asked about. It holds no copies of the facts.
  const Object info = StandIn::Make(
      {}, {{"versionCode", Tell(&Device::AppBuild)}, {"versionName", Tell(&Device::AppVersion)}});
  return StandIn::Make(
      {{"getLaunchIntentForPackage", FindLaunch}, {"getPackageInfo", [info](const auto&) { return info; }}});
}

PlatformValue FillMemory(const PlatformArguments& arguments) {
  // "fill" is no method of Android's class but the private link to MakeMemoryInfo below: the
  // client creates the snapshot, passes it to getMemoryInfo, and this makes it take its values.
  Take<Object>(arguments, 0)->Call("fill", {});
  return {};
}

Object MakeActivity() {
  const auto keepIn = [](std::vector<Object>& listeners) {
    // Refers to the list itself, which therefore has to outlive the activity. Nothing takes a
    // listener out again, and one that is registered twice is called twice.
    return [&listeners](const PlatformArguments& arguments) {
      listeners.push_back(Take<Object>(arguments, 0));
      return PlatformValue();
    };
  };
  const Object application =
      StandIn::Make({{"registerActivityLifecycleCallbacks", keepIn(Listeners::Get().OfActivity)}});
  // getSystemService returns this for whatever name it is given, so another service would need a
  // look at the argument there.
  const Object memory = StandIn::Make({{"getMemoryInfo", FillMemory}});
  // Sending the task to the back goes through the same path as a pause from outside, so the
  // registered listeners hear of it too.
  const auto leave = [](const PlatformArguments&) -> PlatformValue {
    Activity::Pause();
    return true;
  };
  const auto end = [](const PlatformArguments&) -> PlatformValue {
    World::Get().Quit();
    return {};
  };
  return StandIn::Make({
      {"getApplication", [application](const auto&) { return application; }},
      {"getContentResolver", [resolver = StandIn::Make({})](const auto&) { return resolver; }},
      {"getPackageManager", [packages = MakePackages()](const auto&) { return packages; }},
      {"getPackageName", Tell(&Device::AppId)},
      {"getSystemService", [memory](const auto&) { return memory; }},
      {"collectApplicationSource", Tell(&Device::LaunchLink)},
      {"registerComponentCallbacks", keepIn(Listeners::Get().OfMemory)},
      {"moveTaskToBack", leave},
      {"finishAndRemoveTask", end},
      {"runOnUiThread", RunOnUiThread},
      {"startActivity", Nothing},
  });
}

/// The facts as they stand when the snapshot is filled.
Object MakeMemoryInfo(const PlatformArguments&) {
  // The fill method and both fields share this array, total first and free second. The pointer is
  // needed because the closures are copied into the tables and must still see the same numbers.
  // Both are 0 until the first fill, and later changes of Device show after the next one.
  const auto facts = std::make_shared<std::array<std::int64_t, 2>>();
  const auto fill = [facts](const PlatformArguments&) {
    *facts = {Device::Get().TotalMemory, Device::Get().FreeMemory};
    return PlatformValue();
  };
  return StandIn::Make({{"fill", fill}}, {{"totalMem", [facts] { return (*facts)[0]; }},
                                          {"availMem", [facts] { return (*facts)[1]; }}});
}

Object MakeStorageInfo(const PlatformArguments&) {
  constexpr int kBlock = 4096;
  const auto count = [](std::int64_t Device::*bytes) {
    // The division comes before the cast and rounds down: 10000 bytes are 2 blocks. Counting in
    // blocks lets a 32-bit number reach almost 8 TiB, where bytes would end at 2 GiB.
    return [bytes](const auto&) { return static_cast<std::int32_t>(Device::Get().*bytes / kBlock); };
  };
  return StandIn::Make({{"getTotalBytes", Tell(&Device::TotalStorage)},
                        {"getFreeBytes", Tell(&Device::FreeStorage)},
                        {"getBlockCount", count(&Device::TotalStorage)},
                        {"getFreeBlocks", count(&Device::FreeStorage)},
                        {"getBlockSize", [](const auto&) { return std::int32_t{kBlock}; }}});
}

PlatformValue GetSetting(const PlatformArguments& arguments) {
  // Android passes the content resolver first, so the key is the second argument.
  const auto key = Take<std::string>(arguments, 1);
  if (key == "android_id") return Device::Get().Id;
  // Unknown keys give an empty text, not an empty value.
  return key == "http_proxy" ? Device::Get().Proxy : std::string();
}

/// Texts under a group, a prefix and a key, which outlast the client.
class PersistentTexts final : public PlatformObject {
 public:
  PersistentTexts() : _texts((Folders::Get().Persistent / "storage.json").string()) {}

  PlatformValue Call(std::string_view method, const PlatformArguments& arguments) override {
    std::string key;
    // Quoting keeps the three parts apart: "ab" and "c" would otherwise make the same key as "a"
    // and "bc". The parts are read before the method is looked at, so a call with fewer than three
    // texts throws, whatever its name.
    for (std::size_t i = 0; i < 3; i++) key += QuoteJson(Take<std::string>(arguments, i));
    if (method == "getAttrForKey") return _texts.GetText(key, Take<std::string>(arguments, 3));
    if (method == "contains") return _texts.Has(key);
    if (method == "setAttrForKey") {
      _texts.SetText(key, Take<std::string>(arguments, 3));
    } else if (method == "removeAttrForKey") {
      _texts.Delete(key);
    } else {
      return PlatformObject::Call(method, arguments);
    }
    // Reached by setting and removing alone. Each change is saved at once, and the caller learns
    // how the saving went.
    return _texts.Save();
  }

 private:
  Preferences _texts;
};

/// Where messages from the phone's side go.
struct Receiver {
  std::string Object;
  std::string Method;
  std::string Separator;
};
Receiver receiver;

PlatformValue SetReceiver(const PlatformArguments& arguments) {
  // The three texts are read before the assignment, so a bad argument throws and leaves the former
  // receiver in place.
  receiver = {Take<std::string>(arguments, 0), Take<std::string>(arguments, 1),
              Take<std::string>(arguments, 2)};
  return {};
}

void RegisterStatics(const std::string& name, StandIn::Methods methods, StandIn::Fields fields = {}) {
  // The pair holds a maker of instances and the object that answers for the static members. Null
  // as the maker registers a class that is used through its statics alone.
  RegisterPlatformClass(name, {nullptr, StandIn::Make(std::move(methods), std::move(fields))});
}

void RegisterDevice() {
  const auto text = [](std::string value) {
    return [value](const auto&...) { return PlatformValue(value); };
  };
  RegisterStatics("android.os.Build$VERSION", {},
                  {{"SDK_INT", [] { return std::int32_t{33}; }}, {"RELEASE", Tell(&Device::SystemVersion)}});
  RegisterStatics("android.os.Build", {},
                  {{"MANUFACTURER", Tell(&Device::Manufacturer)},
                   {"MODEL", Tell(&Device::Model)},
                   {"SUPPORTED_ABIS", Tell(&Device::Architectures)},
                   {"CPU_ABI", [] {
                      // The first architecture stands for the old single field; an empty list must
                      // not be indexed.
                      const std::vector<std::string>& all = Device::Get().Architectures;
                      return all.empty() ? std::string() : all[0];
                    }}});
  RegisterStatics("android.content.Context", {}, {{"ACTIVITY_SERVICE", text("activity")}});
  RegisterStatics("android.content.ComponentCallbacks2", {},
                  {{"TRIM_MEMORY_COMPLETE", [] { return std::int32_t{80}; }}});
  RegisterPlatformClass("android.app.ActivityManager$MemoryInfo", {MakeMemoryInfo, nullptr});
  RegisterPlatformClass("android.os.StatFs", {MakeStorageInfo, nullptr});
  const auto folder = [&text](std::string path) {
    // The folder object is made once, here, and its closure owns it. The text helper is used by
    // reference while this function runs and not later.
    return
        [found = StandIn::Make({{"getAbsolutePath", text(std::move(path))}})](const auto&) { return found; };
  };
  RegisterStatics("android.os.Environment",
                  {{"getRootDirectory", folder("/system")}, {"getDataDirectory", folder("/data")}});
  for (const char* settings : {"android.provider.Settings$Secure", "android.provider.Settings$Global"})
    RegisterStatics(settings, {{"getString", GetSetting}});
  RegisterStatics("java.lang.System", {{"getProperty", text("")}});
  // This names no proxy; Device's own one shows through the "http_proxy" setting above.
  RegisterStatics("android.net.Proxy",
                  {{"getHost", text("")}, {"getPort", [](const auto&) { return std::int32_t{-1}; }}});
  const Object locale =
      StandIn::Make({{"getLanguage", Tell(&Device::Language)}, {"getCountry", Tell(&Device::Country)}});
  RegisterStatics("java.util.Locale", {{"getDefault", [locale](const auto&) { return locale; }}});
}

void RegisterAdvertising() {
  // 0 says that the services are there.
  const auto check = [](const auto&) { return std::int32_t{Device::Get().AdvertisingId.empty() ? 1 : 0}; };
  for (const char* checker : {"com.google.android.gms.common.GoogleApiAvailability",
                              "com.google.android.gms.common.GooglePlayServicesUtil"})
    RegisterStatics(checker, {{"isGooglePlayServicesAvailable", check}});
  const Object info = StandIn::Make({{"getId", Tell(&Device::AdvertisingId)},
                                     {"isLimitAdTrackingEnabled", Tell(&Device::LimitsAdvertising)}});
  RegisterStatics("com.google.android.gms.ads.identifier.AdvertisingIdClient",
                  {{"getAdvertisingIdInfo", [info](const auto&) { return info; }}});
}

// The constructor runs while the program loads, which puts the classes in place before main.
const struct StandIns {
  StandIns() {
    // One activity is made and kept in the closure, so repeated reads of the field give the same
    // object, with the same listeners behind it.
    RegisterStatics("engine.Player", {},
                    {{"currentActivity", [activity = MakeActivity()] { return activity; }}});
    RegisterPlatformClass("es.quarrow.engine.base.PersistentAttrStorage",
                          {[](const PlatformArguments&) { return Make<PersistentTexts>(); }, nullptr});
    RegisterStatics("es.quarrow.engine.base.QWNativeCallsSender", {{"Init", SetReceiver}});
    RegisterDevice();
    RegisterAdvertising();
  }
} standIns;

}  // namespace

void SendNativeMessage(const std::string& name, const std::string& argument) {
  // The text is joined now, but the receiver's object and method are read when the task runs. An
  // empty argument still leaves the separator at the end.
  World::Get().Post([message = name + receiver.Separator + argument] {
    SendTo(receiver.Object, receiver.Method, message);
  });
}

// The listeners hear of the pause first, and of the stop after that, as on Android. The World is
// paused last, once they have returned.
void Activity::Pause(bool isStopped) {
  const std::vector<Object>& listeners = Listeners::Get().OfActivity;
  const Object activity = As<Object>(GetPlatformClass("engine.Player").GetField("currentActivity"));
  Listeners::Call(listeners, "onActivityPaused", {activity});
  if (isStopped) Listeners::Call(listeners, "onActivityStopped", {activity});
  World::Get().SetIsPaused(true);
}

void Activity::Resume() {
  // Fetched through the class table, as the client does it, so listeners get the very object they
  // were registered with.
  const Object activity = As<Object>(GetPlatformClass("engine.Player").GetField("currentActivity"));
  Listeners::Call(Listeners::Get().OfActivity, "onActivityResumed", {activity});
  World::Get().SetIsPaused(false);
}

void Activity::WarnOfMemory() {
  // The same number as TRIM_MEMORY_COMPLETE above; the two must change together.
  Listeners::Call(Listeners::Get().OfMemory, "onTrimMemory", {std::int32_t{80}});
}

}  // namespace Engine
