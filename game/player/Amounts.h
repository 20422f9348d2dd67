#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

/// Arithmetic on what a player owns. An amount stops at the largest number instead of turning negative.
namespace KT::Model::User::Amounts {

inline constexpr int kMax = std::numeric_limits<int>::max();
inline constexpr int kMin = std::numeric_limits<int>::min();

constexpr int Add(std::int64_t a, std::int64_t b) {
  return static_cast<int>(std::clamp<std::int64_t>(a + b, kMin, kMax));
}

constexpr int Subtract(std::int64_t a, std::int64_t b) {
  return Add(a, -b);
}

/// For lifetime counters and times, which a saved player may bring at any size.
constexpr std::int64_t AddLong(std::int64_t a, std::int64_t b) {
  using Limits = std::numeric_limits<std::int64_t>;
  return b >= 0 ? std::min(a, Limits::max() - b) + b : std::max(a, Limits::min() - b) + b;
}

/// Cuts the fraction off. What is not a number gives 0.
constexpr int Truncate(float amount) {
  if (amount != amount) return 0;
  return static_cast<int>(std::clamp<double>(amount, kMin, kMax));
}

}  // namespace KT::Model::User::Amounts
