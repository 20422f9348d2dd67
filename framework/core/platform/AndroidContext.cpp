/*
 * Fetches Android objects through the engine's platform bridge and keeps those that are worth
 * reading once. The application and the content resolver are both reached through the current
 * activity, so their first read also reads that.
 */
#include "framework/core/platform/AndroidContext.h"

namespace Quarrow::Base::AndroidContext {
namespace {

template <class Read>
const Handle& ReadOnce(Handle& kept, const Read& read) {
  // The assignment happens only after a successful read, so an exception leaves `kept` empty and
  // the next call tries again.
  if (!kept) kept = Engine::As<Handle>(read());
  return kept;
}

}  // namespace

Handle CurrentActivity() {
  static Handle activity;
  return ReadOnce(activity,
                  [] { return Engine::GetPlatformClass("engine.Player").GetField("currentActivity"); });
}

Handle CurrentApplication() {
  static Handle application;
  return ReadOnce(application, [] { return CurrentActivity()->Call("getApplication", {}); });
}

Handle ContentResolver() {
  static Handle resolver;
  return ReadOnce(resolver, [] { return CurrentActivity()->Call("getContentResolver", {}); });
}

Handle PackageManager() {
  return Engine::As<Handle>(CurrentActivity()->Call("getPackageManager", {}));
}

void RunOnMainThread(Handle runnable) {
  CurrentActivity()->Call("runOnUiThread", {std::move(runnable)});
}

int SDKVersion() {
  static int version = 0;
  // 0 stands for "not read yet".
  if (version == 0) {
    version =
        Engine::As<std::int32_t>(Engine::GetPlatformClass("android.os.Build$VERSION").GetField("SDK_INT"));
  }
  return version;
}

}  // namespace Quarrow::Base::AndroidContext
