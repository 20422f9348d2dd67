#pragma once

#include "engine/platform/Platform.h"

namespace Quarrow::Base {

/// The device's objects that every Android call begins with. They are read once; a failed read throws and is
/// tried again next time.
namespace AndroidContext {

using Handle = std::shared_ptr<Engine::PlatformObject>;

Handle CurrentActivity();
Handle CurrentApplication();
Handle ContentResolver();
/// A new one each time.
Handle PackageManager();
/// Runs a task on the device's interface thread, not on ours.
void RunOnMainThread(Handle runnable);
int SDKVersion();

}  // namespace AndroidContext

}  // namespace Quarrow::Base
