/*
 * Turns the signals of Android, of the iOS plugin and of the engine into the triggers of the base
 * class. On Android, the phone's listeners append tasks to a locked hand-off, and
 * `DispatchPending` runs them on the component. On iOS, `NotifyStatus` receives status names and
 * compares each with the one before, since the meaning of becoming active depends on what preceded
 * it. Elsewhere the engine's pause and focus calls lead straight to the triggers. Each `OnWake`
 * here calls the base version first, which subscribes to scene loads.
 */
#include "framework/services/appevents/PlatformAppEvents.h"

#include <mutex>

#include "engine/core/Console.h"
#include "engine/platform/StandIn.h"
#include "engine/resources/Preferences.h"
#include "engine/scene/World.h"
#include "framework/core/platform/AndroidContext.h"
#include "framework/core/platform/IosPlugin.h"

namespace Quarrow::AppEvents {

using namespace Base::AndroidContext;

ENGINE_REGISTER([] { Engine::Register<IosAppEvents>(IosAppEvents::ObjectName); });

// ---- Android ----

class AndroidAppEvents::HandOff {
 public:
  void Append(Task task) {
    const std::lock_guard lock(_guard);
    _tasks.push_back(std::move(task));
  }
  // Empties the list under the lock but leaves the running to the caller. A task can therefore
  // append another without a deadlock, and that one waits for the next call.
  std::vector<Task> Take() {
    const std::lock_guard lock(_guard);
    return std::exchange(_tasks, {});
  }

 private:
  std::mutex _guard;
  std::vector<Task> _tasks;
};

class AndroidAppEvents::ApplicationLifecycleDelegate final : public Engine::PlatformObject {
 public:
  explicit ApplicationLifecycleDelegate(std::weak_ptr<HandOff> handOff) : _handOff(std::move(handOff)) {}

  Engine::PlatformValue Call(std::string_view method, const Engine::PlatformArguments&) override {
    // The phone may keep this listener longer than the component lives; once the hand-off is gone,
    // its calls do nothing.
    const auto handOff = _handOff.lock();
    if (!handOff) return {};
    if (method == "onActivityPaused") {
      handOff->Append(&AndroidAppEvents::TriggerWillGoBackground);
    } else if (method == "onActivityStopped") {
      _wasStopped = true;
    } else if (method == "onActivityResumed") {
      // The flag is read and reset here and travels inside the task, because it may have changed
      // again when the task runs. Paused, resumed gives false; paused, stopped, resumed gives
      // true.
      const bool wasStopped = std::exchange(_wasStopped, false);
      handOff->Append([wasStopped](AndroidAppEvents& events) { events.OnActivityResumed(wasStopped); });
    }
    return {};
  }

 private:
  std::weak_ptr<HandOff> _handOff;
  bool _wasStopped = false;
};

class AndroidAppEvents::MemoryTrimListener final : public Engine::PlatformObject {
 public:
  explicit MemoryTrimListener(std::weak_ptr<HandOff> handOff) : _handOff(std::move(handOff)) {}

  Engine::PlatformValue Call(std::string_view method, const Engine::PlatformArguments& arguments) override {
    const auto handOff = _handOff.lock();
    if (handOff && method == "onTrimMemory" && Engine::Take<int>(arguments, 0) == _levelMemoryComplete)
      handOff->Append(&AndroidAppEvents::TriggerMemoryWarning);
    return {};
  }

 private:
  std::weak_ptr<HandOff> _handOff;
  // Read once from the phone's own class. Trim reports with another level are ignored.
  const int _levelMemoryComplete = Engine::As<int>(
      Engine::GetPlatformClass("android.content.ComponentCallbacks2").GetField("TRIM_MEMORY_COMPLETE"));
};

AndroidAppEvents::AndroidAppEvents() : _dispatched(std::make_shared<HandOff>()) {}

void AndroidAppEvents::OnWake() {
  BaseAppEvents::OnWake();
  CurrentApplication()->Call("registerActivityLifecycleCallbacks",
                             {Engine::Make<ApplicationLifecycleDelegate>(_dispatched)});
  CurrentActivity()->Call("registerComponentCallbacks", {Engine::Make<MemoryTrimListener>(_dispatched)});
}

void AndroidAppEvents::OnStart() {
  // Queued instead of called, so that listeners added before the next `DispatchPending` still hear
  // of the source.
  DispatchMainThread(&AndroidAppEvents::AnnounceSource);
}

void AndroidAppEvents::DispatchMainThread(Task task) {
  _dispatched->Append(std::move(task));
}

void AndroidAppEvents::DispatchPending() {
  for (const Task& task : _dispatched->Take()) Engine::Guarded("an app event", [&] { task(*this); });
}

void AndroidAppEvents::UpdateSource() {
  SetSource(AppSource(Engine::As<std::string>(CurrentActivity()->Call("collectApplicationSource", {}))));
}

void AndroidAppEvents::AnnounceSource() {
  UpdateSource();
  OnOpenedFromSource();
}

void AndroidAppEvents::OnActivityResumed(bool wasStopped) {
  // Without a stop the app was merely covered, and the source stays as it was. After a stop, the
  // background listeners run before the source is renewed, so `GetSource` still gives them the
  // earlier link.
  if (!wasStopped) return WasCovered();
  TriggerWasOnBackground();
  AnnounceSource();
}

// ---- iOS ----

void IosAppEvents::OnWake() {
  BaseAppEvents::OnWake();
  // From here on `GetSource` gives an empty source instead of null, even if the plugin reports no
  // link.
  ClearAppSource();
  // `OnStart` passes this name to the plugin, so it has to be set before.
  GetObject()->SetName(ObjectName);
  if (!GetObject()->GetParent()) Engine::World::Get().GetScenes().Keep(*GetObject());
}

void IosAppEvents::OnStart() {
  // The plugin holds its messages back until the services have had a chance to listen.
  Base::IosPlugin::Call("QWEngineAppEvents_Init", {GetObject()->GetName()});
  Base::IosPlugin::Call("QWEngineAppEvents_Flush");
}

void IosAppEvents::NotifyStatus(const std::string& message) {
  const std::optional<Status> status = Engine::FindEnum<Status>(message, true);
  if (!status) throw Engine::ArgumentError("There is no app status \"" + message + "\"");
  switch (*status) {
    case Status::ACTIVE:
      OnActive();
      break;
    case Status::WILLGOBACKGROUND:
      TriggerWillGoBackground();
      break;
    case Status::WILLGOFOREGROUND:
      // Drops the link of the previous opening. A new one has to arrive as `UPDATEDSOURCE` before
      // `ACTIVE` to be announced with this return.
      ClearAppSource();
      break;
    case Status::MEMORYWARNING:
      TriggerMemoryWarning();
      break;
    case Status::UPDATEDSOURCE:
      SetSource(AppSource(Engine::Preferences::Get().GetText(SourceApplicationKey)));
      break;
    case Status::FIRSTBOOT:
    case Status::BACKGROUND:
      break;
  }
  // Comes after the switch, because `OnActive` still needs the status before this one.
  UpdateStatus(*status);
}

// The first `ACTIVE` announces the source. `WILLGOBACKGROUND`, `BACKGROUND`, `WILLGOFOREGROUND`,
// `ACTIVE` is a real return, while `WILLGOBACKGROUND`, `ACTIVE` means that the app was just
// covered.
void IosAppEvents::OnActive() {
  if (_previousStatus == Status::FIRSTBOOT) {
    CheckApplicationSource();
  } else if (_previousStatus == Status::WILLGOFOREGROUND) {
    TriggerWasOnBackground();
    CheckApplicationSource();
  } else if (_previousStatus == Status::WILLGOBACKGROUND) {
    WasCovered();
  }
}

void IosAppEvents::UpdateStatus(Status status) {
  if (status != Status::MEMORYWARNING && status != Status::UPDATEDSOURCE) _previousStatus = status;
}

// ---- any other platform ----

void EngineAppEvents::OnWake() {
  BaseAppEvents::OnWake();
  SetSource(AppSource("type=engine"));
}

void EngineAppEvents::OnFocus(bool hasFocus) {
  if (hasFocus) WasCovered();
}

void EngineAppEvents::OnPause(bool isPaused) {
  if (isPaused) return TriggerWillGoBackground();
  TriggerWasOnBackground();
  AnnounceSourceOnce();
}

void EngineAppEvents::AnnounceSourceOnce() {
  if (!std::exchange(_openedFromSource, true)) OnOpenedFromSource();
}

}  // namespace Quarrow::AppEvents
