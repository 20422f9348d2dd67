/*
 * Runs the popups that appear when resources or workers are lacking or a purchase needs a yes, and
 * hands the choice back through callbacks. On showing, each takes the back key, lets the base show
 * the popup, fills the view and subscribes to its buttons; hiding releases the key. Showing twice
 * is ignored, so handlers aren't doubled. The shortage popups can also block the map's input, and
 * the pack popup lifts the resource bar, which has to be undone on closing. `ShortagePrompts`
 * opens the shortage popups for the city.
 */
#include "game/popups/resources/ResourcePopups.h"

#include "game/hud/HudServices.h"
#include "game/hud/MapHud.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/city/ResourceChecker.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

using Model::User::ResourceChecker;

/// Just above the popup.
constexpr int kDepthOfResourceBar = 1001;

}  // namespace

// ---- out of resources ----

PopupOutOfResourcesViewController::PopupOutOfResourcesViewController(MissingResource missing)
    : PopupViewController("Common/Popups/PopupOutOfResources"), _missing(std::move(missing)) {}

void PopupOutOfResourcesViewController::ShowView() {
  if (IsShown()) return;
  _backKey.Take({this, &PopupOutOfResourcesViewController::HandleExitButtonClicked});
  PopupViewController::ShowView();
  // Input blocked here is released in `Close`, not in `HideView`, so both have to test the same
  // flag.
  if (_missing.HandleMapHUD) {
    _guiController->IgnoreBuildmapInput(true);
    MapHud& hud = *ServiceLocator::GetMapHud();
    hud.ShowHUD(true);
    hud.ShowXP(TypeTransition::DIRECT_MOVE);
    hud.HideXP(TypeTransition::CHANGE_LAYER_PANEL);
  }
  GetView().SetResource(_missing.Type, _missing.Quantity, _missing.GemsCost);
  GetView().HandleBuyResourcesButtonClicked.Add({this, &PopupOutOfResourcesViewController::Buy});
  GetView().HandleGoToShopResourcesButtonClicked.Add({this, &PopupOutOfResourcesViewController::GoToShop});
}

void PopupOutOfResourcesViewController::HideView() {
  _backKey.Release();
  PopupViewController::HideView();
}

void PopupOutOfResourcesViewController::Close() {
  HideView();
  if (!_missing.HandleMapHUD) return;
  ServiceLocator::GetMapHud()->ShowHUD(true);
  _guiController->IgnoreBuildmapInput(false);
}

void PopupOutOfResourcesViewController::HandleExitButtonClicked() {
  // Runs a copy, so the callback may replace or clear `_exitCallback` while it is running. The
  // popup is still shown at that moment, whereas `Buy` and `GoToShop` close it first.
  Callback<void()>{_exitCallback}();
  Close();
}

// Closing first frees the back key and any blocked input before the opener's code runs, which may
// open a popup of its own.
void PopupOutOfResourcesViewController::Buy() {
  Close();
  _missing.Buy();
  _missing.ButtonPressed();
}

void PopupOutOfResourcesViewController::GoToShop() {
  Close();
  // The opener's own handler takes precedence. The shop opens only without one, and is given the
  // cost in gems.
  if (_missing.ButtonPressed) return _missing.ButtonPressed();
  ResourceChecker::OpenShopTreasure({}, _missing.GemsCost);
}

// ---- out of workers ----

PopupOutOfWorkersViewController::PopupOutOfWorkersViewController(int gemsCost, Callback<void()> callback)
    : PopupViewController("Common/Popups/PopupOutOfWorkers"),
      _gemsCost(gemsCost),
      _callback(std::move(callback)) {}

void PopupOutOfWorkersViewController::ShowView() {
  if (IsShown()) return;
  _backKey.Take({this, &PopupOutOfWorkersViewController::HandleExitButtonClicked});
  PopupViewController::ShowView();
  auto& view = GetPresenter<Presenters::PopupOutOfWorkersViewPresenter>();
  view.SetResource(_gemsCost);
  // Hides before the callback, so the opener's code finds the map's input released.
  view.GetGemsButton().ButtonClicked.Add({this, [this] {
                                            HideView();
                                            _callback();
                                          }});
  _guiController->IgnoreBuildmapInput(true);
}

void PopupOutOfWorkersViewController::HideView() {
  _backKey.Release();
  PopupViewController::HideView();
  // Needs no flag, unlike the out-of-resources popup: showing blocks the input unconditionally.
  _guiController->IgnoreBuildmapInput(false);
}

// ---- buying a pack ----

PopupBuyResourcesController::PopupBuyResourcesController(ResourceDeal deal, const std::string& namePurchase,
                                                         Callback<void()> callback)
    : PopupViewController("Common/Popups/PopupBuyResources", Localize(namePurchase)),
      _deal(std::move(deal)),
      _okCallback(std::move(callback)) {}

void PopupBuyResourcesController::ShowView() {
  if (IsShown()) return;
  _backKey.Take({this, &PopupBuyResourcesController::HideView});
  PopupViewController::ShowView();
  Raise(Events::ChangeDepthResourceBarEvent(kDepthOfResourceBar));
  auto& view = GetPresenter<Presenters::PopupBuyResourcesViewPresenter>();
  view.SetResource(_deal, CanPay());
  view.HandleBuyResourcesButtonClicked.Add({this, &PopupBuyResourcesController::Buy});
  // Any opening of the shop hides this popup, whoever caused it.
  Listen<Events::ShopOpenedEvent>({&view, [this](const auto&) { HideView(); }});
}

void PopupBuyResourcesController::HideView() {
  _backKey.Release();
  PopupViewController::HideView();
  Raise(Events::RestoreDepthResourceBarEvent(-1));
}

// Asked on showing and again at the click, since the balance can change in between. At a cost of
// 100, a player with 80 sees the cost coloured as unaffordable, but one who has 120 by the time of
// the click buys directly.
bool PopupBuyResourcesController::CanPay() const {
  return _userData->GetCity().CanPayResourcePrice(_deal.ToSpend, _deal.Cost);
}

void PopupBuyResourcesController::Buy() {
  if (CanPay()) {
    HideView();
    return _okCallback();
  }
  const auto finish = [this](bool isOk) {
    if (isOk) _okCallback();
  };
  // Gets the whole cost, not the difference: with 80 of 100 in hand it is given 100. The purchase
  // runs only if it reports true.
  _userData->GetCity().GetResourceChecker().NoResourcesAvailablePopup(_deal.ToSpend, _deal.Cost,
                                                                      {this, finish}, {}, true);
}

// ---- confirming ----

PopupConfirmResourcesViewController::PopupConfirmResourcesViewController(int gemsCost,
                                                                         Callback<void()> okCallback)
    : PopupViewController("Common/Popups/PopupConfirmResources",
                          Localize("HUD_POPUP_CONFIRM_GEMS_TITLE_KEY")),
      _gemsCost(gemsCost),
      _okCallback(std::move(okCallback)) {}

void PopupConfirmResourcesViewController::ShowView() {
  if (IsShown()) return;
  _backKey.Take({this, &PopupConfirmResourcesViewController::HandleExitButtonClicked});
  PopupViewController::ShowView();
  auto& view = GetPresenter<Presenters::PopupConfirmResourcesViewPresenter>();
  view.SetResource(_gemsCost);
  // Only the OK button runs `_okCallback`, so leaving by the back key confirms nothing.
  view.HandleOkButton.Add({this, [this] {
                             HideView();
                             _okCallback();
                           }});
}

void PopupConfirmResourcesViewController::HideView() {
  _backKey.Release();
  PopupViewController::HideView();
}

// ---- for the city ----

std::shared_ptr<PopupOutOfResourcesViewController> ShortagePrompts::ShowOutOfResources(
    MissingResource missing) {
  // Already shown when returned, so the caller can refill the view, as `ShowSpeedUp` does.
  auto popup = Make<PopupOutOfResourcesViewController>(std::move(missing));
  popup->ShowView();
  return popup;
}

void ShortagePrompts::ShowOutOfWorkers(int gemsCost, Callback<void()> accept) {
  Make<PopupOutOfWorkersViewController>(gemsCost, std::move(accept))->ShowView();
}

// Borrows the out-of-resources popup with gems as the type, which brings the gems sprite but also
// the shop button. `SetSpeedUp` then swaps the button and the texts, so it has to come last. For
// 25 gems the amount and the price are both set to 25; for 0 the amount is hidden.
void ShortagePrompts::ShowSpeedUp(SpeedUp speedUp) {
  const auto popup = ShowOutOfResources({.Type = Model::Game::Resource::Type::GEMS,
                                         .Quantity = speedUp.GemsCost,
                                         .GemsCost = speedUp.GemsCost,
                                         .Buy = speedUp.Accept,
                                         .HandleMapHUD = true,
                                         .ButtonPressed = {}});
  popup->GetView().SetSpeedUp(speedUp.Title, speedUp.Question, speedUp.Button, speedUp.GemsCost);
}

void ShortagePrompts::ShowGemsShop(Callback<void()> afterPurchase, int neededGems) {
  // Without a shop service nothing opens, and `afterPurchase` is dropped uncalled.
  if (const Service<HUD::IHudShop> shop; shop)
    shop->ShowGemsShop(HUD::IHudShop::OpenSource::MissingGems, std::move(afterPurchase), neededGems, true);
}

void ShortagePrompts::ShowSpeedUpPanel(Model::User::IMapBuilding& building) {
  ServiceLocator::GetUserData()->GetCity().GetResourceChecker().ShowSpeedUPPanel(
      building, Keys::HUD_SPEEDUP_WORK_KEY, Keys::HUD_SPEEDUP_WORK_FOR_KEY, Keys::HUD_BUTTON_SPEEDUP_KEY);
}

}  // namespace KT::Common::UI::Popups::Controllers
