#include "engine/ui/TweenPlayer.h"

#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<TweenPosition>("TweenPosition");
  Register<TweenRotation>("TweenRotation");
  Register<TweenScale>("TweenScale");
  Register<TweenAlpha>("TweenAlpha");
  Register<TweenColor>("TweenColor");
});

}  // namespace

void TweenPlayer::Play(bool isForward) {
  _isForward = isForward;
  SetIsEnabled(true);
}

void TweenPlayer::ResetToBeginning() {
  _share = _isForward ? 0 : 1;
  _waited = 0;
  Show(_share);
}

void TweenPlayer::Restart(float seconds) {
  _duration = seconds;
  _style = PlayStyle::Once;
  _isForward = true;
  _share = 0;
  _waited = 0;
  if (seconds <= 0) {
    _share = 1;
    Show(1);
  }
  SetIsEnabled(seconds > 0);
}

void TweenPlayer::OnEnable() {
  // Until its first step, or while it waits, it must not be seen at its end.
  if (HasWay()) Show(_share);
}

void TweenPlayer::OnFrame() {
  const Time& time = World::Get().GetTime();
  float seconds = _ignoresTimeScale ? time.GetUnscaledDelta() : time.GetDelta();
  if (_waited < _delay) {
    _waited += seconds;
    if (_waited < _delay) return;
    seconds = _waited - _delay;
  }
  const float step = _duration > 0 ? seconds / _duration : 1;
  _share += _isForward ? step : -step;
  const bool isOver = _isForward ? _share >= 1 : _share <= 0;
  if (isOver && _style == PlayStyle::Loop) {
    _share -= std::floor(_share);
  } else if (isOver && _style == PlayStyle::PingPong) {
    _share = std::clamp(_isForward ? 2 - _share : -_share, 0.f, 1.f);
    _isForward = !_isForward;
  } else if (isOver) {
    _share = _isForward ? 1 : 0;
  }
  Show(_share);
  if (!isOver || _style != PlayStyle::Once) return;
  SetIsEnabled(false);
  Finished.Raise(*this);
}

// ---- alpha, colour and height ----

float TweenAlpha::GetValue() const {
  if (const Area* area = Get<Area>()) return area->GetAlpha();
  const Renderer* renderer = Get<Renderer>();
  return renderer ? renderer->GetAlpha() : 1;
}

void TweenAlpha::SetValue(const float& value) {
  if (Area* area = Get<Area>()) {
    area->SetAlpha(value);
  } else if (Renderer* renderer = Get<Renderer>()) {
    renderer->SetAlpha(value);
  }
}

Color TweenColor::GetValue() const {
  if (const Widget* widget = Get<Widget>()) return widget->GetColor();
  const Renderer* renderer = Get<Renderer>();
  return renderer ? renderer->GetColor() : Color();
}

void TweenColor::SetValue(const Color& value) {
  if (Widget* widget = Get<Widget>()) {
    widget->SetColor(value);
  } else if (Renderer* renderer = Get<Renderer>()) {
    renderer->SetColor(value);
  }
}

}  // namespace Engine
