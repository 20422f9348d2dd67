/*
 * Computes the values of easing curves. `ToFunction` picks a named curve; each of these turns `t`
 * into a share of `d`, shapes it, and scales it by `c` on top of `b`. The InOut curves join two
 * half-size curves in the middle, while `Custom` follows straight lines between given points.
 * Nothing is kept between calls. `d` must not be 0, because the curves divide by it.
 */
#include "framework/core/Easing.h"

#include <algorithm>
#include <cmath>
#include <iterator>

// Penner's easing equations. Everything is single precision but the sines and powers.

namespace Quarrow::Utils::Easing {
namespace {

constexpr float _epsilon = 0.0001f;
constexpr float PI = 3.1415927f;
constexpr float kOvershoot = 1.70158f;

float Sin(float value) {
  return static_cast<float>(std::sin(static_cast<double>(value)));
}
float Cos(float value) {
  return static_cast<float>(std::cos(static_cast<double>(value)));
}
float PowerOf2(float exponent) {
  return static_cast<float>(std::exp2(static_cast<double>(exponent)));
}
bool IsEqual(float a, float b) {
  return std::abs(a - b) <= _epsilon;
}

/// Where a curve's second half stands: -1 at the middle and 0 at the end.
float FromEnd(float t, float d) {
  return t / d - 1;
}
/// The same for a curve of two halves, of which each takes 1.
float InHalves(float t, float d) {
  // Runs from 0 to 2, so the halves switch at 1, and taking 2 off gives a second half from -1 to
  // 0.
  return t / (d * 0.5f);
}

// A sine set back by a quarter period, so that it is -1 where `share` is 0; the elastic curves
// need this to meet their start, middle or end. With a period that is a multiple of `d`, the
// duration cancels out and the shape stays the same.
float Wave(float share, float d, float period) {
  return Sin((share * d - 0.25f * period) * (2 * PI) / period);
}

}  // namespace

Function ToFunction(EaseType type) {
  static constexpr Function kFunctions[] = {
      Linear,       InSine,     OutSine,   InOutSine, InQuad,     OutQuad,   InOutQuad,   InCubic,
      OutCubic,     InOutCubic, InQuart,   OutQuart,  InOutQuart, InQuint,   OutQuint,    InOutQuint,
      InExpo,       OutExpo,    InOutExpo, InCirc,    OutCirc,    InOutCirc, InElastic,   OutElastic,
      InOutElastic, InBack,     OutBack,   InOutBack, InBounce,   OutBounce, InOutBounce, OutKorvaxBounce};
  // The table follows the numbers of `EaseType`, so a new curve needs the same place in both. A
  // negative value becomes a huge index here and gets null as well.
  const auto index = static_cast<std::size_t>(type);
  return index < std::size(kFunctions) ? kFunctions[index] : nullptr;
}

float Linear(float t, float b, float c, float d) {
  const float u = t / d;
  return (b + c) * u + (1 - u) * b;
}

float InSine(float t, float b, float c, float d) {
  return c - c * Cos(t / d * PI * 0.5f) + b;
}
float OutSine(float t, float b, float c, float d) {
  return c * Sin(t / d * PI * 0.5f) + b;
}
float InOutSine(float t, float b, float c, float d) {
  return -0.5f * c * (Cos(PI * t / d) - 1) + b;
}

float InQuad(float t, float b, float c, float d) {
  const float u = t / d;
  return c * u * u + b;
}
float OutQuad(float t, float b, float c, float d) {
  const float u = t / d;
  return -c * u * (u - 2) + b;
}
float InOutQuad(float t, float b, float c, float d) {
  const float v = InHalves(t, d);
  return v < 1 ? 0.5f * c * v * v + b : -0.5f * c * ((v - 1) * (v - 3) - 1) + b;
}

float InCubic(float t, float b, float c, float d) {
  const float u = t / d;
  return c * u * u * u + b;
}
float OutCubic(float t, float b, float c, float d) {
  const float w = FromEnd(t, d);
  return c * (w * w * w + 1) + b;
}
float InOutCubic(float t, float b, float c, float d) {
  const float v = InHalves(t, d);
  const float w = v - 2;
  return v < 1 ? 0.5f * c * v * v * v + b : 0.5f * c * (w * w * w + 2) + b;
}

float InQuart(float t, float b, float c, float d) {
  const float u = t / d;
  return c * u * u * u * u + b;
}
float OutQuart(float t, float b, float c, float d) {
  const float w = FromEnd(t, d);
  return -c * (w * w * w * w - 1) + b;
}
float InOutQuart(float t, float b, float c, float d) {
  const float v = InHalves(t, d);
  const float w = v - 2;
  return v < 1 ? 0.5f * c * v * v * v * v + b : -0.5f * c * (w * w * w * w - 2) + b;
}

float InQuint(float t, float b, float c, float d) {
  const float u = t / d;
  return c * u * u * u * u * u + b;
}
float OutQuint(float t, float b, float c, float d) {
  const float w = FromEnd(t, d);
  return c * (w * w * w * w * w + 1) + b;
}
float InOutQuint(float t, float b, float c, float d) {
  const float v = InHalves(t, d);
  const float w = v - 2;
  return v < 1 ? 0.5f * c * v * v * v * v * v + b : 0.5f * c * (w * w * w * w * w + 2) + b;
}

float InExpo(float t, float b, float c, float d) {
  // The power never reaches 0: at the start it would still add 2^-10, about 0.001 of `c`, so `b`
  // is returned outright.
  return t == 0 ? b : c * PowerOf2(10 * FromEnd(t, d)) + b;
}
float OutExpo(float t, float b, float c, float d) {
  return t == d ? b + c : c * (1 - PowerOf2(-10 * (t / d))) + b;
}
float InOutExpo(float t, float b, float c, float d) {
  if (t == 0) return b;
  if (t == d) return b + c;
  const float v = InHalves(t, d);
  return v < 1 ? 0.5f * c * PowerOf2(10 * (v - 1)) + b : 0.5f * c * (2 - PowerOf2(-10 * (v - 1))) + b;
}

float InCirc(float t, float b, float c, float d) {
  const float u = t / d;
  return -c * (std::sqrt(1 - u * u) - 1) + b;
}
float OutCirc(float t, float b, float c, float d) {
  const float w = FromEnd(t, d);
  return c * std::sqrt(1 - w * w) + b;
}
float InOutCirc(float t, float b, float c, float d) {
  const float v = InHalves(t, d);
  const float w = v - 2;
  return v < 1 ? -0.5f * c * (std::sqrt(1 - v * v) - 1) + b : 0.5f * c * (std::sqrt(1 - w * w) + 1) + b;
}

float InElastic(float t, float b, float c, float d) {
  if (IsEqual(t, 0)) return b;
  if (IsEqual(t / d, 1)) return b + c;
  const float w = FromEnd(t, d);
  // At the end the wave is -1, which lands on `b + c`. Going back from there, the swing halves
  // with each tenth of the time.
  return b - c * PowerOf2(10 * w) * Wave(w, d, 0.3f * d);
}
float OutElastic(float t, float b, float c, float d) {
  if (t == 0) return b;
  const float u = t / d;
  if (u == 1) return b + c;
  return c * PowerOf2(-10 * u) * Wave(u, d, 0.3f * d) + c + b;
}
float InOutElastic(float t, float b, float c, float d) {
  if (t == 0) return b;
  const float v = InHalves(t, d);
  if (v == 2) return b + c;
  const float w = v - 1;
  const float k = Wave(w, d, d * 0.45000002f);
  return v < 1 ? b - 0.5f * c * PowerOf2(10 * w) * k : 0.5f * c * PowerOf2(-10 * w) * k + c + b;
}

float InBack(float t, float b, float c, float d) {
  const float u = t / d;
  // 2.70158 is `kOvershoot` + 1, which makes the bracket 1 at the end. Early on it is negative: at
  // `u` = 0.42 the value lies about 0.1 of `c` before `b`.
  return c * u * u * (2.70158f * u - kOvershoot) + b;
}
float OutBack(float t, float b, float c, float d) {
  const float w = FromEnd(t, d);
  return c * (w * w * (2.70158f * w + kOvershoot) + 1) + b;
}
float InOutBack(float t, float b, float c, float d) {
  constexpr float kWider = 2.5949094f;
  const float v = InHalves(t, d);
  const float w = v - 2;
  return v < 1 ? 0.5f * c * v * v * (3.5949094f * v - kWider) + b
               : 0.5f * c * (w * w * (3.5949094f * w + kWider) + 2) + b;
}

float InBounce(float t, float b, float c, float d) {
  return c - OutBounce(d - t, 0, c, d) + b;
}
float OutBounce(float t, float b, float c, float d) {
  struct Jump {
    float End, Middle, Height;
  };
  static constexpr Jump kJumps[] = {{0.36363637f, 0, 0},
                                    {0.72727275f, 0.54545456f, 0.75f},
                                    {0.90909094f, 0.8181818f, 0.9375f},
                                    {INFINITY, 0.95454544f, 0.984375f}};
  const float u = t / d;
  // The search leaves out the last jump and falls back on it, so there is a jump for whatever `u`
  // comes in.
  const Jump& jump =
      *std::find_if(kJumps, std::end(kJumps) - 1, [u](const Jump& one) { return u < one.End; });
  const float x = u - jump.Middle;
  // For `u` = 0.5 the second jump gives `x` = -0.0455, and 7.5625 * 0.00207 + 0.75 is about 0.766
  // of `c`.
  return c * (7.5625f * x * x + jump.Height) + b;
}
float InOutBounce(float t, float b, float c, float d) {
  return t < 0.5f * d ? 0.5f * InBounce(2 * t, 0, c, d) + b
                      : 0.5f * OutBounce(2 * t - d, 0, c, d) + 0.5f * c + b;
}

float OutKorvaxBounce(float t, float b, float c, float d) {
  const float w = FromEnd(t, d);
  // Passes the end value at a sixth of the time and peaks at `w` = -5/9 with about 1.51 times `c`.
  return c * (w * w * (6 * w + 5) + 1) + b;
}

float Custom(float t, float d, const std::vector<EasePoint>& timeValues) {
  if (timeValues.empty()) return 0;
  const float share = t / d;
  // Looks from the back for the last point that isn't after `share`. With (0, 0), (0.5, 1), (1, 0)
  // and a share of 0.75 that is the second one, and the result is 1 - 0.25 / 0.5 = 0.5. Before the
  // first point, the first line is extended backwards.
  std::size_t i = timeValues.size() - 1;
  while (i > 0 && !(timeValues[i].x <= share)) i--;
  const EasePoint& from = timeValues[i];
  const EasePoint& to = timeValues[std::min(i + 1, timeValues.size() - 1)];
  // From the last point on, both ends are the same point and its value holds. The check also keeps
  // points with the same x from causing a division by 0.
  if (std::abs(to.x - from.x) < 0.00001f) return to.y;
  return from.y + (to.y - from.y) * ((share - from.x) / (to.x - from.x));
}

void InvertCustom(std::vector<EasePoint>& easeCustom) {
  // Half a turn about the middle makes a slow start a slow end: (0.25, 0.1) becomes (0.75, 0.9).
  for (EasePoint& point : easeCustom) point = {1 - point.x, 1 - point.y};
  // Mirroring x reverses the order, and `Custom` needs it ascending.
  std::stable_sort(easeCustom.begin(), easeCustom.end(),
                   [](const EasePoint& a, const EasePoint& b) { return a.x < b.x; });
}

}  // namespace Quarrow::Utils::Easing
