#include "engine/ui/Bar.h"

#include "engine/ui/Current.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

namespace Engine {
namespace {

const Registration registration([] {
  Register<ProgressBar>("ProgressBar");
  Register<Slider>("Slider");
  Register<ScrollBar>("ScrollBar");
});

}  // namespace

ProgressBar* ProgressBar::GetCurrent() {
  return Current<ProgressBar>::Get();
}

void ProgressBar::OnWake() {
  if (_foreground && _length == 0) {
    _length = IsUpright() ? _foreground->GetHeight() : _foreground->GetWidth();
    const Rect rect = _foreground->GetRect();
    _origin = _foreground->GetTransform().GetLocalPosition().Flat() + Vector2{rect.X, rect.Y};
  }
  Show();
}

void ProgressBar::SetValue(float value) {
  value = std::clamp(value, 0.f, 1.f);
  if (_steps > 1) {
    const auto last = static_cast<float>(_steps - 1);
    value = std::round(value * last) / last;
  }
  if (_value == value) return;
  _value = value;
  Show();
  const Current<ProgressBar> current(this);
  Changed.Raise(*this);
}

void ProgressBar::Show() {
  const bool isUpright = IsUpright();
  const bool isReversed = _direction == BarDirection::RightToLeft || _direction == BarDirection::TopToBottom;
  const auto length = static_cast<float>(_length);
  auto [begin, end] = GetFilled();
  if (isReversed) std::tie(begin, end) = std::pair(1 - end, 1 - begin);

  auto* graphic = dynamic_cast<Graphic*>(_foreground.Get());
  if (graphic && graphic->GetKind() == PictureKind::Filled) {
    graphic->SetFillAmount(end - begin);
  } else if (_foreground) {
    const int filled = static_cast<int>(std::lround((end - begin) * length));
    isUpright ? _foreground->SetHeight(filled) : _foreground->SetWidth(filled);
    // The widget's pivot stands wherever it has to for the widget to begin at its place.
    const Rect rect = _foreground->GetRect();
    Vector3 position = _foreground->GetTransform().GetLocalPosition();
    (isUpright ? position.Y : position.X) =
        isUpright ? _origin.Y + begin * length - rect.Y : _origin.X + begin * length - rect.X;
    _foreground->GetTransform().SetLocalPosition(position);
  }
  if (_thumb && _foreground) {
    Vector3 position = _thumb->GetTransform().GetLocalPosition();
    const float share = (isReversed ? begin : end) * length;
    (isUpright ? position.Y : position.X) = (isUpright ? _origin.Y : _origin.X) + share;
    _thumb->GetTransform().SetLocalPosition(position);
  }
}

// ---- bars for fingers ----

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
  return _viewShare < 1 ? (share - _viewShare / 2) / (1 - _viewShare) : 0;
}

}  // namespace Engine
