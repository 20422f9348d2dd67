/*
 * Checks for other apps and opens apps, store pages and links, through one implementation picked
 * for the platform. `NativeUtils::Utils` builds that object at the first call and hands out the
 * same one afterwards. On Android, `IsInstalled` and `OpenApp` share the look-up of a launch
 * intent, while store pages and links leave as URLs.
 */
#include "framework/core/platform/NativeUtils.h"

#include "framework/core/platform/AndroidContext.h"

namespace Quarrow::Utils {
namespace {

/// Null when the app isn't there.
Base::AndroidContext::Handle GetLaunchIntentForPackage(const std::string& packageName) {
  const auto packages = Base::AndroidContext::PackageManager();
  // Android gives null for an unknown package and also for one without an activity to launch, so
  // an app that can't be opened counts as not installed.
  const Engine::PlatformValue intent = packages->Call("getLaunchIntentForPackage", {packageName});
  const auto* found = std::get_if<Base::AndroidContext::Handle>(&intent);
  return found ? *found : nullptr;
}

}  // namespace

bool AndroidNativeUtils::IsInstalled(const std::string& appId) {
  try {
    return GetLaunchIntentForPackage(appId) != nullptr;
  } catch (const Engine::PlatformError&) {
    return false;
  }
}

void AndroidNativeUtils::OpenApp(const std::string& appId) {
  try {
    if (auto intent = GetLaunchIntentForPackage(appId)) {
      Base::AndroidContext::CurrentActivity()->Call("startActivity", {std::move(intent)});
    }
  } catch (const Engine::PlatformError&) {
    // The app stays closed.
  }
}

void AndroidNativeUtils::OpenStore(const std::string& appId) {
  Engine::OpenUrl("market://details?id=" + appId);
}
void AndroidNativeUtils::OpenUrl(const std::string& url) {
  Engine::OpenUrl(url);
}

bool IosNativeUtils::IsInstalled(const std::string&) {
  throw Engine::NotImplementedError("Only iOS Supported");
}
void IosNativeUtils::OpenStore(const std::string& appId) {
  // The store app needs no host to find a page.
  Engine::OpenUrl("itms-apps:///app/id" + appId);
}
void IosNativeUtils::OpenUrl(const std::string& url) {
  Engine::OpenUrl(url);
}

INativeUtils& NativeUtils::Utils() {
  // The lambda runs once, when the static is initialized; platforms other than these two get the
  // object that does nothing.
  static const std::unique_ptr<INativeUtils> utils = []() -> std::unique_ptr<INativeUtils> {
    switch (Engine::GetPlatform()) {
      case Engine::Platform::Android:
        return std::make_unique<AndroidNativeUtils>();
      case Engine::Platform::Ios:
        return std::make_unique<IosNativeUtils>();
      default:
        return std::make_unique<EmptyNativeUtils>();
    }
  }();
  return *utils;
}

}  // namespace Quarrow::Utils
