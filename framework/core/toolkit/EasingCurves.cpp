/*
 * Computes eased values from one slow-start shape per family. `GetShare` picks the family and the
 * form from the enum's number, and `applyEasingCurve` stretches the result between two values;
 * `clerp` and `punch` stand apart from this.
 */
#include "framework/core/toolkit/EasingCurves.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Quarrow::Animation::EasingCurves {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kOvershoot = 1.70158f;
constexpr float kPeriod = 0.3f;

// Each family by its slow start; the two other forms are mirror images of that.
using Shape = float (*)(float);

template <int kExponent>
float Power(float t) {
  return std::pow(t, static_cast<float>(kExponent));
}
float Sine(float t) {
  return 1 - std::cos(t * kPi / 2);
}
float Expo(float t) {
  return std::exp2(10 * (t - 1));
}
float Circ(float t) {
  return 1 - std::sqrt(std::max(0.f, 1 - t * t));
}
float Overshoot(float t, float amount) {
  // Ends at 1 for any amount, but is negative while t is below amount / (amount + 1), about 0.63
  // for `kOvershoot`.
  return t * t * ((amount + 1) * t - amount);
}
float Back(float t) {
  return Overshoot(t, kOvershoot);
}
float FarBack(float t) {
  return Overshoot(t, kOvershoot * 1.525f);
}
float Elastic(float t) {
  // The formula is not exactly 0 at the start, so the ends are set.
  if (t == 0 || t == 1) return t;
  return -Expo(t) * std::sin((t - 1 - kPeriod / 4) * 2 * kPi / kPeriod);
}
float Bounce(float t) {
  // Time runs backwards here: t = 1 gives 0 and the full height, t = 0 gives 2.75, where the last
  // arc reaches 0.
  const float fallen = (1 - t) * 2.75f;
  const auto arc = [fallen](float middle, float top) { return 1 - top - Power<2>(fallen - middle); };
  if (fallen < 1) return arc(0, 0);
  if (fallen < 2) return arc(1.5f, 0.75f);
  if (fallen < 2.5f) return arc(2.25f, 0.9375f);
  return arc(2.625f, 0.984375f);
}

float Spring(float t) {
  // Beyond 1 the power below would have a negative base and give NaN.
  t = std::clamp(t, 0.f, 1.f);
  return (std::sin(t * kPi * (0.2f + 2.5f * Power<3>(t))) * std::pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t));
}

float GetShare(float t, EaseType type) {
  constexpr Shape kFamilies[] = {Power<2>, Power<3>, Power<4>, Power<5>, Sine,
                                 Expo,     Circ,     Bounce,   Back,     Elastic};
  // `spring` and `linear` belong to no family, and unknown numbers must not reach the table.
  if (type == EaseType::spring) return Spring(t);
  if (type == EaseType::linear || type < EaseType::easeInQuad || type > EaseType::easeInOutElastic)
    return std::clamp(t, 0.f, 1.f);

  // The families come in threes, with the two curves above in their midst.
  const int place = static_cast<int>(type) - (type > EaseType::spring ? 2 : 0);
  const Shape in = type == EaseType::easeInOutBack ? FarBack : kFamilies[place / 3];
  if (place % 3 == 0) return in(t);
  if (place % 3 == 1) return 1 - in(1 - t);
  // Two half-size copies meet at 0.5: with `Power<2>`, 0.25 gives 0.125 and 0.75 gives 0.875.
  return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

}  // namespace

float applyEasingCurve(float start, float end, float value, EaseType easeType) {
  return start + (end - start) * GetShare(value, easeType);
}

float clerp(float start, float end, float value) {
  float arc = end - start;
  // From 350 to 10 the arc of -340 becomes 20, so halfway is 360: the result is not brought back
  // into one turn. At most one turn is corrected.
  if (arc < -180) arc += 360;
  if (arc > 180) arc -= 360;
  return start + arc * value;
}

float punch(float amplitude, float value) {
  // The sine is not 0 at a value of 1, so the end is set to rest exactly.
  if (value == 0 || value == 1) return 0;
  return amplitude * std::exp2(-10 * value) * std::sin(value * 2 * kPi / kPeriod);
}

}  // namespace Quarrow::Animation::EasingCurves
