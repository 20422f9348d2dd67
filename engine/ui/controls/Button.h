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
/// behind is up to the collider.
class Button : public Component {
 public:
  BoundEvent Clicked;
  /// The button whose click is being told, or null.
  static Button* GetCurrent();

  ButtonState GetState() const { return _state; }
  void SetState(ButtonState state, bool isInstant = false);

  /// The widget's own colour, unless another one is set.
  const Color& GetNormalColor() const { return _normalColor; }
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
  Widget* GetTinted() const { return _tinted.Get(); }
  void SetTinted(Widget* widget);

  /// The picture that a tinted sprite shows in the normal state; none leaves the sprite as it is.
  const std::string& GetNormalSprite() const { return _normalSprite; }
  void SetNormalSprite(std::string name);

  // ---- told by the pointer ----

  virtual void OnPress(bool isPressed);
  virtual void OnHover(bool isHovered);
  virtual void OnClick();
  /// Tells of a click, whether there was one or not.
  void Click();

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Routine Fade(Color to);

  Ref<Widget> _tinted;
  bool _tints = true;
  bool _hasNormalColor = false;
  Color _normalColor;
  Color _hoverColor{0.88f, 0.88f, 0.88f, 1};
  Color _pressedColor{0.72f, 0.72f, 0.72f, 1};
  Color _disabledColor{0.5f, 0.5f, 0.5f, 1};
  float _fadeSeconds = 0.2f;
  std::string _normalSprite;
  std::string _hoverSprite;
  std::string _pressedSprite;
  std::string _disabledSprite;
  ButtonState _state = ButtonState::Normal;
  bool _isHovered = false;
  std::shared_ptr<RunningRoutine> _fade;

  BOOST_DESCRIBE_CLASS(Button, (), (Clicked, OnPress, OnHover, OnClick, Click), (),
                       (_tinted, _tints, _hasNormalColor, _normalColor, _hoverColor, _pressedColor,
                        _disabledColor, _fadeSeconds, _normalSprite, _hoverSprite, _pressedSprite,
                        _disabledSprite))
};

}  // namespace Engine
