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
    }
    _frame.resume();
    if (_frame.done()) {
      if (promise.Failure) std::rethrow_exception(std::exchange(promise.Failure, nullptr));
      return false;
    }
    if (!promise.IsInNested) return true;
  }
  return false;
}

const Wait& Routine::Waiting() const {
  static const Wait nothing;
  if (IsDone()) return nothing;
  const promise_type& promise = _frame.promise();
  return promise.IsInNested ? promise.Nested.Waiting() : promise.Present;
}

}  // namespace Engine
