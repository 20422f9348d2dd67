#include "game/ui/splash/SplashViewController.h"

#include "engine/resources/Assets.h"
#include "engine/ui/UIRoot.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/services/utilities/CustomerSupport.h"
#include "game/ui/splash/SplashScreenViewPresenter.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::SplashScreen::Controllers {

using Presenters::SplashScreenViewPresenter;

SplashViewController& SplashViewController::SetVersionText(std::string versionStr) {
  _versionText = std::move(versionStr);
  if (_presenter) _presenter->SetVersionText(_versionText);
  return *this;
}

SplashViewController& SplashViewController::ShowServerUrl(std::string url) {
  _serverUrl = std::move(url);
  if (_presenter) _presenter->SetServerUrl(_serverUrl);
  return *this;
}

Engine::UIRoot* SplashViewController::GetRoot() const {
  return _presenter ? _presenter->Get<Engine::UIRoot>() : nullptr;
}

void SplashViewController::ShowView() {
  InitViewData();
  _presenter->Show({this, [this] {
                      SetIsShown(true);
                      OnViewShown();
                    }});
}

void SplashViewController::HideView() {
  if (!_presenter) return;
  _presenter->Hide({this, [this] {
                      SetIsShown(false);
                      OnViewHidden();
                      Raise(SplashScreenEndEvent());
                      CleanViewData();
                    }});
}

void SplashViewController::InitViewData() {
  if (_presenter) return;
  const SceneObject* view = Engine::Copy(Views::LoadTemplate("SplashScreen/SplashScreenView"));
  _presenter = &Views::GetPresenter<SplashScreenViewPresenter>(*view);
  _presenter->SetVersionText(_versionText);
  _presenter->SetServerUrl(_serverUrl);
  _presenter->ButtonClicked.Add({this, [this] { ButtonClicked(); }});
  _presenter->ContactUsCLicked.Add({this, [this] { ContactUsClicked(); }});
  Listen<Events::SceneLoadedEvent>({this, &SplashViewController::OnBuildmapLoadedEvent});
}

void SplashViewController::CleanViewData() {
  StopListening<Events::SceneLoadedEvent>({this, &SplashViewController::OnBuildmapLoadedEvent});
  if (_presenter) Engine::Destroy(_presenter->GetObject());
  Engine::Assets::Get().UnloadUnused();
}

void SplashViewController::OnBuildmapLoadedEvent(const Events::SceneLoadedEvent& /*event*/) {
  HideView();
}

void SplashViewController::ShowStep(std::string text, float progress) {
  if (!_presenter) return;
  _presenter->SetLoadingLabelText(std::move(text));
  _presenter->UpdateBar(progress);
}

void SplashViewController::ShowStartConnection() {
  if (_presenter) _presenter->ShowLoadingScreen();
  ShowStep(LocalizeOr("HUD_SPLASH_WAITING_FOR_LOGIN_KEY", "Waking up Dragons"), 0.2f);
}

void SplashViewController::NotifySuccessfulLogin() {
  // The popup of a forced upgrade stays during the next login.
  if (_presenter && !_presenter->IsLoadingScreenShown()) _presenter->ShowLoadingScreen();
  ShowStep(LocalizeOr("HUD_SPLASH_WAITING_FOR_MAP_LOAD_KEY", "Loading Your Island"), 0.4f);
}

void SplashViewController::UpdateBuildmapLoadProgress(float progress) {
  if (_presenter) _presenter->UpdateBar(0.5f + 0.5f * progress);
}

void SplashViewController::NotifyBuildmapLoadFinished() {
  ShowStep(LocalizeOr("HUD_SPLASH_PREPARING_GAME_KEY", "Mining gems"), 1);
}

void SplashViewController::ShowConnectionErrorPopup(const std::string& errSignature) {
  if (!CanShowPopup()) return;
  _presenter->ShowLoginFailedPopup(
      LocalizeOr("HUD_CONNECTION_ERROR_TITLE_KEY", "Connection error"),
      LocalizeOr("HUD_CONNECTION_ERROR_MSG_KEY", "Please check your internet connection and try again"),
      LocalizeOr("HUD_CONNECTION_ERROR_BUTTON_KEY", "Retry"), errSignature);
}

void SplashViewController::ShowBattleErrorPopup(const std::string& title, const std::string& text) {
  if (CanShowPopup())
    _presenter->ShowLoginFailedPopup(title, text, LocalizeOr("HUD_CONNECTION_ERROR_BUTTON_KEY", "Retry"), {});
}

void SplashViewController::ShowInsecureConnectionPopup() {
  if (!CanShowPopup()) return;
  _presenter->ShowLoginFailedPopup(Localize("SPLASH_INSECURE_TITLE_KEY"),
                                   Localize("SPLASH_INSECURE_TEXT_KEY"),
                                   LocalizeOr("HUD_CONNECTION_ERROR_BUTTON_KEY", "Retry"), {});
}

void SplashViewController::ShowMaintenanceModePopup() {
  if (!CanShowPopup()) return;
  _presenter->ShowLoginFailedPopup(
      LocalizeOr("MAINTENANCE_MODE_TITLE_KEY", "MAINTENANCE IN PROGRESS"),
      LocalizeOr("MAINTENANCE_MODE_MESSAGE_KEY",
                 "Sorry! We are currently performing maintenance on our servers, please try again later."),
      LocalizeOr("MAINTENANCE_MODE_BUTTON_TEXT_KEY", "Retry"), {});
}

void SplashViewController::ShowForceUpgradeErrorPopup() {
  if (!CanShowPopup()) return;
  _presenter->ShowLoginFailedPopup(
      LocalizeOr("HUD_FORCEUPGRADE_ERROR_TITLE_KEY", "Upgrade needed!"),
      LocalizeOr("HUD_FORCEUPGRADE_ERROR_MSG_KEY", "You need get the latest version to continue playing"),
      LocalizeOr("HUD_FORCEUPGRADE_ERROR_BUTTON_KEY", "Go To Store"), {});
}

void SplashViewController::ShowLoginErrorPopup() {
  if (CanShowPopup()) _presenter->ShowContactUsPopup(CustomerSupport::IsAvailable());
}

}  // namespace KT::BuildMap::UI::SplashScreen::Controllers
