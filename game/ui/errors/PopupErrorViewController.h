#pragma once

#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::UI::Popups::Controllers {

/// Says that something has failed. Its button closes it and restarts the game, or goes another way on; until
/// then the map takes no touches. The callback runs only when a close button is pressed instead.
class PopupErrorViewController : public PopupViewController {
 public:
  explicit PopupErrorViewController(Callback<void()> callback = {});
  PopupErrorViewController(std::string title, std::string description, std::string buttonText,
                           Callback<void()> callback = {}, bool isReconnectingFromLogin = false);

  /// Counts from the next show on.
  void SetupValues(std::string title, std::string description, std::string buttonText,
                   Callback<void()> callback);

  /// What the button does in place of the restart, from the next show on.
  void SetWayOn(Callback<void()> wayOn) { _wayOn = std::move(wayOn); }

  void ShowView() override;
  void HideView() override;

 private:
  virtual bool HidesBeforeRestart() const { return true; }

  std::string _description;
  std::string _buttonText;
  bool _isReconnectingFromLogin;
  Callback<void()> _wayOn;
  BackAction _backAction;
};

/// The same for a command that the backend has refused. It stays on the screen until the restart removes it.
class PopupSyncErrorViewController final : public PopupErrorViewController {
 public:
  explicit PopupSyncErrorViewController(Callback<void()> callback = {});
  using PopupErrorViewController::PopupErrorViewController;

 private:
  bool HidesBeforeRestart() const override { return false; }
};

/// The same where no answer has come in time, which is the connection's fault. The text tells what becomes of
/// the thing that was asked for.
std::shared_ptr<PopupSyncErrorViewController> MakeNoAnswerPopup(const std::string& textKey,
                                                                Callback<void()> callback = {});

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::MakeNoAnswerPopup;
using Common::UI::Popups::Controllers::PopupErrorViewController;
using Common::UI::Popups::Controllers::PopupSyncErrorViewController;
}  // namespace KT
