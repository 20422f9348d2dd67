#include "framework/core/scheduling/ScheduledAction.h"

namespace Quarrow::Utils {

ScheduledAction::ScheduledAction(IUpdateScheduler* scheduler, Engine::Callback<void()> action)
    : _action(std::move(action)), _scheduler(scheduler) {}

void ScheduledAction::Start(float interval) {
  if (_started) Stop();
  _started = true;
  _scheduler->Add(this, UpdateableTimeMode::GameTimeUnscaled,
                  interval <= 0 ? IUpdateScheduler::EveryPass : interval);
}

void ScheduledAction::Stop() {
  _started = false;
  if (_scheduler) _scheduler->Remove(this);
}

void ScheduledAction::Dispose() {
  _disposed = true;
  if (_started) Stop();
  _action = {};
  _scheduler = {};
}

void ScheduledAction::Update() {
  _action();
}

}  // namespace Quarrow::Utils
