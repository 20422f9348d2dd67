/*
 * Evaluates eases by number and curves given as points. The table and the named functions all lead
 * to `Evaluate`, which passes the engine's eases on and computes the extra one itself.
 */
#include "framework/core/toolkit/Easing.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/tween/Curve.h"

namespace Quarrow::Utils::Easing {
namespace {

// The index is the enum's number, so the numbers must have no gaps and `OutKorvaxBounce` must stay
// the last.
constexpr auto kFunctions = []<int... Types>(std::integer_sequence<int, Types...>) {
  return std::array<Function, sizeof...(Types)>{&Along<static_cast<EaseType>(Types)>...};
}
(std::make_integer_sequence<int, static_cast<int>(EaseType::OutKorvaxBounce) + 1>());

// The cast in `Evaluate` relies on equal numbering; this checks its last shared number.
static_assert(static_cast<int>(EaseType::InOutBounce) == static_cast<int>(Engine::Ease::InOutBounce));

}  // namespace

float Evaluate(EaseType type, float t, float b, float c, float d) {
  const float share = d > 0 ? t / d : 1;
  if (type == EaseType::InElastic) {
    // Only this one takes a time near an end for that end.
    constexpr float kNear = 0.0001f;
    if (std::abs(t) <= kNear) return b;
    if (std::abs(share - 1) <= kNear) return b + c;
  }
  if (type != EaseType::OutKorvaxBounce)
    return b + c * Engine::Extrapolate(static_cast<Engine::Ease>(type), share);
  // Shares of 0, 0.5 and 1 give 0, 1.5 and 1.
  const float back = share - 1;
  return b + c * (back * back * (6 * back + 5) + 1);
}

Function ToFunction(EaseType type) {
  // A negative number turns into a huge index and gives null too.
  const auto index = static_cast<std::size_t>(type);
  return index < kFunctions.size() ? kFunctions[index] : nullptr;
}

float Custom(float t, float d, const std::vector<EasePoint>& timeValues) {
  if (timeValues.empty()) return 0;
  const float share = t / d;
  // Finds the last point at or before the share. Past the final point both ends are the same, and
  // its y is the result.
  std::size_t i = timeValues.size() - 1;
  while (i > 0 && !(timeValues[i].x <= share)) i--;
  const EasePoint& from = timeValues[i];
  const EasePoint& to = timeValues[std::min(i + 1, timeValues.size() - 1)];
  if (std::abs(to.x - from.x) < 0.00001f) return to.y;
  return from.y + (to.y - from.y) * ((share - from.x) / (to.x - from.x));
}

void InvertCustom(std::vector<EasePoint>& easeCustom) {
  // Mirroring reverses the order of x, which `Custom` needs ascending, hence the sort.
  for (EasePoint& point : easeCustom) point = {1 - point.x, 1 - point.y};
  std::stable_sort(easeCustom.begin(), easeCustom.end(),
                   [](const EasePoint& a, const EasePoint& b) { return a.x < b.x; });
}

}  // namespace Quarrow::Utils::Easing
