#include "engine/ui/TapSeries.h"

#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "engine/ui/Pointer.h"

namespace Engine {
namespace {

constexpr double kLongestPause = 0.5;
constexpr double kLongestDrumming = 1.5;
constexpr float kWidestInches = 0.16f;
/// What a click opens is laid out in the frame after it. Until then another finger would still reach what
/// lies below.
constexpr int kFramesOfAClick = 2;

/// Between two taps at one place, and while a thumb slips.
bool IsShort(Vector2 way) {
  return way.GetLength() <= Screen::GetDotsPerInch() * kWidestInches;
}

}  // namespace

TapSeries& TapSeries::Get() {
  return World::Get().GetPart<TapSeries>();
}

TapSeries::TapSeries(World& world) : _world(world) {
  world.OnTouches.Add({this, &TapSeries::BeginFrame});
}

void TapSeries::BeginFrame() {
  // However long it takes to open something, that is seen only then.
  if (_framesUnseen > 0) {
    _framesUnseen--;
    return;
  }
  const double passed = _world.GetTime().GetUnscaledDelta();
  _sinceClick += passed;
  _sinceTap += passed;
}

bool TapSeries::IsHasty() const {
  return _sinceTap <= kLongestPause;
}

bool TapSeries::Has(Vector2 place) const {
  return IsHasty() && IsShort(place - _place);
}

void TapSeries::Begin(SceneObject* clicked, Vector2 place) {
  _clicked = clicked;
  _place = place;
  Restart();
}

void TapSeries::Restart() {
  _sinceClick = _sinceTap = 0;
  _framesUnseen = kFramesOfAClick;
}

void TapSeries::End() {
  _sinceTap = kNever;
}

bool TapSeries::IsUnmeant(const SceneObject* tapped, Vector2 place) const {
  if (!Has(place) || _sinceClick > kLongestDrumming) return false;
  const SceneObject* clicked = _clicked.Get();
  return !clicked || (clicked != tapped && clicked != Pointer::Get().Find(_place));
}

TapKind TapSeries::Take(SceneObject& tapped, Vector2 place) {
  if (_framesUnseen > 0 || IsUnmeant(&tapped, place)) return TapKind::Unmeant;
  const bool isSame = IsHasty() && _clicked.Get() == &tapped;
  const bool isDouble = isSame && !_wasDouble;
  TapKind kind = isSame || Has(place) ? TapKind::SecondClick : TapKind::Click;
  if (isDouble) kind = TapKind::DoubleClick;
  // A palm on what takes no clicks is in nobody's way.
  if (tapped.Takes("OnClick")) {
    Begin(&tapped, place);
    _wasDouble = isDouble;
  }
  return kind;
}

bool TapSeries::TakeOnScene(Vector2 place) {
  const bool isUnmeant = IsUnmeant(nullptr, place);
  // However long somebody drums on a building, the later taps would only let go of it again.
  if (!isUnmeant || !_clicked.WasSet()) Begin(nullptr, place);
  return !isUnmeant;
}

void TapSeries::Lift(Vector2 place, Vector2 moved) {
  if (!IsShort(moved)) {
    End();
  } else if (Has(place)) {
    _sinceTap = 0;  // no pause, whatever has come of the tap
  }
}

}  // namespace Engine
