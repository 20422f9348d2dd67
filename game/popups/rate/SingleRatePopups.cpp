/*
 * Opens each single-answer popup over the map and wires its one button, doing nothing while the
 * popup is shown so that no handler is added twice.
 */
#include "game/popups/rate/SingleRatePopups.h"

#include "game/hud/MapHud.h"
#include "game/popups/rate/RatePopupViews.h"
#include "game/services/ServiceLocator.h"

namespace KT::Common::UI::Popups::Controllers {

void PopupRateViewContactController::ShowView() {
  if (IsShown()) return;
  ShowOverMap({this, &PopupRateViewContactController::Close});
  auto& view = GetPresenter<PopupRateViewContactPresenter>();
  view.SetEventsButtons();
  view.ContactButtonClicked.Add({this, &PopupRateViewContactController::ContactSupport});
}

void PopupRateViewRateController::ShowView() {
  if (IsShown()) return;
  ShowOverMap({this, &PopupRateViewRateController::Close});
  auto& view = GetPresenter<PopupRateViewRatePresenter>();
  view.SetEventsButtons();
  // `RateUs` doesn't hide the popup, while `ContactSupport` does, hence the extra step here.
  view.RateUsButtonClicked.Add({this, [this] {
                                  RateUs();
                                  HideView();
                                }});
}

void PopupRateViewRateController::HideView() {
  // Checked here as well: the base returns silently when the popup is hidden, and `ShowXP` would
  // still run.
  if (!IsShown()) return;
  RatePopupController::HideView();
  ServiceLocator::GetMapHud()->ShowXP(TypeTransition::CHANGE_LAYER_PANEL);
}

}  // namespace KT::Common::UI::Popups::Controllers
