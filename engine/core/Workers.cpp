#include "engine/core/Workers.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace Engine::Workers {
namespace {

class Pool {
 public:
  Pool() {
    // The main thread and the driver need a processor as well.
    const unsigned count = std::clamp(std::thread::hardware_concurrency() / 2, 1u, 4u);
    for (unsigned i = 0; i < count; i++) _threads.emplace_back([this](std::stop_token stop) { Work(stop); });
  }

  void Add(std::function<void()> work) {
    {
      const std::lock_guard lock(_guard);
      _waiting.push_back(std::move(work));
    }
    _hasWork.notify_one();
  }

 private:
  void Work(std::stop_token stop) {
    while (true) {
      std::unique_lock lock(_guard);
      if (!_hasWork.wait(lock, stop, [this] { return !_waiting.empty(); }) || stop.stop_requested()) return;
      const std::function<void()> work = std::move(_waiting.front());
      _waiting.pop_front();
      lock.unlock();
      work();
    }
  }

  std::mutex _guard;
  std::condition_variable_any _hasWork;
  std::deque<std::function<void()>> _waiting;
  /// Last, so that they end before what they use.
  std::vector<std::jthread> _threads;
};

}  // namespace

void Run(std::function<void()> work) {
  static Pool pool;
  pool.Add(std::move(work));
}

}  // namespace Engine::Workers
