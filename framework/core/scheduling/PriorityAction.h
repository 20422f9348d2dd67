#pragma once

#include "engine/core/Event.h"
#include "framework/core/collections/PriorityQueue.h"

namespace Quarrow::Utils {

/// Actions that run on demand, the greatest priority first. A run empties nothing: the same actions run again
/// next time.
template <class T>
class PriorityActionOf : public PriorityQueue<T, Engine::Callback<void()>> {
  using Base = PriorityQueue<T, Engine::Callback<void()>>;

 public:
  using LevelListener = Engine::Callback<void(T)>;

  PriorityActionOf() = default;
  /// A copy has the same actions and no level listeners.
  PriorityActionOf(const PriorityActionOf& other) : Base(other) {}
  PriorityActionOf& operator=(const PriorityActionOf&) = delete;

  using Base::Remove;
  void Add(T priority, Engine::Callback<void()> action) {
    this->RemoveWhere([](const Engine::Callback<void()>& other) { return !other; });
    Base::Add(std::move(priority), std::move(action));
  }

  /// Level listeners hear each priority that ever had an action, just before its actions run.
  void Add(LevelListener listener) { _defaultAction.Add(std::move(listener)); }
  void Remove(const LevelListener& listener) { _defaultAction.Remove(listener); }

  /// Runs the actions that are there now; what an action changes counts from the next run on. What an action
  /// throws ends the run and reaches the caller.
  void Run() const {
    const auto queues = this->_queues;
    for (const auto& [priority, queue] : queues) {
      _defaultAction(priority);
      for (const Engine::Callback<void()>& action : queue) action();
    }
  }

 private:
  Engine::Event<T> _defaultAction;
};

using PriorityAction = PriorityActionOf<int>;

}  // namespace Quarrow::Utils
