#pragma once

#include "engine/core/Callback.h"

namespace Quarrow::Utils {

/// Runs a callback at the last of so many steps.
class StepCallback : public Engine::Watched {
 public:
  StepCallback(int count, Engine::Callback<void()> callback)
      : _callback(std::move(callback)), _count(count) {}

  int GetCount() const { return _count; }
  void SetCount(int count) { _count = count; }
  /// Steps beyond the last run nothing.
  void DoStep() {
    if (--_count == 0) _callback();
  }

 private:
  Engine::Callback<void()> _callback;
  int _count;
};

/// Runs a callback once, after steps whose number is only known as they are begun: when each of them has been
/// called and `Ready` as well. The steps may outlive the builder.
class StepCallbackBuilder {
 public:
  explicit StepCallbackBuilder(Engine::Callback<void()> callback)
      : _stepCallback(std::make_shared<StepCallback>(1, std::move(callback))) {}

  /// One more step to wait for: call what it returns once.
  Engine::Callback<void()> Add();
  /// No more steps will be added.
  void Ready();

 private:
  std::shared_ptr<StepCallback> _stepCallback;
  bool _ready = false;
};

}  // namespace Quarrow::Utils
