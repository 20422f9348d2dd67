/*
 * Reads facts about the phone, its storage, its network and the app from Android's Java classes.
 * The helpers at the top do the lookups, and the classes below choose what to ask and what to
 * keep. Memory and storage figures are read at each call, while most other facts go through a
 * `Cached` member or a static. Failures take three ways: `OrNothing` turns them into an empty
 * value, some helpers log them, and the remaining getters let the exception reach the caller.
 */
#include "framework/services/hardware/AndroidDeviceInfo.h"

#include "engine/net/Uri.h"
#include "engine/platform/Device.h"
#include "framework/core/Log.h"

namespace Quarrow::Hardware {
namespace {

using namespace Base::AndroidContext;
using Engine::As;
using Engine::AsObject;
using Engine::AsText;
using Engine::GetPlatformClass;

constexpr const char* kBuild = "android.os.Build";
constexpr const char* kSecureSettings = "android.provider.Settings$Secure";

/// What `read` gives, or zero, false or the empty text where the phone's side fails.
template <class Read>
auto OrNothing(const Read& read) -> decltype(read()) {
  try {
    return read();
  } catch (const Engine::PlatformError&) {
    // Only failures of the platform end here; any other exception passes through.
    return {};
  }
}

/// Never wraps, also when the total could not be read.
std::uint64_t Subtract(std::uint64_t total, std::uint64_t free) {
  // With a total of 8 and 3 free this gives 5. With a total of 0 and 3 free it takes away 0
  // instead of 3, where plain unsigned subtraction would give a huge number.
  return total - std::min(total, free);
}

std::uint64_t ReadMemory(const char* field) {
  return OrNothing([field] { return As<std::int64_t>(AndroidMemoryInfo::GetMemoryInfo()->GetField(field)); });
}

std::string ReadDirectory(const char* method) {
  const Handle directory = AsObject(GetPlatformClass("android.os.Environment").Call(method, {}));
  return AsText(directory->Call("getAbsolutePath", {}));
}

/// Older systems count blocks only.
std::uint64_t ReadStorage(const char* bytesMethod, const char* blocksMethod) {
  return OrNothing([=] {
    // The path is looked up inside `OrNothing` too, so a failure there also gives 0.
    const Handle statistics = AndroidStorageInfo::StatFs(AndroidStorageInfo::GetDataPath());
    if (SDKVersion() >= 18) return As<std::int64_t>(statistics->Call(bytesMethod, {}));
    // Widened before the multiplication: 4,000,000 blocks of 4,096 bytes make 16,384,000,000, far
    // more than 32 bits can hold.
    const std::int64_t blocks = As<std::int32_t>(statistics->Call(blocksMethod, {}));
    return blocks * As<std::int32_t>(statistics->Call("getBlockSize", {}));
  });
}

std::string ReadSetting(const char* settings, const std::string& key) {
  return AsText(GetPlatformClass(settings).Call("getString", {ContentResolver(), key}));
}

std::string ReadProperty(const std::string& name) {
  return AsText(GetPlatformClass("java.lang.System").Call("getProperty", {name}));
}

/// "host:port" from the first place that names a proxy.
std::string FindProxy() {
  std::string proxy = ReadSetting(kSecureSettings, "http_proxy");
  // `Settings.Global` doesn't exist on older systems, so its failure must not end the search. A
  // failure in one of the other places does end it, and `GetProxy` logs that.
  if (proxy.empty())
    proxy = OrNothing([] { return ReadSetting("android.provider.Settings$Global", "http_proxy"); });
  if (!proxy.empty()) return proxy;

  if (const std::string host = ReadProperty("http.proxyHost"); !host.empty()) {
    const std::string port = ReadProperty("http.proxyPort");
    // The port is optional here: "proxy" and "8080" give "proxy:8080", and without a port "proxy"
    // stands alone.
    return port.empty() ? host : host + ':' + port;
  }

  Engine::PlatformObject& legacy = GetPlatformClass("android.net.Proxy");
  const std::string host = AsText(legacy.Call("getHost", {CurrentActivity()}));
  if (host.empty()) return {};
  return host + ':' + std::to_string(As<std::int32_t>(legacy.Call("getPort", {CurrentActivity()})));
}

std::string ReadArchitecture() {
  try {
    if (SDKVersion() < 21) return AsText(GetPlatformClass(kBuild).GetField("CPU_ABI"));
    const auto all = As<std::vector<std::string>>(GetPlatformClass(kBuild).GetField("SUPPORTED_ABIS"));
    // Android lists the preferred architecture first, so "arm64-v8a" followed by "armeabi-v7a"
    // gives "arm64-v8a".
    return all.empty() ? std::string() : all.front();
  } catch (const std::exception&) {
    LOG_E("Error retrieving DeviceInfo Architecture");
    return {};
  }
}

bool CheckPlayServices() {
  const auto ask = [](const char* checker) {
    // 0 is the code for success; each other code says why the services can't be used.
    return As<std::int32_t>(
               GetPlatformClass(checker).Call("isGooglePlayServicesAvailable", {CurrentActivity()})) == 0;
  };
  try {
    try {
      return ask("com.google.android.gms.common.GoogleApiAvailability");
    } catch (const Engine::PlatformError&) {
      // Asked only when the call on the first class fails. An answer that says "not available" is
      // final.
      return ask("com.google.android.gms.common.GooglePlayServicesUtil");
    }
  } catch (const std::exception&) {
    LOG_E("Error retrieving Google Play Services data");
    return false;
  }
}

Engine::PlatformValue AskAdvertising(const char* method) {
  Engine::PlatformObject& client =
      GetPlatformClass("com.google.android.gms.ads.identifier.AdvertisingIdClient");
  return AsObject(client.Call("getAdvertisingIdInfo", {CurrentActivity()}))->Call(method, {});
}

}  // namespace

// ---- memory, storage and network ----

Handle AndroidMemoryInfo::GetMemoryInfo() {
  Handle snapshot = Engine::NewPlatformObject("android.app.ActivityManager$MemoryInfo");
  // Android fills in the object that it is given and returns nothing.
  AndroidDeviceInfo::GetActivityManager()->Call("getMemoryInfo", {snapshot});
  return snapshot;
}

std::uint64_t AndroidMemoryInfo::GetTotalMemory() const {
  constexpr std::uint64_t kMegabyte = 1 << 20;
  return OrNothing([] {
    // "totalMem" exists from level 16 on. Before that the engine's figure is rounded down to whole
    // megabytes: 1,500,000 becomes 1,048,576.
    return SDKVersion() >= 16 ? ReadMemory("totalMem")
                              : Engine::Device::Get().TotalMemory / kMegabyte * kMegabyte;
  });
}

std::uint64_t AndroidMemoryInfo::GetFreeMemory() const {
  return ReadMemory("availMem");
}

std::uint64_t AndroidMemoryInfo::GetUsedMemory() const {
  // The two figures come from separate snapshots, so they needn't match exactly; `Subtract` keeps
  // the result from going below 0.
  return Subtract(GetTotalMemory(), GetFreeMemory());
}

const std::string& AndroidStorageInfo::GetRootPath() {
  // If the read throws, the static stays unset and the next call tries again.
  static const std::string path = ReadDirectory("getRootDirectory");
  return path;
}

const std::string& AndroidStorageInfo::GetDataPath() {
  static const std::string path = ReadDirectory("getDataDirectory");
  return path;
}

Handle AndroidStorageInfo::StatFs(const std::string& path) {
  return Engine::NewPlatformObject("android.os.StatFs", {path});
}

std::uint64_t AndroidStorageInfo::GetTotalStorage() const {
  return ReadStorage("getTotalBytes", "getBlockCount");
}

std::uint64_t AndroidStorageInfo::GetFreeStorage() const {
  return ReadStorage("getFreeBytes", "getFreeBlocks");
}

std::uint64_t AndroidStorageInfo::GetUsedStorage() const {
  return Subtract(GetTotalStorage(), GetFreeStorage());
}

std::string AndroidNetworkInfo::GetProxy() const {
  try {
    // The handler stands outside `Get`, so an exception leaves nothing stored. A search that ends
    // without a proxy is a normal result.
    return _proxy.Get([] {
      const std::string proxy = FindProxy();
      // The scheme is put in front because "host:port" alone is not a full address for `Uri`.
      return proxy.empty() ? proxy : Engine::Uri("http://" + proxy).ToString();
    });
  } catch (const std::exception& failure) {
    LOG_E(std::string("Device proxy could not be retrieved. ") + failure.what());
    return {};
  }
}

// ---- the app ----

AndroidAppInfo::AndroidAppInfo() {
  // `AndroidDeviceInfo` holds this class as a member, so it can't be created elsewhere either.
  if (Engine::GetPlatform() != Engine::Platform::Android)
    throw Engine::NotSupportedError("Only android platform supported.");
}

const std::string& AndroidAppInfo::GetPackageName() {
  static const std::string name = AsText(CurrentActivity()->Call("getPackageName", {}));
  return name;
}

Handle AndroidAppInfo::GetPackageInfo() {
  // The flags are 0, as the version fields come without asking for extras.
  return AsObject(PackageManager()->Call("getPackageInfo", {GetPackageName(), 0}));
}

Handle AndroidAppInfo::GetLocale() {
  return AsObject(GetPlatformClass("java.util.Locale").Call("getDefault", {}));
}

std::string AndroidAppInfo::GetVersion() const {
  return _version.Get(
      [] { return std::to_string(As<std::int32_t>(GetPackageInfo()->GetField("versionCode"))); });
}

std::string AndroidAppInfo::GetShortVersion() const {
  return _shortVersion.Get([] { return AsText(GetPackageInfo()->GetField("versionName")); });
}

std::string AndroidAppInfo::GetLanguage() const {
  return _language.Get([] { return AsText(GetLocale()->Call("getLanguage", {})); });
}

std::string AndroidAppInfo::GetCountry() const {
  return _country.Get([] { return AsText(GetLocale()->Call("getCountry", {})); });
}

// ---- the device ----

Handle AndroidDeviceInfo::GetSystemService(std::string_view name) {
  // Reads the constant's value first: "ACTIVITY_SERVICE" holds "activity", which is what
  // `getSystemService` expects.
  const Engine::PlatformValue service = GetPlatformClass("android.content.Context").GetField(name);
  return AsObject(CurrentActivity()->Call("getSystemService", {service}));
}

std::string AndroidDeviceInfo::GetString() const {
  return _string.Get([] {
    const std::string maker = AsText(GetPlatformClass(kBuild).GetField("MANUFACTURER"));
    const std::string model = AsText(GetPlatformClass(kBuild).GetField("MODEL"));
    // Keeps the maker from appearing twice: "Foo" with "Foo X1" gives "Foo X1", and "Foo" with
    // "X1" gives the same. The comparison is case-sensitive.
    return model.starts_with(maker) ? model : maker + ' ' + model;
  });
}

std::string AndroidDeviceInfo::GetUid() const {
  return _uid.Get([] { return ReadSetting(kSecureSettings, "android_id"); });
}

std::string AndroidDeviceInfo::GetPlatformVersion() const {
  return _platformVersion.Get(
      [] { return AsText(GetPlatformClass("android.os.Build$VERSION").GetField("RELEASE")); });
}

std::string AndroidDeviceInfo::GetArchitecture() const {
  // `ReadArchitecture` handles its own failures, so `Get` receives an empty text and no exception.
  return _architecture.Get(ReadArchitecture);
}

bool AndroidDeviceInfo::IsGooglePlayServicesAvailable() const {
  return _isGooglePlayServicesAvailable.Get(CheckPlayServices);
}

std::string AndroidDeviceInfo::GetAdvertisingId() const {
  // Without Play services the advertising client is never asked, and `_advertisingId` is left
  // untouched.
  if (!IsGooglePlayServicesAvailable()) return {};
  return _advertisingId.Get([] { return OrNothing([] { return AsText(AskAdvertising("getId")); }); });
}

bool AndroidDeviceInfo::IsAdvertisingIdEnabled() const {
  if (!IsGooglePlayServicesAvailable()) return false;
  // The negation stands inside `OrNothing`, so a failure gives false. Outside, a failed read would
  // turn into true and report the id as enabled.
  return _advertisingIdEnabled.Get(
      [] { return OrNothing([] { return !As<bool>(AskAdvertising("isLimitAdTrackingEnabled")); }); });
}

}  // namespace Quarrow::Hardware
