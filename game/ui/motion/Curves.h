#pragma once

#include <numbers>

#include "engine/core/math/Vector.h"
#include "framework/core/toolkit/EasingCurves.h"

namespace KT {

namespace EasingCurves = Quarrow::Animation::EasingCurves;

/// Stays between its two ends, unlike the engine's `Lerp`.
template <class T>
T LerpClamped(const T& from, const T& to, float share) {
  return Engine::Lerp(from, to, std::clamp(share, 0.f, 1.f));
}

/// The progress of the game's own movements. None of these curves is clamped; without a duration, the end
/// has come.
namespace HelperEaseCurves {

inline constexpr float kPi = std::numbers::pi_v<float>;

inline float GetLerpLinear(float time, float maxTime) {
  return maxTime > 0 ? time / maxTime : 1;
}
inline float GetLerpEaseIn(float time, float maxTime = 1) {
  return 1 - std::cos(GetLerpLinear(time, maxTime) * kPi / 2);
}
inline float GetLerpEaseOut(float time, float maxTime = 1) {
  return std::sin(GetLerpLinear(time, maxTime) * kPi / 2);
}
inline float GetLerpEaseInOut(float time, float maxTime = 1) {
  const float p = GetLerpLinear(time, maxTime);
  return p * p * (3 - 2 * p);
}
inline float GetLerpExponential(float time, float maxTime = 1) {
  const float p = GetLerpLinear(time, maxTime);
  return p * p;
}
inline float GetLerpSmootherInOut(float time, float maxTime) {
  const float p = GetLerpLinear(time, maxTime);
  return p * p * p * (p * (6 * p - 15) + 10);
}
inline float NormalizeValue(float value, float min, float max) {
  return (value - min) / (max - min);
}

/// Rests, bobs up and down, crosses, bobs again and rests.
Engine::Vector3 GetLerpEaseInOutElastic(const Engine::Vector3& startPosition,
                                        const Engine::Vector3& endPosition, float time, float maxTime);

/// A point of a flight that is off the straight way by `bulge` in its middle.
inline Engine::Vector3 GetPointOnArc(const Engine::Vector3& from, const Engine::Vector3& to,
                                     const Engine::Vector3& bulge, float share) {
  return LerpClamped(from, to, share) + bulge * std::sin(share * kPi);
}

}  // namespace HelperEaseCurves
}  // namespace KT
