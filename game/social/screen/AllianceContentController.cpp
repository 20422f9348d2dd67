#include "game/social/screen/AllianceContentController.h"

#include "game/social/screen/AllianceViewContentPresenter.h"
#include "game/social/screen/AllianceViewController.h"

namespace KT::BuildMap::UI::Alliance::Controllers {

AllianceContentController::AllianceContentController(AllianceViewController& screen,
                                                     AllianceViewContentPresenter& presenter)
    : _viewPresenter(&presenter), _screen(&screen) {}

AllianceViewPresenter& AllianceContentController::GetFrame() const {
  return GetScreen().GetViewPresenter();
}

void AllianceContentController::ReloadData() {
  RegisterListeners();
  _viewPresenter->GetObject()->SetIsActive(true);
  _viewPresenter->Show(*this);
}

void AllianceContentController::HideContent() {
  UnregisterListeners();
  _viewPresenter->HideWithoutTransition();
  _viewPresenter->GetObject()->SetIsActive(false);
}

}  // namespace KT::BuildMap::UI::Alliance::Controllers
