#include "framework/services/loading/ErrorPopups.h"

#include "framework/core/platform/DeviceUtils.h"
#include "framework/services/alert/NativeAlertViews.h"
#include "framework/services/locale/Localization.h"

namespace Quarrow::GameLoading {

using Engine::Button;
using Engine::Label;

ENGINE_REGISTER([] {
  Engine::Register<MaintenanceModePopupController>("Quarrow.GameLoading.MaintenanceModePopupController");
  Engine::Register<InvalidSecurityTokenPopupController>(
      "Quarrow.GameLoading.InvalidSecurityTokenPopupController");
  Engine::Register<GameLoadingErrorPopupController>("GameLoadingErrorPopupController");
});

void SignedPopupController::Display(Engine::Component* part, Label* label, const Text& text) {
  if (part) part->GetObject()->SetIsActive(text.has_value());
  if (label && text) label->SetText(*text);
}

void MaintenanceModePopupController::SetButtonText(const Text& text) {
  if (_buttonLabel) Display(_buttonLabel->GetObject()->FindAbove<Button>(), _buttonLabel.Get(), text);
}

void MaintenanceModePopupController::OnButtonClicked() {
  Hide(false);
  Dismissed();
}

void InvalidSecurityTokenPopupController::OnLoad() {
  SignedPopupController::OnLoad();
  SetTitleText(GetText("gameloading.invalid_security_token_title", "Invalid Security token"));
  SetMessageText(GetText("gameloading.invalid_security_token_message",
                         "The game state has been corrupted and cannot recoverered automatically.\n"
                         "Please contact our support team or restart the game."));
  SetContactButtonText(GetText("gameloading.invalid_security_token_contact_button", "Contact"));
  SetRestartButtonText(GetText("gameloading.invalid_security_token_restart_button", "Restart"));
}

void InvalidSecurityTokenPopupController::DisplayButton(Button* button, const Text& text) {
  if (button) Display(button, button->GetObject()->FindBelow<Label>(Engine::Search::Everything), text);
}

std::string InvalidSecurityTokenPopupController::GetText(std::string_view key,
                                                         std::string_view standard) const {
  return (Localization ? *Localization : Locale::Localization::GetDefault()).Get(key, standard);
}

void InvalidSecurityTokenPopupController::OnContactButtonPressed() {
  Utils::EmailUtils::SendEmail(_contactEmail, _subject, _defaultBody);
}

void InvalidSecurityTokenPopupController::OnRestartButtonPressed() {
  const auto alert = AlertView ? AlertView->Clone() : Engine::Make<Alert::AlertView>();
  alert->SetTitle(GetText("gameloading.restart_game_title", "Restart Game"));
  alert->SetMessage(
      GetText("gameloading.restart_game_message",
              "This action will delete all your progress and data, are you sure you want to restart "
              "your game?"));
  alert->SetButtons({GetText("gameloading.restart_game_yes_button", "Yes"),
                     GetText("gameloading.restart_game_no_button", "No")});
  alert->Show({this, [this](int button) {
                 if (button == 0) Restart();
               }});
}

void GameLoadingErrorPopupController::OnLoad() {
  UIViewController::OnLoad();
  _message->SetText(Text);
}

void GameLoadingErrorPopupController::OnButtonClicked() {
  Hide(false);
  Dismissed();
}

}  // namespace Quarrow::GameLoading
