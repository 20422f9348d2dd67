#pragma once

#include <functional>
#include <memory>

#include "framework/services/appevents/BaseAppEvents.h"

namespace Quarrow::AppEvents {

/// Android reports on a thread of its own. Its reports wait in a hand-off, which runs at the end of each
/// frame and inside the engine's report of a pause, since no frame follows that.
class AndroidAppEvents final : public BaseAppEvents {
 public:
  using Task = std::function<void(AndroidAppEvents&)>;

  AndroidAppEvents();

  /// Callable from any thread.
  void DispatchMainThread(Task task);
  /// Runs what waits, in the order of arrival. What a task throws is logged, and the next one runs.
  void DispatchPending();
  /// Asks the activity how the app was opened.
  void UpdateSource();

 private:
  class HandOff;
  class ApplicationLifecycleDelegate;
  class MemoryTrimListener;

  void OnWake() override;
  void OnStart() override;
  void OnLateFrame() override { DispatchPending(); }
  void OnPause(bool) override { DispatchPending(); }
  void OnActivityResumed(bool wasStopped);
  void AnnounceSource();

  /// All that is shared with the phone's listeners, which live as long as the process.
  std::shared_ptr<HandOff> _dispatched;
};

/// Follows the status messages of the plugin on an iPhone.
class IosAppEvents final : public BaseAppEvents {
 public:
  enum class Status : int {
    FIRSTBOOT,
    ACTIVE,
    BACKGROUND,
    WILLGOBACKGROUND,
    WILLGOFOREGROUND,
    MEMORYWARNING,
    UPDATEDSOURCE
  };
  BOOST_DESCRIBE_NESTED_ENUM(Status, FIRSTBOOT, ACTIVE, BACKGROUND, WILLGOBACKGROUND, WILLGOFOREGROUND,
                             MEMORYWARNING, UPDATEDSOURCE)

  static constexpr const char* ObjectName = "Quarrow.AppEvents.IosAppEvents";
  /// The preference in which the plugin leaves the opening link.
  static constexpr const char* SourceApplicationKey = "SourceApplicationKey";

  /// Takes the name of a status in any case, and throws for another text.
  void NotifyStatus(const std::string& message);
  void CheckApplicationSource() { OnOpenedFromSource(); }
  void ClearAppSource() { SetSource({}); }
  /// A memory warning and a new source are momentary, and are not recorded.
  void UpdateStatus(Status status);

 private:
  void OnWake() override;
  void OnStart() override;
  void OnActive();

  Status _previousStatus = Status::FIRSTBOOT;

  BOOST_DESCRIBE_CLASS(IosAppEvents, (), (NotifyStatus), (), ())
};

/// Goes by the engine's own reports of focus and pause.
class EngineAppEvents final : public BaseAppEvents {
 private:
  void OnWake() override;
  void OnStart() override { AnnounceSourceOnce(); }
  void OnFocus(bool hasFocus) override;
  void OnPause(bool isPaused) override;
  void AnnounceSourceOnce();

  bool _openedFromSource = false;
};

}  // namespace Quarrow::AppEvents
