#include "engine/ui/controls/ProgressBar.h"

#include "engine/ui/controls/Current.h"
#include "engine/ui/widgets/Graphic.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<ProgressBar>("ProgressBar"); });

}  // namespace

ProgressBar* ProgressBar::GetCurrent() {
  return Current<ProgressBar>::Get();
}

void ProgressBar::OnWake() {
  Show();
}

/// At the first use, which may come before the bar wakes.
void ProgressBar::Measure() {
  if (!_foreground || _length != 0) return;
  // Anchors give the foreground its whole length; after that they would only undo the value.
  _foreground->UpdateAnchors();
  _length = IsUpright() ? _foreground->GetHeight() : _foreground->GetWidth();
  const Rect rect = _foreground->GetRect();
  _origin = _foreground->GetTransform().GetLocalPosition().Flat() + Vector2{rect.X, rect.Y};
  const auto* graphic = dynamic_cast<Graphic*>(_foreground.Get());
  if (!graphic || graphic->GetKind() != PictureKind::Filled) _foreground->ClearAnchors();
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
  Measure();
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
    // The ends of a sliced picture would still show.
    _foreground->SetIsEnabled(filled > 0);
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

}  // namespace Engine
