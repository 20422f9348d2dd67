#include "game/ui/buttons/BaseButtonViewPresenter.h"

#include "engine/input/Input.h"
#include "engine/ui/controls/EventTrigger.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"

namespace KT::BuildMap::UI::Common::Presenters {
namespace {

constexpr Color kSelectedColor{0, 1, 0, 1};

/// A list that the template has filled is left alone.
void FillIfEmpty(Engine::BoundEvent& event, SceneObject* target, std::string method) {
  if (!event.HasListeners()) event.Bind(target, std::move(method));
}

}  // namespace

void BaseButtonViewPresenter::OnBuilt(const Engine::GivenFields& /*given*/) {
  if (!_button) _button = GetObject()->FindBelow<Button>(Engine::Search::Everything);
}

void BaseButtonViewPresenter::AwakeEngineMsg() {
  FillIfEmpty(_button->Clicked, GetObject(), "OnButtonClicked");
  if (auto* trigger = Get<Engine::EventTrigger>()) {
    FillIfEmpty(trigger->Pressed, GetObject(), "OnButtonPressed");
    FillIfEmpty(trigger->Released, GetObject(), "OnButtonReleased");
    FillIfEmpty(trigger->DoubleClicked, GetObject(), "OnButtonDoubleClicked");
  }
  GetOriginalColors();
  _button->SetIsEnabled(true);
}

const BaseButtonViewPresenter::Colors& BaseButtonViewPresenter::GetOriginalColors() {
  if (!_originalColors) _originalColors = {_button->GetNormalColor().WithAlpha(1), _button->GetHoverColor()};
  return *_originalColors;
}

void BaseButtonViewPresenter::Show(Callback<void()> endAnimationCallback) {
  BaseViewPresenter::Show({this, [this, endAnimationCallback] {
                             endAnimationCallback();
                             if (!IsGone()) SetIsEnabled(_isButtonEnabled);
                           }});
}

void BaseButtonViewPresenter::SetIsEnabled(bool isEnabled) {
  _isButtonEnabled = isEnabled;
  if (isEnabled) {
    Enable();
  } else {
    Disable();
  }
}

void BaseButtonViewPresenter::Enable() {
  const Colors& colors = GetOriginalColors();
  _isButtonEnabled = true;
  _button->SetIsEnabled(true);
  _button->SetNormalColor(colors.Normal);
  _button->SetHoverColor(colors.Hover);
  _button->UpdateColor(true);
}

void BaseButtonViewPresenter::Disable() {
  GetOriginalColors();
  _isButtonEnabled = false;
  _button->SetIsEnabled(false);
  // It stays grey when a screen around it switches all of its buttons on.
  _button->SetNormalColor(_button->GetDisabledColor());
  _button->SetHoverColor(_button->GetDisabledColor());
  _button->UpdateColor(false);
}

void BaseButtonViewPresenter::SetIsSelected(bool isSelected) {
  if (std::exchange(_isSelected, isSelected) == isSelected) return;
  GetOriginalColors();
  _button->SetNormalColor(isSelected ? kSelectedColor : Color());
  _button->UpdateColor(false);
}

void BaseButtonViewPresenter::Tell(const Event<>& event) {
  _eventArgs.MousePosition = Vector3(Engine::Input::Get().GetPointer());
  event();
}

void BaseButtonViewPresenter::OnButtonClicked() {
  if (!_isButtonEnabled) return;
  if (HasSound()) {
    KT::Common::Services::ButtonClickedEvent sound;
    sound.SoundName = _soundName;
    Raise(sound);
  }
  Tell(ButtonClicked);
}

void BaseButtonViewPresenter::OnButtonDoubleClicked() {
  if (_isButtonEnabled) Tell(ButtonDoubleClicked);
}

void BaseButtonViewPresenter::OnButtonPressed() {
  if (_isButtonEnabled) Tell(ButtonPressed);
}

void BaseButtonViewPresenter::OnButtonReleased() {
  if (_isButtonEnabled) Tell(ButtonReleased);
}

}  // namespace KT::BuildMap::UI::Common::Presenters
