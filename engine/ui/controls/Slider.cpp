/*
 * Turns the place of a finger on a bar into a value. A press and each drag end in `Follow`, which
 * measures the finger as a share of the widget's length, turns that share round for the two
 * reversed directions and passes it through the virtual `GetValueAt`.
 */
#include "engine/ui/controls/Slider.h"

#include "engine/ui/Pointer.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<Slider>("Slider");
  Register<ScrollBar>("ScrollBar");
});

}  // namespace

void Slider::OnPress(bool isPressed) {
  if (!IsRunning()) return;
  if (isPressed) {
    Follow();
  } else {
    DragFinished.Raise(*this);
  }
}

void Slider::OnDrag() {
  if (IsRunning()) Follow();
}

void Slider::Follow() {
  const std::shared_ptr<Finger> finger = Pointer::Get().GetCurrent();
  const Widget* widget = Get<Widget>();
  if (!finger || !widget) return;
  const Vector2 point = finger->GetPointOn(GetTransform()).Flat();
  const Rect rect = widget->GetRect();
  const float length = IsUpright() ? rect.Height : rect.Width;
  if (length <= 0) return;
  const float share = (IsUpright() ? point.Y - rect.Y : point.X - rect.X) / length;
  const BarDirection direction = GetDirection();
  const bool isReversed = direction == BarDirection::RightToLeft || direction == BarDirection::TopToBottom;
  SetValue(GetValueAt(isReversed ? 1 - share : share));
}

void ScrollBar::SetViewShare(float share) {
  _viewShare = std::clamp(share, 0.f, 1.f);
  Show();
}

std::pair<float, float> ScrollBar::GetFilled() const {
  const float begin = GetValue() * (1 - _viewShare);
  return {begin, begin + _viewShare};
}

float ScrollBar::GetValueAt(float share) const {
  // The finger holds the middle of the shown part, so half of that part is taken off. With a
  // quarter in view, 0.125 gives 0 and 0.875 gives 1. With all in view the divisor would be 0.
  return _viewShare < 1 ? (share - _viewShare / 2) / (1 - _viewShare) : 0;
}

}  // namespace Engine
