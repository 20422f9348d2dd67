#pragma once

#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::UI::Popups::Presenters {
class PopupUpgradeCastleViewPresenter;
}

/// The popups that celebrate a level. Each hands the map back when it closes, unless something else still has
/// it.
namespace KT::Common::UI::Popups::Controllers {

class PopupUpgradeCastleController final : public PopupViewController {
 public:
  /// With `touchesAreLocked`, the map had been locked by somebody else, who will release it.
  explicit PopupUpgradeCastleController(bool touchesAreLocked);

  void ShowView() override;
  Presenters::PopupUpgradeCastleViewPresenter& GetViewPresenter() const;

 private:
  void ClosePopup();

  std::string _nameAsset;
  bool _touchesAreLocked;
};

/// The alliance's new tier, with the defences that it has unlocked since the player last looked.
class PopupUgradeAllianceController final : public PopupViewController {
 public:
  PopupUgradeAllianceController() : PopupViewController("Common/Popups/PopupUpgradeAlliance") {}

  /// The alliance is loaded.
  void ShowView() override;

 private:
  void ClosePopup(int tier);

  BackAction _backAction;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupUgradeAllianceController;
using Common::UI::Popups::Controllers::PopupUpgradeCastleController;
}  // namespace KT
