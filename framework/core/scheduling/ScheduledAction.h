#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"
#include "framework/core/IDisposable.h"
#include "framework/core/scheduling/IUpdateScheduler.h"

namespace Quarrow::Utils {

/// An action that the scheduler repeats, in unscaled game time, from `Start` to `Stop`.
class ScheduledAction : public IUpdateable, public virtual IDisposable, public Engine::Watched {
 public:
  ScheduledAction(IUpdateScheduler* scheduler, Engine::Callback<void()> action);

  /// Every `interval` seconds; every frame when that is 0 or less. Starts anew when it was started.
  void Start(float interval);
  void Stop();
  /// Ends it for good, and at once. The action itself may do so.
  void Dispose() override;

  bool IsStarted() const { return _started; }
  bool WasDisposed() const { return _disposed; }

  void Update() override;

 private:
  Engine::Callback<void()> _action;
  Engine::Ref<IUpdateScheduler> _scheduler;
  bool _started = false;
  bool _disposed = false;
};

}  // namespace Quarrow::Utils
