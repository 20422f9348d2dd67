#pragma once

#include "game/rewards/opening/ChestOpening.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::BuildMap::UI::Leagues {

/// Shows what a chest holds, and lets the player start its countdown, open it now for gems, or buy it.
class OpenRewardViewController final : public PopupViewController {
 public:
  // Set by whoever opens the popup.
  Callback<void()> GoToShop;
  Callback<void()> UnlockChestButtonEventHandler;
  Callback<void()> OpenChestButtonEventHandler;
  /// The reward screen of the chest has closed.
  Callback<void()> CloseChestButtonEventHandler;

  OpenRewardViewController(ChestUtils::Chest chest, ChestUtils::OpenedFrom openedFrom, bool fromShop);

  void ShowView() override;
  /// Harmless when it is closed.
  void HideView() override;
  void ChangeRootDepth(int depth);
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;

 private:
  Model::Shop::Price GetPrice() const;
  void OnStartUnlockButtonClicked();
  void OnSpeedupButtonClicked();
  void Open(Model::Shop::Price price);
  void OfferWhatIsMissing(Model::Shop::Price price);

  ChestUtils::Chest _chest;
  ChestUtils::OpenedFrom _openedFrom;
  bool _fromShop;
  BackAction _backAction;
};

}  // namespace KT::BuildMap::UI::Leagues

namespace KT {
using BuildMap::UI::Leagues::OpenRewardViewController;
}
