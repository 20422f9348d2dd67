#pragma once

#include "game/ui/popups/base/PopupViewController.h"

namespace KT::Common::UI::Popups::Controllers {

/// The connection has stayed lost. Its button restarts the game.
class PopupNoConnectionViewController final : public PopupViewController {
 public:
  PopupNoConnectionViewController();

 private:
  void InitViewData() override;
  void OnRestartGameButtonClicked();
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupNoConnectionViewController;
}
