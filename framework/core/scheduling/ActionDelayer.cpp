#include "framework/core/scheduling/ActionDelayer.h"

#include "framework/core/scheduling/ICoroutineRunner.h"

namespace Quarrow::Utils {

void ActionDelayer::FireActionWithDelay(Engine::Callback<void()> action, float seconds,
                                        bool timeScaleDependant) {
  Run(DelayedAction(std::move(action), seconds, timeScaleDependant));
}

Engine::Routine ActionDelayer::DelayedAction(Engine::Callback<void()> action, float seconds,
                                             bool timeScaleDependant) {
  if (timeScaleDependant) {
    co_yield Engine::Seconds{seconds};
  } else {
    co_yield CoroutineUtils::WaitForRealSeconds(seconds);
  }
  action();
}

}  // namespace Quarrow::Utils
