#pragma once

#include <functional>
#include <future>
#include <memory>

/// A few threads for long computations. What runs there touches nothing but its own values.
namespace Engine::Workers {

/// They begin in the order they were asked for. At the end of the program those that still wait are dropped.
void Run(std::function<void()> work);

template <class Work>
auto Compute(Work work) -> std::future<decltype(work())> {
  const auto task = std::make_shared<std::packaged_task<decltype(work())()>>(std::move(work));
  Run([task] { (*task)(); });
  return task->get_future();
}

}  // namespace Engine::Workers
