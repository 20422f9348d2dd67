#pragma once

#include <atomic>
#include <functional>
#include <thread>
#include <vector>

namespace Game::DeterministicBattle::Scripted {

/// Calls `play` with each number from `first` on, on all cores at once, and returns after the last one.
inline void InParallel(int first, int count, const std::function<void(int)>& play) {
  std::atomic<int> next = first;
  std::vector<std::jthread> threads;
  for (unsigned i = 0; i < std::max(std::thread::hardware_concurrency(), 1u); ++i) {
    threads.emplace_back([&] {
      for (int number; (number = next++) < first + count;) play(number);
    });
  }
}

}  // namespace Game::DeterministicBattle::Scripted
