#pragma once

#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::UI::Popups::Controllers {

/// The connection has stayed lost. Its button restarts the game.
class PopupNoConnectionViewController final : public PopupViewController {
 public:
  PopupNoConnectionViewController();

  void HideView() override;

 private:
  void InitViewData() override;
  void OnRestartGameButtonClicked();

  BackAction _backAction;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupNoConnectionViewController;
}
