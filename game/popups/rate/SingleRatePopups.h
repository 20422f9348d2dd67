/*
 * Declares two rating popups with one button each, which take their answers from
 * `RatePopupController` and treat the exit button like the back key, as a close without an answer.
 */
#pragma once

#include "game/popups/rate/RatePopupController.h"

// Two popups that offer one of the query's answers each.
namespace KT::Common::UI::Popups::Controllers {

class PopupRateViewContactController final : public RatePopupController {
 public:
  PopupRateViewContactController() : RatePopupController("PopupRateViewContact") {}
  void ShowView() override;
  void HandleExitButtonClicked() override { Close(); }
};

class PopupRateViewRateController final : public RatePopupController {
 public:
  PopupRateViewRateController() : RatePopupController("PopupRateViewRateOnly") {}
  void ShowView() override;
  // Adds the return of the XP panel to each way out, since the button, the back key and the exit
  // button all end here.
  void HideView() override;
  void HandleExitButtonClicked() override { Close(); }
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupRateViewContactController;
using Common::UI::Popups::Controllers::PopupRateViewRateController;
}  // namespace KT
