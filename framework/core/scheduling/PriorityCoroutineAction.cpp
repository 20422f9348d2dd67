#include "framework/core/scheduling/PriorityCoroutineAction.h"

namespace Quarrow::Utils {

Engine::Routine RunCoroutine(std::function<Engine::Routine()> routine,
                             std::shared_ptr<CoroutineRunData> data) {
  struct Counted {
    explicit Counted(CoroutineRunData& data) : Data(data) { Data.AddCoroutine(); }
    ~Counted() { Data.RemoveCoroutine(); }
    CoroutineRunData& Data;
  };
  const Counted counted(*data);
  auto inner = routine();
  co_yield inner;
}

}  // namespace Quarrow::Utils
