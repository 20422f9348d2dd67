#pragma once

#include <array>

#include "engine/ui/controls/BoundEvent.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {

enum class ButtonState : int { Normal, Hovered, Pressed, Disabled };
BOOST_DESCRIBE_ENUM(ButtonState, Normal, Hovered, Pressed, Disabled)

/// Tells when its object is tapped, and tints a widget to show that it can be.
///
/// The button's own switch decides whether it reacts. Whether it is in the way of touches for what lies
/// behind is up to the collider. The colours of its states multiply the normal one; the widget's alpha is
/// left to others.
class Button : public Component {
 public:
  BoundEvent Clicked;
  /// The button whose click is being told, or null.
  static Button* GetCurrent();

  /// `Disabled` while it is switched off.
  ButtonState GetState() const { return IsEnabled() ? _state : ButtonState::Disabled; }
  /// `Disabled` holds, whatever fingers do, until another state is set or the button is switched on anew.
  void SetState(ButtonState state, bool isInstant = false);

  /// The widget's own colour, unless another one is set.
  Color GetNormalColor() const;
  void SetNormalColor(const Color& color);
  const Color& GetHoverColor() const { return _hoverColor; }
  void SetHoverColor(const Color& color) { _hoverColor = color; }
  const Color& GetPressedColor() const { return _pressedColor; }
  void SetPressedColor(const Color& color) { _pressedColor = color; }
  const Color& GetDisabledColor() const { return _disabledColor; }
  void SetDisabledColor(const Color& color) { _disabledColor = color; }
  /// Brings the widget to the colour of the present state, at once or with a short fade.
  void UpdateColor(bool isInstant);

  /// What it tints: the widget on its own object, another one, or nothing.
  Widget* GetTinted() const;

  /// The picture that a tinted sprite shows in the normal state; none leaves the sprite as it is.
  const std::string& GetNormalSprite() const { return _normalSprite; }
  void SetNormalSprite(std::string name);

  // ---- told by the pointer ----

  virtual void OnPress(bool isPressed);
  virtual void OnHover(bool isHovered);
  virtual void OnClick();
  /// Tells of a click, whether there was one or not.
  void Click();

  void OnBuilt(const GivenFields& given) override;
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Show(bool isInstant);
  void Paint(const Color& color);
  Routine Fade(Color to);

  OptionalRef<Widget> _tinted;
  bool _tints = true;
  bool _hasNormalColor = false;
  Color _normalColor;
  std::optional<Color> _painted;  // any other colour on the widget is somebody else's doing
  Color _hoverColor{0.94f, 0.94f, 0.94f, 1};
  Color _pressedColor{0.76f, 0.76f, 0.8f, 1};
  Color _disabledColor{0.6f, 0.58f, 0.66f, 1};
  float _fadeSeconds = 0.1f;
  std::string _normalSprite;
  std::string _hoverSprite;
  std::string _pressedSprite;
  std::string _disabledSprite;
  ButtonState _state = ButtonState::Normal;
  bool _isHovered = false;
  bool _wasSwitchedOff = false;
  std::shared_ptr<RunningRoutine> _fade;

  BOOST_DESCRIBE_CLASS(Button, (), (Clicked, OnPress, OnHover, OnClick, Click), (),
                       (_tinted, _tints, _hasNormalColor, _normalColor, _painted, _hoverColor, _pressedColor,
                        _disabledColor, _fadeSeconds, _normalSprite, _hoverSprite, _pressedSprite,
                        _disabledSprite))
};

}  // namespace Engine
