#pragma once

#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::UI::Popups::Controllers {

/// A popup over the alliances' screen, with which it closes. The back key closes it too.
class AlliancePopupController : public PopupViewController {
 public:
  explicit AlliancePopupController(const std::string& name, std::string title = {});

  void ShowView() override;
  /// Harmless when it is closed.
  void HideView() override;

 private:
  BackAction _backAction;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::AlliancePopupController;
}
