#pragma once

#include "game/player/city/CityServices.h"
#include "game/popups/resources/ResourcePopupViews.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

/// The popups about resources that the player lacks or is about to spend. They work out no price and take no
/// payment: they tell their opener what the player has chosen.
namespace KT::Common::UI::Popups::Controllers {

using Presenters::ResourceDeal;

/// Offers what is missing for gems, or the shop where gems are missing.
class PopupOutOfResourcesViewController final : public PopupViewController {
 public:
  using MissingResource = Model::User::IShortagePrompts::MissingResource;

  explicit PopupOutOfResourcesViewController(MissingResource missing);

  void ShowView() override;
  void HideView() override;
  void HandleExitButtonClicked() override;
  Presenters::PopupOutOfResourcesViewPresenter& GetView() const {
    return GetPresenter<Presenters::PopupOutOfResourcesViewPresenter>();
  }

 private:
  /// The map's input can be released only once the popup has left the stack.
  void Close();
  void Buy();
  void GoToShop();

  MissingResource _missing;
  BackAction _backKey;
};

/// Offers to finish the running work for gems, so that the next can begin.
class PopupOutOfWorkersViewController final : public PopupViewController {
 public:
  PopupOutOfWorkersViewController(int gemsCost, Callback<void()> callback);

  void ShowView() override;
  void HideView() override;

 private:
  int _gemsCost;
  Callback<void()> _callback;
  BackAction _backKey;
};

/// Confirms the purchase of a pack from the shop. It stays open while the player is sent for what is missing.
class PopupBuyResourcesController final : public PopupViewController {
 public:
  /// `namePurchase` is the key of the title. The callback makes the purchase.
  PopupBuyResourcesController(ResourceDeal deal, const std::string& namePurchase, Callback<void()> callback);

  void ShowView() override;
  void HideView() override;

 private:
  bool CanPay() const;
  void Buy();

  ResourceDeal _deal;
  Callback<void()> _okCallback;
  BackAction _backKey;
};

/// Asks before gems are spent.
class PopupConfirmResourcesViewController final : public PopupViewController {
 public:
  PopupConfirmResourcesViewController(int gemsCost, Callback<void()> okCallback);

  void ShowView() override;
  void HideView() override;

 private:
  int _gemsCost;
  Callback<void()> _okCallback;
  BackAction _backKey;
};

/// Opens these popups for the player's city.
class ShortagePrompts final : public Model::User::IShortagePrompts {
 public:
  std::shared_ptr<PopupOutOfResourcesViewController> ShowOutOfResources(MissingResource missing) override;
  void ShowOutOfWorkers(int gemsCost, Callback<void()> accept) override;
  void ShowSpeedUp(SpeedUp speedUp) override;
  void ShowGemsShop(Callback<void()> afterPurchase, int neededGems) override;

  /// For the popups of a building that is being upgraded. The gems are counted again when the player accepts.
  static void ShowSpeedUpPanel(Model::User::IMapBuilding& building);
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupBuyResourcesController;
using Common::UI::Popups::Controllers::PopupConfirmResourcesViewController;
using Common::UI::Popups::Controllers::PopupOutOfWorkersViewController;
using Common::UI::Popups::Controllers::ResourceDeal;
using Common::UI::Popups::Controllers::ShortagePrompts;
}  // namespace KT
