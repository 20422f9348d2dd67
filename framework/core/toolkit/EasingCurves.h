#pragma once

#include <boost/describe.hpp>

/// The curves of the map's cameras and of the game's counters and bars. They are numbered unlike the engine's
/// eases, and only `linear` and `spring` keep their progress within 0 and 1.
namespace Quarrow::Animation::EasingCurves {

// clang-format off
enum class EaseType : int {
  easeInQuad, easeOutQuad, easeInOutQuad, easeInCubic, easeOutCubic, easeInOutCubic,
  easeInQuart, easeOutQuart, easeInOutQuart, easeInQuint, easeOutQuint, easeInOutQuint,
  easeInSine, easeOutSine, easeInOutSine, easeInExpo, easeOutExpo, easeInOutExpo,
  easeInCirc, easeOutCirc, easeInOutCirc, linear, spring, easeInBounce, easeOutBounce, easeInOutBounce,
  easeInBack, easeOutBack, easeInOutBack, easeInElastic, easeOutElastic, easeInOutElastic
};
// clang-format on
BOOST_DESCRIBE_ENUM(EaseType, easeInQuad, easeOutQuad, easeInOutQuad, easeInCubic, easeOutCubic,
                    easeInOutCubic, easeInQuart, easeOutQuart, easeInOutQuart, easeInQuint, easeOutQuint,
                    easeInOutQuint, easeInSine, easeOutSine, easeInOutSine, easeInExpo, easeOutExpo,
                    easeInOutExpo, easeInCirc, easeOutCirc, easeInOutCirc, linear, spring, easeInBounce,
                    easeOutBounce, easeInOutBounce, easeInBack, easeOutBack, easeInOutBack, easeInElastic,
                    easeOutElastic, easeInOutElastic)

/// From `start` at a progress of 0 to `end` at 1; the exponential curves miss their flat end by 1/1024. A
/// number that names no curve is linear.
float applyEasingCurve(float start, float end, float value, EaseType easeType);

inline float easeInSine(float start, float end, float value) {
  return applyEasingCurve(start, end, value, EaseType::easeInSine);
}
inline float easeInOutSine(float start, float end, float value) {
  return applyEasingCurve(start, end, value, EaseType::easeInOutSine);
}
inline float easeInOutCubic(float start, float end, float value) {
  return applyEasingCurve(start, end, value, EaseType::easeInOutCubic);
}

/// Between two angles in degrees, along the shorter arc.
float clerp(float start, float end, float value);
/// A swing around 0 that dies away.
float punch(float amplitude, float value);

}  // namespace Quarrow::Animation::EasingCurves
