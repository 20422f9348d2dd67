#pragma once

#include <vector>

#include "engine/core/Ref.h"

namespace KT {

/// Remembers the components of one class in the order of their waking, for those of which the newest serves
/// everybody. When it goes, the one before serves again.
template <class T>
class Newest {
 public:
  static T* Get() {
    while (!s_all.empty() && !s_all.back()) s_all.pop_back();
    return s_all.empty() ? nullptr : s_all.back().Get();
  }

  static void Add(T* component) {
    std::erase(s_all, Engine::Ref<T>());
    s_all.emplace_back(component);
  }

 private:
  static inline std::vector<Engine::Ref<T>> s_all;
};

}  // namespace KT
