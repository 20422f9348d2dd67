/*
 * Takes a view through showing and hiding in a fixed order: the view stack, its data, its
 * presenters, the shown flag and last the hook, which can thus rely on all the others.
 */
#include "game/ui/common/views/BaseViewController.h"

#include "game/ui/common/root/GUIController.h"

namespace KT::BuildMap::UI::Common::Controllers {

void BaseViewController::ShowView() {
  EnterViewStack();
  InitViewData();
  ShowViewPresenters();
  SetIsShown(true);
  OnViewShown();
}

void BaseViewController::HideView() {
  LeaveViewStack();
  CleanViewData();
  HideViewPresenters();
  SetIsShown(false);
  OnViewHidden();
}

// Without an interface root the view still shows, but on no stack.
void BaseViewController::EnterViewStack() {
  if (_guiController) _guiController->RegisterViewController(*this);
}

void BaseViewController::LeaveViewStack() {
  if (_guiController) _guiController->UnregisterViewController(*this);
}

}  // namespace KT::BuildMap::UI::Common::Controllers
