#pragma once

#include <functional>

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"
#include "framework/core/collections/PriorityQueue.h"
#include "framework/core/scheduling/ICoroutineRunner.h"

namespace Quarrow::Utils {

/// Counts routines that run side by side.
class CoroutineRunData {
 public:
  void AddCoroutine() {
    _runningCoroutines++;
    _started = true;
  }
  void RemoveCoroutine() { _runningCoroutines--; }
  /// Not before one has begun.
  bool IsEnded() const { return _started && _runningCoroutines == 0; }
  bool IsStarted() const { return _started; }

 private:
  int _runningCoroutines = 0;
  bool _started = false;
};

/// Runs what `routine` makes and counts it from its first step to its end, however it ends.
Engine::Routine RunCoroutine(std::function<Engine::Routine()> routine,
                             std::shared_ptr<CoroutineRunData> data);

/// Routines that run on demand, the greatest priority first: those of one priority together, and those of the
/// next once they have all ended. A run empties nothing.
template <class T>
class PriorityCoroutineActionOf : public PriorityQueue<T, Engine::Callback<Engine::Routine()>>,
                                  public Engine::Watched {
  using Base = PriorityQueue<T, Engine::Callback<Engine::Routine()>>;

 public:
  using LevelListener = Engine::Callback<Engine::Routine(T)>;

  explicit PriorityCoroutineActionOf(ICoroutineRunner* runner) : _runner(runner) {}
  /// A copy has the same routines and runner, and no level listeners.
  PriorityCoroutineActionOf(const PriorityCoroutineActionOf& other)
      : Base(other), Watched(), _runner(other._runner) {}
  PriorityCoroutineActionOf& operator=(const PriorityCoroutineActionOf&) = delete;

  using Base::Remove;
  void Add(T priority, Engine::Callback<Engine::Routine()> routine) {
    this->RemoveWhere([](const auto& other) { return !other; });
    Base::Add(std::move(priority), std::move(routine));
  }

  /// Level listeners make a routine for each priority that ever had one; it counts among those of that
  /// priority.
  void Add(LevelListener listener) {
    std::erase_if(_defaultPriorityAction, [](const LevelListener& other) { return !other; });
    _defaultPriorityAction.push_back(std::move(listener));
  }
  void Remove(const LevelListener& listener) {
    auto& all = _defaultPriorityAction;
    const auto last = std::find(all.rbegin(), all.rend(), listener);
    if (last != all.rend()) all.erase(std::next(last).base());
  }

  void Run() { _runner->StartCoroutine(RunCoroutines(this)); }

 private:
  static Engine::Routine RunCoroutines(Engine::Ref<PriorityCoroutineActionOf> self) {
    const auto queues = self->_queues;
    const Engine::Ref<ICoroutineRunner> runner = self->_runner;
    const auto data = std::make_shared<CoroutineRunData>();
    for (const auto& [priority, queue] : queues) {
      if (!self) co_return;
      const auto listeners = self->_defaultPriorityAction;
      for (const LevelListener& listener : listeners) {
        runner->StartCoroutine(RunCoroutine([listener, level = priority] { return listener(level); }, data));
      }
      for (const auto& routine : queue) runner->StartCoroutine(RunCoroutine(routine, data));
      while (data->IsStarted() && !data->IsEnded()) co_yield Engine::NextFrame{};
    }
  }

  Engine::Ref<ICoroutineRunner> _runner;
  std::vector<LevelListener> _defaultPriorityAction;
};

using PriorityCoroutineAction = PriorityCoroutineActionOf<int>;

}  // namespace Quarrow::Utils
