#pragma once

#include <algorithm>
#include <cstdint>
#include <random>
#include <string>
#include <vector>

#include "engine/core/Errors.h"

namespace Server {

/// Chance for everything that is no secret. The same seed gives the same throws on every machine.
class Dice {
 public:
  explicit Dice(std::uint64_t seed) : _engine(seed) {}

  /// Both ends are possible.
  int Between(int least, int most) {
    return most <= least ? least
                         : least + static_cast<int>(_engine() % static_cast<unsigned>(most - least + 1));
  }

  /// Throws for an empty list.
  template <class T>
  const T& Pick(const std::vector<T>& items) {
    return Engine::At(items, Between(0, static_cast<int>(items.size()) - 1));
  }

  /// So many different items, or all of them.
  template <class T>
  std::vector<T> Draw(std::vector<T> items, int count) {
    const int size = static_cast<int>(items.size());
    count = std::clamp(count, 0, size);
    for (int i = 0; i < count; ++i) std::swap(Engine::At(items, i), Engine::At(items, Between(i, size - 1)));
    items.resize(static_cast<std::size_t>(count));
    return items;
  }

 private:
  std::mt19937_64 _engine;
};

}  // namespace Server
