#pragma once

#include "game/social/accounts/IAccountChoice.h"
#include "game/social/accounts/SwitchAccountsViews.h"
#include "game/ui/popups/PopupViewController.h"

namespace Quarrow::Attributes {
class Attr;
}

namespace KT::Common::UI::Popups::Controllers {

/// The two popups through which the player chooses between two games. The back key does nothing meanwhile.
class AccountPopupController : public PopupViewController {
 public:
  using LinkedData = std::shared_ptr<Quarrow::Attributes::Attr>;

  void ShowView() override;
  void HideView() override;

 protected:
  /// `data` is what the backend tells of the linked account; it may be null.
  AccountPopupController(const std::string& templateName, const std::string& titleKey,
                         IAccountChoice& socialAccountLinking, LinkedData data);

  /// Hides the popup too.
  void Choose(bool keepsThisDevice);

  Ref<IAccountChoice> _socialAccountLinking;
  const LinkedData _data;
  /// Another popup takes over, and keeps the back key locked.
  bool _isGoingOn = false;
};

/// Both games, of which the larger one can be taken at once. The smaller one needs a second yes.
class PopupSwitchAccountsViewController final : public AccountPopupController {
 public:
  PopupSwitchAccountsViewController(IAccountChoice& socialAccountLinking, LinkedData data);

  void HandleExitButtonClicked() override;
  /// Lets the player leave without a choice, which logs the account out. While the popup is shown.
  void ShowExitButton();

  /// The game with the lower level, or of equal ones that with fewer cards. This device's if all is equal.
  bool IsLocalInfoLowerAccount() const;
  const InfoUserSaved& GetInfoUserCloud() const { return _infoUserCloud; }
  const InfoUserSaved& GetInfoUserLocal() const { return _infoUserLocal; }

 private:
  void InitViewData() override;
  void OnChosen(bool isThisDevice);

  const InfoUserSaved _infoUserCloud;
  const InfoUserSaved _infoUserLocal;
};

/// Asks whether the player really wants the smaller game.
class PopupSwitchAccountsConfirmViewController final : public AccountPopupController {
 public:
  PopupSwitchAccountsConfirmViewController(IAccountChoice& socialAccountLinking, LinkedData data,
                                           InfoUserSaved infoLowerUser, bool isInfoLocalLower);

 private:
  void InitViewData() override;
  void OnNoLoadIslandButtonClicked();

  const InfoUserSaved _infoLowerUser;
  const bool _isInfoLocalLower;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupSwitchAccountsConfirmViewController;
using Common::UI::Popups::Controllers::PopupSwitchAccountsViewController;
}  // namespace KT
