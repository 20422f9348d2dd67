#include "engine/input/Input.h"

#include "engine/scene/World.h"

namespace Engine {
namespace {

/// Between two taps that count as one double tap.
constexpr double kLongestTapPause = 0.3;
constexpr float kFarthestTap = 40;  // pixels

}  // namespace

Input& Input::Get() {
  return World::Get().GetPart<Input>();
}

Input::Input(World& world) : _world(world) {
  world.OnTouches.Add({this, &Input::BeginFrame});
}

const Touch* Input::GetLifted() const {
  const auto lifted = std::ranges::find(_touches, TouchPhase::Ended, &Touch::Phase);
  return lifted == _touches.end() ? nullptr : &*lifted;
}

double Input::GetSecondsSinceTap() const {
  return _world.GetTime().GetUnscaledNow() - _lastTapTime;
}

float Input::GetAxis(std::string_view name) const {
  if (name == "Mouse X") return _mouseMove.X;
  if (name == "Mouse Y") return _mouseMove.Y;
  if (name == "Mouse ScrollWheel") return _wheel;
  return 0;
}

void Input::ReportTouch(int id, TouchPhase phase, Vector2 position) {
  _next.Touches.push_back({id, phase, position});
}

void Input::ReportMouse(Vector2 position) {
  _next.MouseMove += position - _mouse;
  _mouse = position;
  _next.Touches.push_back({kMouseTouch, TouchPhase::Moved, position});
}

void Input::ReportKey(Key key, bool isDown) {
  _next.Keys.emplace_back(key, isDown);
  if (key == Key::MouseLeft) {
    ReportTouch(kMouseTouch, isDown ? TouchPhase::Began : TouchPhase::Ended, _mouse);
  }
}

void Input::BeginFrame() {
  Reports reports = std::exchange(_next, {});

  std::erase_if(_touches, [](const Touch& touch) { return !touch.IsDown(); });
  for (Touch& touch : _touches) {
    touch.Phase = TouchPhase::Stationary;
    touch.Delta = {};
    touch.DeltaTime = _world.GetTime().GetUnscaledDelta();
  }
  for (const TouchReport& report : reports.Touches) {
    // Once something of a finger has to wait, the rest of it waits too.
    const bool waits = std::any_of(_next.Touches.begin(), _next.Touches.end(),
                                   [&report](const TouchReport& waiting) { return waiting.Id == report.Id; });
    if (waits || !Apply(report)) _next.Touches.push_back(report);
  }

  for (KeyState& key : _keys) key = {.IsDown = key.IsDown};
  for (const auto& [key, isDown] : reports.Keys) {
    KeyState& state = _keys[Place(key)];
    if (isDown) state.Strokes++;
    if (state.IsDown == isDown) continue;
    state.IsDown = isDown;
    (isDown ? state.WentDown : state.WentUp) = true;
  }
  _mouseMove = reports.MouseMove;
  _wheel = reports.Wheel;
  _typed = std::move(reports.Typed);
  OnRead()(*this);
}

Event<Input&>& Input::OnRead() {
  static Event<Input&> event;
  return event;
}

void Input::Swallow() {
  std::erase_if(_touches, [](const Touch& touch) { return touch.Phase == TouchPhase::Began; });
  for (KeyState& key : _keys) key = {.IsDown = key.IsDown, .WentUp = key.WentUp};
  _wheel = 0;
  _typed.clear();
}

/// False when the frame already holds something of this finger that would be lost.
bool Input::Apply(const TouchReport& report) {
  const auto found = std::find_if(_touches.begin(), _touches.end(),
                                  [&report](const Touch& touch) { return touch.Id == report.Id; });
  if (report.Phase == TouchPhase::Began) {
    if (found != _touches.end()) return found->IsDown();  // a second beginning says nothing new
    _pointer = report.Position;
    _touches.push_back({.Id = report.Id,
                        .Position = report.Position,
                        .DeltaTime = _world.GetTime().GetUnscaledDelta(),
                        .TapCount = CountTaps(report.Position)});
    return true;
  }
  if (found == _touches.end() || !found->IsDown()) {
    if (report.Id == kMouseTouch) _pointer = report.Position;
    return true;
  }
  // What it touches is where it came down, and not where a long frame has let it go meanwhile.
  if (found->Phase == TouchPhase::Began) return false;
  if (!(found->Position == report.Position)) {
    found->Delta += report.Position - found->Position;
    if (found->Phase == TouchPhase::Stationary) found->Phase = TouchPhase::Moved;
  }
  found->Position = _pointer = report.Position;
  if (report.Phase == TouchPhase::Ended || report.Phase == TouchPhase::Cancelled) {
    found->Phase = report.Phase;
    _lastTap = *found;
    _lastTapTime = _world.GetTime().GetUnscaledNow();
  }
  return true;
}

int Input::CountTaps(Vector2 position) const {
  const bool isQuick = GetSecondsSinceTap() <= kLongestTapPause;
  const bool isNear = (position - _lastTap.Position).GetLength() <= kFarthestTap;
  return isQuick && isNear ? _lastTap.TapCount + 1 : 1;
}

}  // namespace Engine
