#pragma once

#include <cstdint>

#include "engine/core/Errors.h"
#include "framework/core/math/Fix64.h"

namespace Quarrow::Utils {

/// Random numbers that are the same on every machine for the same seed: those of battles and replays.
class XRandom {
 public:
  /// The generator itself. Its whole state is the last value.
  class LinearCongruentialEngine {
   public:
    static constexpr std::uint32_t Min = 0;
    static constexpr std::uint32_t Max = 2147483646;

    /// Seed 0 counts as 1.
    explicit constexpr LinearCongruentialEngine(std::uint32_t seed) : _previous(seed == 0 ? 1 : seed) {}

    constexpr std::uint32_t Next() {
      _previous = static_cast<std::uint32_t>(std::uint64_t{_previous} * 48271 % 2147483647);
      return _previous;
    }
    /// Takes two steps.
    constexpr std::int64_t Next64() {
      const std::int64_t high = Next();
      return high << 32 | Next();
    }

   private:
    std::uint32_t _previous;
  };

  explicit constexpr XRandom(std::uint32_t seed) : _lce(seed) {}
  /// A seed that differs every time, to be shared before the numbers are drawn.
  static std::uint32_t GenerateSeed();

  /// From 0 to 2147483645.
  constexpr std::uint32_t Next() { return Range(std::uint32_t{0}, LinearCongruentialEngine::Max); }

  // At least `min` and below `max`. Throws `ArgumentError` when they are equal.
  constexpr std::uint32_t Range(std::uint32_t min, std::uint32_t max) {
    return min + _lce.Next() % static_cast<std::uint32_t>(Span(max - min));
  }
  constexpr std::int32_t Range(std::int32_t min, std::int32_t max) {
    const auto span =
        static_cast<std::int32_t>(static_cast<std::uint32_t>(max) - static_cast<std::uint32_t>(min));
    const std::int64_t step = std::int64_t{_lce.Next()} % Span(span);
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(min) + static_cast<std::uint32_t>(step));
  }
  constexpr KT::Fix64 Range(KT::Fix64 min, KT::Fix64 max) {
    const std::int64_t span = KT::Fix64::FastSub(max, min).GetRawValue();
    const std::int64_t step = _lce.Next64() % Span(span);
    return KT::Fix64::FastAdd(min, KT::Fix64::FromRaw(step));
  }

 private:
  static constexpr std::int64_t Span(std::int64_t span) {
    if (span == 0) throw Engine::ArgumentError("A random number from an empty range");
    return span;
  }

  LinearCongruentialEngine _lce;
};

}  // namespace Quarrow::Utils
