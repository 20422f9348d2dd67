#pragma once

#include <deque>
#include <string>
#include <type_traits>

#include "game/battle/sim/BattleStorage.h"
#include "game/battle/sim/Forward.h"

namespace Game::DeterministicBattle {

/// Lines that help to compare two runs of a battle: draws of random numbers and hits. They become text only
/// when somebody asks for it.
class BattleLog {
 public:
  class Value {
   public:
    Value() = default;
    Value(Fix64 number) : _raw(number.GetRawValue()), _isFix64(true) {}
    template <class T>
    requires std::is_integral_v<T> Value(T number) : _raw(static_cast<std::int64_t>(number)) {}
    std::string ToString() const;

   private:
    std::int64_t _raw = 0;
    bool _isFix64 = false;
  };

  explicit BattleLog(BattleStorage& storage) : _lines(storage.GetResource()) {}

  /// `format` is a literal with the places {0}, {1} and {2}.
  template <class... Values>
  void Add(const char* format, Values... values) {
    static_assert(sizeof...(values) <= 3);
    _lines.push_back({format, {Value(values)...}});
  }
  bool IsEmpty() const { return _lines.empty(); }
  /// Each line with its end.
  std::string ToString() const;
  void Clear() { _lines.clear(); }

 private:
  struct Line {
    const char* Format;
    Value Values[3];
  };
  std::pmr::deque<Line> _lines;
};

}  // namespace Game::DeterministicBattle
