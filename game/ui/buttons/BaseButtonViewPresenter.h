#pragma once

#include "engine/ui/controls/Button.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenters {

/// What an event of a button tells besides the button.
struct ButtonPresenterEventArgs {
  /// Of the pointer, in pixels of the screen.
  Vector3 MousePosition;
};

/// What the game's buttons have in common: their events, their sound, and the enabled and selected looks.
///
/// Presses, releases and double clicks are heard only where the object has an `EventTrigger`.
class BaseButtonViewPresenter : public BaseViewPresenter {
 public:
  Event<> ButtonClicked;
  Event<> ButtonDoubleClicked;
  Event<> ButtonPressed;
  Event<> ButtonReleased;

  /// Of the latest of these events, from before its listeners run.
  const ButtonPresenterEventArgs& GetEventArgs() const { return _eventArgs; }

  /// Whether it reacts; these two hide the component's own switch, which a button has no use for. A show ends
  /// with the button as it was set here, whatever the transition did to it.
  bool IsEnabled() const { return _isButtonEnabled; }
  void SetIsEnabled(bool isEnabled);
  void Enable() override;
  void Disable() override;

  bool IsSelected() const { return _isSelected; }
  void SetIsSelected(bool isSelected);
  void Select() { SetIsSelected(true); }
  void Deselect() { SetIsSelected(false); }

  Button* GetButton() const { return _button.Get(); }
  /// The sound is "Button_" followed by this.
  const std::string& GetSoundName() const { return _soundName; }
  void SetSoundName(std::string name) { _soundName = std::move(name); }

  void Show(Callback<void()> endAnimationCallback = {}) override;

  virtual void OnButtonClicked();
  virtual void OnButtonDoubleClicked();
  virtual void OnButtonPressed();
  virtual void OnButtonReleased();

 protected:
  void OnBuilt(const Engine::GivenFields& given) override;
  void AwakeEngineMsg() override;
  virtual bool HasSound() const { return true; }

 private:
  struct Colors {
    Color Normal;
    Color Hover;
  };

  void Tell(const Event<>& event);
  /// As the template has them: taken before the first change, which may come before the wake.
  const Colors& GetOriginalColors();

  OptionalRef<Button> _button;
  std::string _soundName = "Default";
  bool _isButtonEnabled = true;
  bool _isSelected = false;
  std::optional<Colors> _originalColors;
  ButtonPresenterEventArgs _eventArgs;

  BOOST_DESCRIBE_CLASS(BaseButtonViewPresenter, (BaseViewPresenter),
                       (OnButtonClicked, OnButtonDoubleClicked, OnButtonPressed, OnButtonReleased), (),
                       (_button, _soundName))
};

}  // namespace KT::BuildMap::UI::Common::Presenters
