#pragma once

#include <vector>

#include "engine/core/math/Vector.h"
#include "engine/input/Input.h"

namespace Quarrow::Touches {

using Engine::TouchPhase;

/// What one finger does in this frame. Places and ways are in pixels of the screen.
struct TouchPoint {
  TouchPoint() = default;
  explicit TouchPoint(const Engine::Touch& touch);

  void NormalizeDeltaPosition();
  /// Where it was a frame ago.
  Engine::Vector2 GetPreviousPosition() const { return position - normalizedDeltaPosition; }

  /// The way and the seconds since the finger was last reported.
  Engine::Vector2 deltaPosition;
  float deltaTime = 0;
  int fingerId = 0;
  TouchPhase phase = TouchPhase::Began;
  Engine::Vector2 position;
  int tapCount = 0;
  /// Somebody has hidden the rest of this finger's gesture from the map.
  bool cancelled = false;
  /// The way, scaled to the length of this frame.
  Engine::Vector2 normalizedDeltaPosition;
};

/// The same, except that a report that took no time has no normalized way.
struct Touch : TouchPoint {
  Touch() = default;
  explicit Touch(const Engine::Touch& touch) : TouchPoint(touch) {
    if (deltaTime <= 0) normalizedDeltaPosition = {};
  }
};

/// The touches of the frame, as the map and the battle read them. The mouse is finger 0; while Z is held, its
/// mirror image is finger 1.
namespace MultiTouchInput {

using Touches = std::vector<TouchPoint>;

/// Fills the list anew. It may be called several times in a frame, even while others walk the list.
void Update();
const Touches& GetTouches();
/// Marks the finger as cancelled from the next poll on. Each new touch of it takes back one such call.
void CancelTouch(int id);

struct Settings {
  /// Turns the wheel into a pinch of two fingers.
  bool MouseWheelEnabled = false;
  /// A mouse that moves fewer pixels than these stands still.
  float MovedDistance = 1;
};
Settings& GetSettings();

inline constexpr char kMouseWheelAxis[] = "Mouse ScrollWheel";

}  // namespace MultiTouchInput
}  // namespace Quarrow::Touches
