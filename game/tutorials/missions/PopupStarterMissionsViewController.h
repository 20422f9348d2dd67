#pragma once

#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::UI::Popups::Controllers {

/// A new player's four missions, and the chest that they earn together. Its button leads to a battle until
/// all are complete, and then opens the chest.
class PopupStarterMissionsViewController final : public PopupViewController {
 public:
  PopupStarterMissionsViewController();

  void ShowView() override;
  void HideView() override;

 private:
  void InitViewData() override;
  void OnGoToBattleButtonClicked();
  void OnCollectRewardButtonClicked();

  BackAction _backAction;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupStarterMissionsViewController;
}
