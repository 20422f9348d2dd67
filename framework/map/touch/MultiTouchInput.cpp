/*
 * Builds the frame's list of touches out of the engine's input. Update empties the list, copies
 * the real fingers into it, and only when there are none makes up to two fingers out of the mouse
 * and its wheel. Then it marks the fingers that CancelTouch has named, so a cancellation shows
 * from the next Update on. The list, the cancelled ids, the last mouse position and the settings
 * share one State, kept by the world.
 */
#include "framework/map/touch/MultiTouchInput.h"

#include <algorithm>

#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "framework/map/MapHost.h"

namespace Quarrow::Touches {

TouchPoint::TouchPoint(const Engine::Touch& touch)
    : deltaPosition(touch.Delta),
      deltaTime(touch.DeltaTime),
      fingerId(touch.Id),
      phase(touch.Phase),
      position(touch.Position),
      tapCount(touch.TapCount) {
  NormalizeDeltaPosition();
}

void TouchPoint::NormalizeDeltaPosition() {
  normalizedDeltaPosition = deltaPosition;
  // A report of 12 pixels in 0.03 seconds gives 6 pixels for a frame of 0.015 seconds. Without a
  // time there is nothing to divide by, and the way stays unscaled.
  if (deltaTime > 0) normalizedDeltaPosition *= Engine::World::Get().GetTime().GetDelta() / deltaTime;
}

namespace MultiTouchInput {
namespace {

/// Half the spread of the wheel's pinch, as a share of the screen's width.
constexpr float kMouseWheelDistanceFactor = 0.01f;

struct State {
  static State& Get() { return Engine::World::Get().GetPart<State>(); }
  explicit State(Engine::World&) {}

  Touches List;
  std::vector<int> Cancelled;
  Engine::Vector2 LastMouse;
  Settings Options;
};

/// `button` is the engine's touch for the left button, if there is one.
void EmulateWithMouse(State& state, const Engine::Touch* button) {
  const Engine::Input& input = Engine::Input::Get();
  TouchPoint first;
  first.position = button ? button->Position : input.GetPointer();
  // Noted without a pressed button too, or the next press would start with the whole way that the
  // pointer has gone since the last one.
  first.deltaPosition = first.position - std::exchange(state.LastMouse, first.position);
  first.deltaTime = Engine::World::Get().GetTime().GetDelta();
  first.phase = button ? button->Phase : TouchPhase::Ended;
  if (first.phase == TouchPhase::Stationary) first.phase = TouchPhase::Moved;
  first.tapCount = 1;
  first.NormalizeDeltaPosition();

  TouchPoint second = first;
  second.fingerId = 1;
  const float wheel = state.Options.MouseWheelEnabled ? input.GetAxis(kMouseWheelAxis) : 0;
  const bool isMirrored = button && (input.IsDown(Engine::Key::Z) || input.WentUp(Engine::Key::Z));
  if (wheel != 0) {
    // On a screen 1000 pixels wide, the fingers lie 10 pixels to each side of the pointer.
    const float spread = kMouseWheelDistanceFactor * Engine::Screen::GetSize().X;
    first.deltaPosition = {wheel, 0};
    first.position.X += spread;
    second.position.X -= spread;
    first.phase = second.phase = TouchPhase::Moved;
  } else if (isMirrored) {
    // On a screen of 1000 by 600, a pointer at (300, 200) puts the second finger at (700, 400).
    second.position = Engine::Screen::GetSize() - first.position;
    if (!input.IsDown(Engine::Key::Z)) second.phase = TouchPhase::Ended;
  }
  second.deltaPosition = -first.deltaPosition;
  second.NormalizeDeltaPosition();

  if (first.phase == TouchPhase::Moved && first.deltaPosition.GetLength() < state.Options.MovedDistance) {
    first.phase = TouchPhase::Stationary;
    // An end must get through even when the mouse rests, or the second finger would never be
    // lifted.
    if (second.phase != TouchPhase::Ended) second.phase = TouchPhase::Stationary;
  }
  if (button || wheel != 0) state.List.push_back(first);
  if (isMirrored || wheel != 0) state.List.push_back(second);
}

void MarkCancelled(State& state) {
  for (TouchPoint& touch : state.List) {
    const auto entry = std::ranges::find(state.Cancelled, touch.fingerId);
    if (entry == state.Cancelled.end()) continue;
    // The entry outlasts the gesture that it hides, and goes when the same finger comes down
    // again; that first report isn't marked.
    if (touch.phase == TouchPhase::Began) {
      state.Cancelled.erase(entry);
    } else {
      touch.cancelled = true;
    }
  }
}

}  // namespace

void Update() {
  State& state = State::Get();
  state.List.clear();
  const Engine::Touch* button = nullptr;
  for (const Engine::Touch& touch : Engine::Input::Get().GetTouches()) {
    if (touch.IsMouse()) {
      button = &touch;
    } else {
      state.List.emplace_back(touch);
    }
  }
  if (state.List.empty()) EmulateWithMouse(state, button);
  MarkCancelled(state);
  if (Engine::Input::Get().GetLanded()) TileMap::MapHost::Get().TouchBegan();
}

const Touches& GetTouches() {
  return State::Get().List;
}

void CancelTouch(int id) {
  State::Get().Cancelled.push_back(id);
}

Settings& GetSettings() {
  return State::Get().Options;
}

}  // namespace MultiTouchInput
}  // namespace Quarrow::Touches
