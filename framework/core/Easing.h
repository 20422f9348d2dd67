#pragma once

#include <vector>

#include "engine/core/Enums.h"

namespace Quarrow::Utils {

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

/// Curves from a start value `b` to `b + c`. The time `t` runs from 0 to `d`.
namespace Easing {

using Function = float (*)(float t, float b, float c, float d);

/// The curve of that name; null for a value without one.
Function ToFunction(EaseType type);

float Linear(float t, float b, float c, float d);
float InSine(float t, float b, float c, float d);
float OutSine(float t, float b, float c, float d);
float InOutSine(float t, float b, float c, float d);
float InQuad(float t, float b, float c, float d);
float OutQuad(float t, float b, float c, float d);
float InOutQuad(float t, float b, float c, float d);
float InCubic(float t, float b, float c, float d);
float OutCubic(float t, float b, float c, float d);
float InOutCubic(float t, float b, float c, float d);
float InQuart(float t, float b, float c, float d);
float OutQuart(float t, float b, float c, float d);
float InOutQuart(float t, float b, float c, float d);
float InQuint(float t, float b, float c, float d);
float OutQuint(float t, float b, float c, float d);
float InOutQuint(float t, float b, float c, float d);
float InExpo(float t, float b, float c, float d);
float OutExpo(float t, float b, float c, float d);
float InOutExpo(float t, float b, float c, float d);
float InCirc(float t, float b, float c, float d);
float OutCirc(float t, float b, float c, float d);
float InOutCirc(float t, float b, float c, float d);
float InElastic(float t, float b, float c, float d);
float OutElastic(float t, float b, float c, float d);
float InOutElastic(float t, float b, float c, float d);
float InBack(float t, float b, float c, float d);
float OutBack(float t, float b, float c, float d);
float InOutBack(float t, float b, float c, float d);
float InBounce(float t, float b, float c, float d);
float OutBounce(float t, float b, float c, float d);
float InOutBounce(float t, float b, float c, float d);
/// Shoots half the way past the end and settles without bouncing.
float OutKorvaxBounce(float t, float b, float c, float d);

/// The value of the lines through the points, which are in order of x. No points give 0.
float Custom(float t, float d, const std::vector<EasePoint>& timeValues);
/// Turns a curve so that it runs backwards.
void InvertCustom(std::vector<EasePoint>& easeCustom);

}  // namespace Easing
}  // namespace Quarrow::Utils
