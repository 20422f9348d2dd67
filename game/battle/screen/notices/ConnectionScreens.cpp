#include "game/battle/screen/notices/ConnectionScreens.h"

#include "engine/scene/World.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/scenes/ISceneController.h"
#include "game/ui/connection/NoConnectionController.h"
#include "game/ui/errors/PopupErrorViewController.h"
#include "game/ui/loading/SceneTransitionManager.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/root/UICamerasController.h"
#include "game/ui/splash/SplashScreenViewPresenter.h"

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
  // The splash screen would cover the popup. The button of its own notice restarts the game, too.
  const auto* splash = Engine::Find<BuildMap::UI::SplashScreen::Presenters::SplashScreenViewPresenter>();
  if (splash && splash->IsShown()) {
    Events::FirstSceneFailedEvent failure;
    failure.Title = popup.Title;
    failure.Text = popup.Description;
    return Raise(failure);
  }
  // Between two scenes there is no place for a popup.
  if (!UICamerasController::GetRoot()) return Callback<void()>{popup.OnButton}();
  const auto controller = Make<PopupErrorViewController>(popup.Title, popup.Description, popup.ButtonText,
                                                         popup.OnButton, popup.IsReconnectingFromLogin);
  controller->SetWayOn(popup.WayOn);
  controller->ShowView();
  if (popup.IsAboveLoadingScreen) controller->GetPopupViewPresenter()->SetLayer("LoadingHUD");
}

void ConnectionScreens::ReturnToLeagues() {
  ServiceLocator::GetUserData()->ComingFromBattle = Model::User::UserData::ComingFromScene::LeagueAndRewards;
  SceneTransitionManager::ReturnToBuildmapScene(SceneNames::kBuildmap, false);
}

void ConnectionScreens::SetLoadingProgress(const std::string& text, float progress) {
  SceneTransitionManager::GetInstance().UpdateLoadProgress(text, progress);
}

}  // namespace KT::Common::Services
