#include "framework/core/scheduling/StepCallback.h"

namespace Quarrow::Utils {

Engine::Callback<void()> StepCallbackBuilder::Add() {
  if (_ready) throw Engine::InvalidOperationError("Add called after Ready");
  _stepCallback->SetCount(_stepCallback->GetCount() + 1);
  return {_stepCallback.get(), [shared = _stepCallback] { shared->DoStep(); }};
}

void StepCallbackBuilder::Ready() {
  _ready = true;
  const auto shared = _stepCallback;  // the callback may end the builder
  shared->DoStep();
}

}  // namespace Quarrow::Utils
