#include "engine/ui/controls/Button.h"

#include "engine/scene/World.h"
#include "engine/ui/controls/Current.h"
#include "engine/ui/widgets/Sprite.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Button>("Button"); });

}  // namespace

Button* Button::GetCurrent() {
  return Current<Button>::Get();
}

void Button::OnBuilt(const GivenFields& given) {
  BringCollider(*this);
  if (!given.Has("normalColor")) return;
  _hasNormalColor = true;
  if (Widget* tinted = GetTinted()) tinted->SetColor(_normalColor);
}

void Button::OnWake() {
  _wasSwitchedOff = !IsEnabled();
  Show(true);
}

void Button::OnEnable() {
  const bool staysDisabled = !std::exchange(_wasSwitchedOff, false) && _state == ButtonState::Disabled;
  SetState(staysDisabled ? ButtonState::Disabled : ButtonState::Normal, true);
}

void Button::OnDisable() {
  _wasSwitchedOff = !IsEnabled();
  _isHovered = false;
  Show(false);
}

// ---- its look ----

Widget* Button::GetTinted() const {
  return _tinted.WasSet() || !_tints ? _tinted.Get() : Get<Widget>();
}

Color Button::GetNormalColor() const {
  const Widget* tinted = GetTinted();
  if (_hasNormalColor || !tinted) return _normalColor;
  const Color& present = tinted->GetColor();
  return _painted == present.WithAlpha(1) ? _normalColor.WithAlpha(present.A) : present;
}

void Button::SetNormalColor(const Color& color) {
  _normalColor = color;
  _hasNormalColor = true;
}

void Button::SetNormalSprite(std::string name) {
  _normalSprite = std::move(name);
  Show(true);
}

void Button::SetState(ButtonState state, bool isInstant) {
  _state = state;
  Show(isInstant);
}

void Button::Show(bool isInstant) {
  UpdateColor(isInstant);
  const std::array sprites{&_normalSprite, &_hoverSprite, &_pressedSprite, &_disabledSprite};
  const std::string& name = *sprites[static_cast<std::size_t>(GetState())];
  auto* sprite = dynamic_cast<Sprite*>(GetTinted());
  if (sprite && !_normalSprite.empty()) sprite->SetSprite(name.empty() ? _normalSprite : name);
}

void Button::UpdateColor(bool isInstant) {
  if (!GetTinted()) return;
  _normalColor = GetNormalColor();
  const std::array tints{Color::White(), _hoverColor, _pressedColor, _disabledColor};
  const Color& tint = tints[static_cast<std::size_t>(GetState())];
  // Screens grey a button by making the disabled colour its normal one, which then counts once.
  const Color to = tint == _normalColor ? tint : _normalColor * tint;
  if (_fade) _fade->Stop();
  if (isInstant || _fadeSeconds <= 0 || !GetObject()->IsActiveInHierarchy()) {
    Paint(to);
  } else {
    _fade = Run(Fade(to));
  }
}

void Button::Paint(const Color& color) {
  Widget* tinted = GetTinted();
  if (!tinted) return;
  _painted = color.WithAlpha(1);
  tinted->SetColor(color.WithAlpha(tinted->GetAlpha()));
}

Routine Button::Fade(Color to) {
  const Color from = GetTinted()->GetColor();
  for (float time = 0; time < _fadeSeconds; time += World::Get().GetTime().GetUnscaledDelta()) {
    Paint(Lerp(from, to, time / _fadeSeconds));
    co_yield NextFrame{};
    // Somebody has given the widget another colour meanwhile.
    if (!_hasNormalColor && GetNormalColor().WithAlpha(1) != _normalColor.WithAlpha(1)) co_return;
  }
  Paint(to);
}

// ---- told by the pointer ----

void Button::OnPress(bool isPressed) {
  if (!IsRunning() || _state == ButtonState::Disabled) return;
  // A quick tap would be over before a fade is to be seen.
  SetState(isPressed    ? ButtonState::Pressed
           : _isHovered ? ButtonState::Hovered
                        : ButtonState::Normal,
           isPressed);
}

void Button::OnHover(bool isHovered) {
  _isHovered = isHovered;
  if (!IsRunning() || _state == ButtonState::Disabled) return;
  SetState(isHovered ? ButtonState::Hovered : ButtonState::Normal);
}

void Button::OnClick() {
  if (IsRunning()) Click();
}

void Button::Click() {
  const Current<Button> current(this);
  Clicked.Raise(*this);
}

}  // namespace Engine
