#pragma once

#include <algorithm>
#include <string_view>

#include "game/model/base/EntityDictionary.h"

namespace KT::Model::Game {

/// What cards do at each of their levels: rows with a `Behavior` and a `Level`.
template <class T>
class LevelRowDictionary : public Model::Base::EntityDictionary<T> {
 public:
  /// The first row of that behaviour and level, or null.
  const T* FindByBehaviorLevel(std::string_view behavior, int level) const {
    return this->Find([=](const T& row) { return row.Level == level && row.Behavior == behavior; });
  }
  /// 0 for a behaviour without rows.
  int FindMaxLevelByByBehavior(std::string_view behavior) const {
    int highest = 0;
    for (const T& row : *this) {
      if (row.Behavior == behavior) highest = std::max(highest, row.Level);
    }
    return highest;
  }
};

}  // namespace KT::Model::Game
