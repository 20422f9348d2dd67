#pragma once

#include "game/player/Forward.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::UI::Popups::Controllers {

/// What a habitat's next level gives and takes. Missing gold is offered for gems; hammers have to be won.
class PopupUpgradeHabitatViewController final : public PopupViewController {
 public:
  /// The player wants the upgrade and can pay for it. The popup has begun to close.
  Event<> OnGoldUpgrade;

  /// The building has a next level.
  explicit PopupUpgradeHabitatViewController(
      std::shared_ptr<const Model::User::Buildings::BuildingInstance> building);

  void ShowView() override;
  void HideView() override;
  /// Whether the player has yet to reach this level, which a tooltip should say at once.
  bool ShowHQTooltipAtStart(int amountNeeded) const;

 private:
  const Model::User::BuildingModel& GetNextModel() const;
  int GetMissingHammers() const;
  void OnUpgradeButtonTouch();
  void Upgrade();

  std::shared_ptr<const Model::User::Buildings::BuildingInstance> _building;
  BackAction _backKey;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupUpgradeHabitatViewController;
}
