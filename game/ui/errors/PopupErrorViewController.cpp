/*
 * Keeps the texts and callbacks of the error popups and hands them to the presenter at each show.
 * SetupValues only stores, so an open popup doesn't change. ShowView takes the back action and
 * blocks the map's input, and HideView gives both back, so the two must stay paired.
 */
#include "game/ui/errors/PopupErrorViewController.h"

#include "game/ui/errors/PopupErrorViewPresenter.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {

// Uses fixed texts that don't pass through Localize, unlike the popups further down.
PopupErrorViewController::PopupErrorViewController(Callback<void()> callback)
    : PopupErrorViewController("NETWORK ERROR", "Oops! Something went wrong", "RESTART",
                               std::move(callback)) {}

PopupErrorViewController::PopupErrorViewController(std::string title, std::string description,
                                                   std::string buttonText, Callback<void()> callback,
                                                   bool isReconnectingFromLogin)
    : PopupViewController("Common/Popups/PopupErrorView"), _isReconnectingFromLogin(isReconnectingFromLogin) {
  SetupValues(std::move(title), std::move(description), std::move(buttonText), std::move(callback));
}

void PopupErrorViewController::SetupValues(std::string title, std::string description, std::string buttonText,
                                           Callback<void()> callback) {
  // The title and the exit callback are kept in members of the base class, the other two texts in
  // this one.
  _title = std::move(title);
  _description = std::move(description);
  _buttonText = std::move(buttonText);
  _exitCallback = std::move(callback);
}

void PopupErrorViewController::ShowView() {
  PopupViewController::ShowView();
  _backAction.Take({});
  _guiController->IgnoreBuildmapInput(true);
  auto& view = GetPresenter<Presenters::PopupErrorViewPresenter>();
  view.SetTexts(_title, _description, _buttonText);
  view.SetIsErrorFromLogin(_isReconnectingFromLogin);
  view.SetWayOn(_wayOn);
  // The presenter runs this before it restarts, so the popup hides first. For a sync error nothing
  // is handed over, and the popup stays up while the restart begins.
  if (HidesBeforeRestart()) view.SetErrorCallback({this, &PopupErrorViewController::HideView});
}

void PopupErrorViewController::HideView() {
  PopupViewController::HideView();
  _backAction.Release();
  // The controller is tested here though ShowView relies on it, so hiding also works when it is
  // gone.
  if (_guiController) _guiController->IgnoreBuildmapInput(false);
}

PopupSyncErrorViewController::PopupSyncErrorViewController(Callback<void()> callback)
    : PopupErrorViewController(Localize(Keys::POPUP_SYNC_ERROR_TITLE_KEY),
                               Localize(Keys::POPUP_SYNC_ERROR_TEXT_KEY),
                               Localize(Keys::POPUP_SYNC_ERROR_RESTART_KEY), std::move(callback)) {}

std::shared_ptr<PopupSyncErrorViewController> MakeNoAnswerPopup(const std::string& textKey,
                                                                Callback<void()> callback) {
  // Takes the sync popup for its habit of staying up. Only the title and text differ; the button
  // has the same label.
  return Make<PopupSyncErrorViewController>(Localize("HUD_OFFLINE_TITLE_KEY"), Localize(textKey),
                                            Localize(Keys::POPUP_SYNC_ERROR_RESTART_KEY),
                                            std::move(callback));
}

}  // namespace KT::Common::UI::Popups::Controllers
