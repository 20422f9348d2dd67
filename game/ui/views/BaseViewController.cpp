#include "game/ui/views/BaseViewController.h"

#include "game/services/ServiceLocator.h"
#include "game/ui/notifications/NotificationDispatcher.h"
#include "game/ui/root/GUIController.h"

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

void BaseViewController::EnterViewStack() {
  if (!_guiController) return;
  _guiController->RegisterViewController(*this);
  // They would lie on its title, its tabs and its badges.
  const auto notices = ServiceLocator::GetNotificationDispatcher();
  if (notices && IsBlocking3dView()) notices->MakeWay();
}

void BaseViewController::LeaveViewStack() {
  if (_guiController) _guiController->UnregisterViewController(*this);
}

}  // namespace KT::BuildMap::UI::Common::Controllers
