#include "engine/core/Routine.h"

namespace Engine {

bool Routine::Step() {
  while (!IsDone()) {
    promise_type& promise = _frame.promise();
    if (promise.IsInNested) {
      try {
        if (promise.Nested.Step()) return true;
      } catch (...) {
        promise.Failure = std::current_exception();
      }
      promise.Nested = Routine();
      promise.IsInNested = false;
      if (IsDone()) {
        if (promise.Failure) std::rethrow_exception(std::exchange(promise.Failure, nullptr));
        return false;
      }
    }
    _frame.resume();
    if (_frame.done()) {
      if (promise.Failure) std::rethrow_exception(std::exchange(promise.Failure, nullptr));
      return false;
    }
    if (!promise.IsInNested) return !IsDone();
  }
  return false;
}

void Routine::Stop() {
  if (!_frame) return;
  _frame.promise().IsStopped = true;
  _frame.promise().Nested.Stop();
}

bool Routine::IsDone() const {
  if (!_frame || _frame.done()) return true;
  const promise_type& promise = _frame.promise();
  return promise.IsStopped || (promise.Receiver && !promise.Receiver->IsAlive());
}

const Wait& Routine::Waiting() const {
  static const Wait nothing;
  if (IsDone()) return nothing;
  const promise_type& promise = _frame.promise();
  return promise.IsInNested ? promise.Nested.Waiting() : promise.Present;
}

}  // namespace Engine
