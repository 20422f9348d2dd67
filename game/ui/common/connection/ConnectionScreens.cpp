#include "game/ui/common/connection/ConnectionScreens.h"

#include "game/services/ServiceLocator.h"
#include "game/services/scenes/SceneTransitionManager.h"
#include "game/ui/common/connection/NoConnectionController.h"
#include "game/ui/common/root/GUIController.h"
#include "game/ui/popups/errors/PopupErrorViewController.h"

namespace KT::Common::Services {
namespace {

BuildMap::UI::NoConnection::Controllers::NoConnectionController* FindIndicator() {
  const auto gui = ServiceLocator::GetGUIController();
  return gui ? gui->GetNoConnectionController() : nullptr;
}

}  // namespace

void ConnectionScreens::PrepareForBattle() {
  ServiceLocator::GetGUIController()->Init().CreateNoConnectionController(false);
}

void ConnectionScreens::RenewIndicator() {
  ServiceLocator::GetGUIController()->CreateNoConnectionController(true);
}

bool ConnectionScreens::IsIndicatorShown() const {
  const auto* indicator = FindIndicator();
  return indicator && indicator->IsShown();
}

void ConnectionScreens::ShowConnectedIcon() {
  if (auto* indicator = FindIndicator()) indicator->ShowConnectedIcon();
}

void ConnectionScreens::ShowNotConnectedIcon(bool showErrorMessageIfTimesOut) {
  if (auto* indicator = FindIndicator()) indicator->ShowNotConnectedIcon(showErrorMessageIfTimesOut);
}

void ConnectionScreens::ShowError(const ErrorPopup& popup) {
  const auto controller = Make<PopupErrorViewController>(popup.Title, popup.Description, popup.ButtonText,
                                                         popup.OnButton, popup.IsReconnectingFromLogin);
  controller->ShowView();
  if (popup.IsAboveLoadingScreen) controller->GetPopupViewPresenter()->SetLayer("LoadingHUD");
}

void ConnectionScreens::SetLoadingProgress(const std::string& text, float progress) {
  SceneTransitionManager::GetInstance().UpdateLoadProgress(text, progress);
}

}  // namespace KT::Common::Services
