#pragma once

#include <type_traits>

#include "framework/core/math/CryptographyUtils.h"
#include "game/battle/sim/Forward.h"

namespace Game::DeterministicBattle {

/// Folds values into a hash that is the same on every machine; the order counts.
class StateHash {
 public:
  template <class... Values>
  explicit StateHash(const Values&... values) {
    Add(values...);
  }

  template <class... Values>
  StateHash& Add(const Values&... values) {
    ((_hash = Quarrow::Utils::CryptographyUtils::HashCombine(_hash, Of(values))), ...);
    return *this;
  }
  operator std::int32_t() const { return _hash; }

 private:
  template <class T>
  static std::int32_t Of(const T& value) {
    if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
      return static_cast<std::int32_t>(value);
    } else {
      return value.GetHashCode();
    }
  }

  std::int32_t _hash = 0;
};

}  // namespace Game::DeterministicBattle
