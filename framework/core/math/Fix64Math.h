/*
 * Small helpers on `Fix64` for limits and degrees, also reachable as `KT::Fix64Math`.
 */
#pragma once

#include "framework/core/math/Fix64.h"

namespace KT::Utils {

class Fix64Matrix;

namespace Fix64Math {

inline constexpr Fix64 Pi = Fix64::Pi;
// Rounded to one raw step, an error that `Deg2Rad` multiplies: 180 degrees come out 76 raw steps
// above `Pi`.
inline constexpr Fix64 Deg2RadFactor = Pi / 180;
inline constexpr Fix64 PiOver2 = Fix64::PiOver2;
inline constexpr Fix64 Epsilon = Fix64::One / 1000;

constexpr Fix64 Deg2Rad(Fix64 angle) {
  return Deg2RadFactor * angle;
}

constexpr Fix64 Min(Fix64 val1, Fix64 val2) {
  return val1 < val2 ? val1 : val2;
}
constexpr Fix64 Max(Fix64 val1, Fix64 val2) {
  return val1 > val2 ? val1 : val2;
}
constexpr Fix64 Max(Fix64 val1, Fix64 val2, Fix64 val3) {
  return Max(Max(val1, val2), val3);
}
/// `min` wins where the limits cross.
constexpr Fix64 Clamp(Fix64 value, Fix64 min, Fix64 max) {
  // Clamp(5, 8, 3) gets 3 from `Min`, then 8 from `Max`.
  return Max(min, Min(value, max));
}

/// The magnitude of every element.
void Absolute(const Fix64Matrix& matrix, Fix64Matrix& result);

}  // namespace Fix64Math
}  // namespace KT::Utils

namespace KT {
namespace Fix64Math = Utils::Fix64Math;
}
