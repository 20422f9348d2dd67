#pragma once

#include "game/player/Forward.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::UI::Popups::Controllers {

/// The castle's level and health. A tutorial may forbid closing it.
class PopupUpgradeHeadquarterViewController final : public PopupViewController {
 public:
  /// The callback runs whenever the player tries to close it.
  explicit PopupUpgradeHeadquarterViewController(
      std::shared_ptr<const Model::User::Buildings::BuildingInstance> building,
      Callback<void()> closePopupCallback = {});

  void ShowView() override;
  void HideView() override;
  void HandleExitButtonClicked() override;
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;
  /// For `ViewHidden`, where the building's buttons are to go with the popup. It hears that only once.
  void HideBottomButtonsOnHide();

 private:
  std::shared_ptr<const Model::User::Buildings::BuildingInstance> _building;
  Callback<void()> _closePopupCallback;
  BackAction _backKey;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupUpgradeHeadquarterViewController;
}
