#pragma once

#include "framework/core/Error.h"
#include "game/popups/options/PopupOptionsViewPresenter.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace Quarrow::Social {
class IGoogle;
}
namespace KT::Common::UI::Popups::Controllers {

class PopupRateViewQueryController;

/// The options of the home map. What a switch says is heard at once, and is saved with the player.
class PopupOptionsViewController final : public PopupViewController {
 public:
  using Screen = std::shared_ptr<BaseViewController>;

  /// Opens the achievements, if there are any, and the question for a rating.
  PopupOptionsViewController(Screen achievements, std::shared_ptr<PopupRateViewQueryController> rating);

  void ShowView() override;
  void HideView() override;

 private:
  using Error = Quarrow::Base::Error;

  void InitViewData() override;
  void ShowTexts();
  void ShowAccounts();

  void SetIsMusicActive(bool isActive);
  void SetIsSoundEffectsActive(bool isActive);
  void OnRateButtonClicked();
  void OnHelpButtonClicked();
  void OnAchievementsButtonClicked();
  void OnFacebookButtonClicked();
  void OnFacebookLoggedIn(const Error& error);
  void OnGooglePlayButtonClicked();

  Screen _achievements;
  std::shared_ptr<PopupRateViewQueryController> _rating;
  /// Android's game service, or null.
  Quarrow::Social::IGoogle* _googlePlay;
  /// That of the present showing.
  Ref<PopupOptionsViewPresenter> _view;
  BackAction _backAction;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupOptionsViewController;
}
