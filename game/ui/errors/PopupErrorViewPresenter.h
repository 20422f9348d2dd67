#pragma once

#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/ui/popups/PopupViewPresenter.h"

namespace KT::Common::UI::Popups::Presenters {

/// An error with one button, which restarts the game unless there is another way on. Where the loading screen
/// is up, it stands above that, and stays when that goes.
class PopupErrorViewPresenter final : public PopupViewPresenter {
 public:
  void SetTexts(std::string title, std::string description, std::string buttonText);
  /// Runs before the restart.
  void SetErrorCallback(Callback<void()> callback) { _callbackButton = std::move(callback); }
  /// In place of the restart.
  void SetWayOn(Callback<void()> wayOn) { _wayOn = std::move(wayOn); }
  /// It then moves above the loading screen even while that is transparent.
  void SetIsErrorFromLogin(bool errorFromLogin) { _isReconnectingFromLogin = errorFromLogin; }

  void Show(Callback<void()> endAnimationCallback = {}) override;
  void OnOkButton();

 private:
  void AwakeEngineMsg() override;
  Routine MoveAboveLoadingScreen();

  Ref<Label> _descriptionLabel;
  Ref<ButtonViewPresenter> _okButton;
  Callback<void()> _callbackButton;
  Callback<void()> _wayOn;
  bool _isReconnectingFromLogin = false;

  BOOST_DESCRIBE_CLASS(PopupErrorViewPresenter, (PopupViewPresenter), (), (), (_descriptionLabel, _okButton))
};

}  // namespace KT::Common::UI::Popups::Presenters
