#pragma once

#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::UI::Popups::Controllers {

/// What the popups about rating the game have in common: how they lie over the map, and what the player's
/// answers lead to.
class RatePopupController : public PopupViewController {
 public:
  void HideView() override;

 protected:
  explicit RatePopupController(const std::string& templateName);

  /// `onBack` is what the back key answers.
  void ShowOverMap(Callback<void()> onBack);
  /// Tells analytics of an answer, or of a popup that was closed without one.
  void Track(const char* action) const;

  /// Opens the game's page in the store, and never asks again.
  void RateUs();
  /// Opens a conversation with support in place of the popup, and doesn't ask again for this version.
  void ContactSupport();
  void Close();

  /// The player has asked for the popup.
  bool _isManuallyOpened = false;

 private:
  BackAction _backAction;
};

}  // namespace KT::Common::UI::Popups::Controllers
