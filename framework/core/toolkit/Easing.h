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

float Evaluate(EaseType type, float t, float b, float c, float d);
template <EaseType Type>
float Along(float t, float b, float c, float d) {
  return Evaluate(Type, t, b, c, d);
}

inline constexpr Function Linear = Along<EaseType::Linear>;
inline constexpr Function InSine = Along<EaseType::InSine>;
inline constexpr Function OutSine = Along<EaseType::OutSine>;
inline constexpr Function InOutSine = Along<EaseType::InOutSine>;
inline constexpr Function InQuad = Along<EaseType::InQuad>;
inline constexpr Function OutQuad = Along<EaseType::OutQuad>;
inline constexpr Function InOutQuad = Along<EaseType::InOutQuad>;
inline constexpr Function InCubic = Along<EaseType::InCubic>;
inline constexpr Function OutCubic = Along<EaseType::OutCubic>;
inline constexpr Function InOutCubic = Along<EaseType::InOutCubic>;
inline constexpr Function InQuart = Along<EaseType::InQuart>;
inline constexpr Function OutQuart = Along<EaseType::OutQuart>;
inline constexpr Function InOutQuart = Along<EaseType::InOutQuart>;
inline constexpr Function InQuint = Along<EaseType::InQuint>;
inline constexpr Function OutQuint = Along<EaseType::OutQuint>;
inline constexpr Function InOutQuint = Along<EaseType::InOutQuint>;
inline constexpr Function InExpo = Along<EaseType::InExpo>;
inline constexpr Function OutExpo = Along<EaseType::OutExpo>;
inline constexpr Function InOutExpo = Along<EaseType::InOutExpo>;
inline constexpr Function InCirc = Along<EaseType::InCirc>;
inline constexpr Function OutCirc = Along<EaseType::OutCirc>;
inline constexpr Function InOutCirc = Along<EaseType::InOutCirc>;
inline constexpr Function InElastic = Along<EaseType::InElastic>;
inline constexpr Function OutElastic = Along<EaseType::OutElastic>;
inline constexpr Function InOutElastic = Along<EaseType::InOutElastic>;
inline constexpr Function InBack = Along<EaseType::InBack>;
inline constexpr Function OutBack = Along<EaseType::OutBack>;
inline constexpr Function InOutBack = Along<EaseType::InOutBack>;
inline constexpr Function InBounce = Along<EaseType::InBounce>;
inline constexpr Function OutBounce = Along<EaseType::OutBounce>;
inline constexpr Function InOutBounce = Along<EaseType::InOutBounce>;
inline constexpr Function OutKorvaxBounce = Along<EaseType::OutKorvaxBounce>;

/// The curve of that name; null for a value without one.
Function ToFunction(EaseType type);

/// The value of the lines through the points, which are in order of x. No points give 0.
float Custom(float t, float d, const std::vector<EasePoint>& timeValues);
/// Turns a curve so that it runs backwards.
void InvertCustom(std::vector<EasePoint>& easeCustom);

}  // namespace Easing
}  // namespace Quarrow::Utils
