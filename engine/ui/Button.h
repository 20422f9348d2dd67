#pragma once

#include <array>

#include "engine/ui/BoundEvent.h"
#include "engine/ui/Widget.h"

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

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  /// Marks itself as the current button while it tells.
  void RaiseClicked();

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
  std::shared_ptr<RunningRoutine> _fade;

  BOOST_DESCRIBE_CLASS(Button, (), (Clicked, OnPress, OnHover, OnClick), (),
                       (_tinted, _tints, _hasNormalColor, _normalColor, _hoverColor, _pressedColor,
                        _disabledColor, _fadeSeconds, _normalSprite, _hoverSprite, _pressedSprite,
                        _disabledSprite))
};

/// Tells of everything that a finger does to its object.
class EventTrigger : public Component {
 public:
  BoundEvent Pressed;
  BoundEvent Released;
  BoundEvent Clicked;
  BoundEvent DoubleClicked;
  BoundEvent HoverBegan;
  BoundEvent HoverEnded;
  BoundEvent DragStarted;
  BoundEvent Dragged;
  BoundEvent DragEnded;
  BoundEvent Selected;
  BoundEvent Deselected;

  void OnPress(bool isPressed) { Tell(isPressed ? Pressed : Released); }
  void OnClick() { Tell(Clicked); }
  void OnDoubleClick() { Tell(DoubleClicked); }
  void OnHover(bool isHovered) { Tell(isHovered ? HoverBegan : HoverEnded); }
  void OnDragStart() { Tell(DragStarted); }
  void OnDrag() { Tell(Dragged); }
  void OnDragEnd() { Tell(DragEnded); }
  void OnSelect(bool isSelected) { Tell(isSelected ? Selected : Deselected); }

 private:
  void Tell(const BoundEvent& event) {
    if (IsRunning()) event.Raise(*this);
  }

  BOOST_DESCRIBE_CLASS(EventTrigger, (),
                       (Pressed, Released, Clicked, DoubleClicked, HoverBegan, HoverEnded, DragStarted,
                        Dragged, DragEnded, Selected, Deselected, OnPress, OnClick, OnDoubleClick, OnHover,
                        OnDragStart, OnDrag, OnDragEnd, OnSelect),
                       (), ())
};

/// A switch: on or off, alone or as the one that is on among those of its group.
class Toggle : public Component {
 public:
  BoundEvent Changed;
  /// The toggle whose change is being told, or null.
  static Toggle* GetCurrent();

  bool IsOn() const { return _isOn; }
  void SetIsOn(bool isOn);
  /// Of all running toggles with the same number one at most is on; 0 is no group.
  int GetGroup() const { return _group; }
  void SetGroup(int group) { _group = group; }

  void OnClick();
  void OnWake() override;

 private:
  void ShowMark();

  bool _isOn = false;
  int _group = 0;
  bool _canAllBeOff = false;
  /// Shown while it is on.
  Ref<Widget> _mark;

  BOOST_DESCRIBE_CLASS(Toggle, (), (Changed, OnClick), (), (_isOn, _group, _canAllBeOff, _mark))
};

}  // namespace Engine
