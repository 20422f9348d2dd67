#pragma once

#include <vector>

#include "engine/core/Enums.h"

namespace Quarrow::Utils {

/// The engine's eases under the same numbers, and one more.
enum class EaseType : int {
  Linear = 0,
  InSine = 1,
  OutSine = 2,
  InOutSine = 3,
  InQuad = 4,
  OutQuad = 5,
  InOutQuad = 6,
  InCubic = 7,
  OutCubic = 8,
  InOutCubic = 9,
  InQuart = 10,
  OutQuart = 11,
  InOutQuart = 12,
  InQuint = 13,
  OutQuint = 14,
  InOutQuint = 15,
  InExpo = 16,
  OutExpo = 17,
  InOutExpo = 18,
  InCirc = 19,
  OutCirc = 20,
  InOutCirc = 21,
  InElastic = 22,
  OutElastic = 23,
  InOutElastic = 24,
  InBack = 25,
  OutBack = 26,
  InOutBack = 27,
  InBounce = 28,
  OutBounce = 29,
  InOutBounce = 30,
  /// Shoots half the way past the end and settles without bouncing.
  OutKorvaxBounce = 31
};
BOOST_DESCRIBE_ENUM(EaseType, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic,
                    OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint,
                    InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic,
                    InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce,
                    OutKorvaxBounce)

/// A point of a curve drawn by hand: the share of the time that has passed, and the value then.
struct EasePoint {
  float x = 0;
  float y = 0;
};
BOOST_DESCRIBE_STRUCT(EasePoint, (), (x, y))

namespace Easing {

/// A way from `b` to `b + c`. The time `t` runs from 0 to `d`; without a duration it has ended.
using Function = float (*)(float t, float b, float c, float d);

/// The curve of that name; null for a value without one.
Function ToFunction(EaseType type);

/// The value of the lines through the points, which are in order of x. No points give 0.
float Custom(float t, float d, const std::vector<EasePoint>& timeValues);
/// Turns a curve so that it runs backwards.
void InvertCustom(std::vector<EasePoint>& easeCustom);

}  // namespace Easing
}  // namespace Quarrow::Utils
