#include "engine/ui/controls/Button.h"

#include "engine/scene/World.h"
#include "engine/ui/controls/Current.h"
#include "engine/ui/widgets/Sprite.h"

namespace Engine {
namespace {

const Registration registration([] { Register<Button>("Button"); });

}  // namespace

Button* Button::GetCurrent() {
  return Current<Button>::Get();
}

void Button::OnWake() {
  if (_tints && !_tinted) _tinted = Get<Widget>();
  if (!_hasNormalColor && _tinted) SetNormalColor(_tinted->GetColor());
}

void Button::OnEnable() {
  SetState(ButtonState::Normal, true);
}

void Button::OnDisable() {
  SetState(ButtonState::Disabled, !GetObject()->IsActiveInHierarchy());
}

void Button::SetNormalColor(const Color& color) {
  _normalColor = color;
  _hasNormalColor = true;
}

void Button::SetTinted(Widget* widget) {
  _tinted = widget;
  _tints = widget != nullptr;
}

void Button::SetNormalSprite(std::string name) {
  _normalSprite = std::move(name);
  SetState(_state, true);
}

void Button::SetState(ButtonState state, bool isInstant) {
  _state = state;
  UpdateColor(isInstant);
  const std::array sprites{&_normalSprite, &_hoverSprite, &_pressedSprite, &_disabledSprite};
  const std::string& name = *sprites[static_cast<std::size_t>(state)];
  auto* sprite = dynamic_cast<Sprite*>(_tinted.Get());
  if (sprite && !_normalSprite.empty()) sprite->SetSprite(name.empty() ? _normalSprite : name);
}

void Button::UpdateColor(bool isInstant) {
  if (!_tinted) return;
  const std::array colors{&_normalColor, &_hoverColor, &_pressedColor, &_disabledColor};
  const Color to = *colors[static_cast<std::size_t>(_state)];
  if (_fade) _fade->Stop();
  if (isInstant || _fadeSeconds <= 0 || !GetObject()->IsActiveInHierarchy()) {
    _tinted->SetColor(to);
  } else if (!(_tinted->GetColor() == to)) {
    _fade = Run(Fade(to));
  }
}

Routine Button::Fade(Color to) {
  const Color from = _tinted->GetColor();
  for (float time = 0; time < _fadeSeconds; time += World::Get().GetTime().GetUnscaledDelta()) {
    if (!_tinted) co_return;
    _tinted->SetColor(Lerp(from, to, time / _fadeSeconds));
    co_yield NextFrame{};
  }
  if (_tinted) _tinted->SetColor(to);
}

void Button::OnPress(bool isPressed) {
  const ButtonState released = _isHovered ? ButtonState::Hovered : ButtonState::Normal;
  if (IsRunning()) SetState(isPressed ? ButtonState::Pressed : released);
}

void Button::OnHover(bool isHovered) {
  _isHovered = isHovered;
  if (IsRunning()) SetState(isHovered ? ButtonState::Hovered : ButtonState::Normal);
}

void Button::OnClick() {
  if (IsRunning()) Click();
}

void Button::Click() {
  const Current<Button> current(this);
  Clicked.Raise(*this);
}

}  // namespace Engine
