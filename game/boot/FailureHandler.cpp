#include "game/boot/FailureHandler.h"

#include "engine/platform/Platform.h"
#include "framework/attributes/AttrDic.h"
#include "framework/backend/http/HttpResponse.h"
#include "framework/core/Log.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/support/IHelpshift.h"
#include "game/battle/driver/BattleController.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/BackendGameStateProvider.h"
#include "game/ui/errors/PopupErrorViewController.h"
#include "game/ui/root/UICamerasController.h"
#include "game/ui/splash/SplashViewController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::Services {
namespace {

using Quarrow::Login::ErrorType;
using Quarrow::Utils::Format;

void Restart() {
  ServiceLocator::GetAppEvents()->TriggerGameWillRestart();
}

void ContactSupport() {
  if (const auto support = ServiceLocator::GetHelpshift()) support->ShowConversation();
}

}  // namespace

FailureHandler::FailureHandler(ILoginService& login, Providers::BackendGameStateProvider& state,
                               Splash* splash)
    : _login(login), _splash(splash) {
  login.LoginError.Add({this, &FailureHandler::OnLoginError});
  login.ForceUpgrade.Add({this, &FailureHandler::OnForceUpgradeRequired});
  state.GameStateParsingError.Add({this, &FailureHandler::OnGameStateParsingError});
  state.GameStateSyncError.Add({this, &FailureHandler::OnGameStateSyncError});
  state.GameStateDataChanged.Add({this, &FailureHandler::OnGameDataChanged});
  Listen<Events::SceneLoadedEvent>({this, [this](const Events::SceneLoadedEvent&) { ShowPopup(); }});
  Listen<Events::FirstSceneFailedEvent>(
      {this, [this](const auto& failure) { OnFirstSceneFailed(failure.Title, failure.Text); }});
  if (!splash) return;
  splash->ButtonClicked.Add({this, [this] { Callback<void()>{_splashButton}(); }});
  splash->ContactUsClicked.Add(&ContactSupport);
  splash->ViewHidden.Add({this, &FailureHandler::ShowPopup});
}

// ---- on the splash screen ----

void FailureHandler::OnLoginError(ErrorType errorType, const Quarrow::Base::Error& errorMsg,
                                  const ILoginService::AttrPointer& data) {
  const auto details = data ? data->AsDic() : Make<Quarrow::Attributes::AttrDic>();
  Events::LoginErrorEvent event;
  event.ErrorCode = details->GetValue("http_code")->ToString();
  event.ErrorType = Engine::GetEnumName(errorType);
  event.ErrorDescription = errorMsg.Msg;
  LOG_E(Format("{0} ({1}): {2}\n{3}", event.ErrorType, event.ErrorCode, errorMsg, *details));
  Raise(event);
  if (!_splash) {
    LOG_E("Login error, trying again");
    return Restart();
  }

  _splashButton = {this, &FailureHandler::RetryLogin};
  constexpr int kInsecure = static_cast<int>(Quarrow::Network::HttpResponse::StatusCodeType::SSLError);
  if (details->Get<int>("http_code") == kInsecure) {
    _splash->ShowInsecureConnectionPopup();
  } else if (errorType == ErrorType::Connection) {
    _splash->ShowConnectionErrorPopup(details->GetValue("signature")->ToString());
  } else if (errorType == ErrorType::MaintenanceMode) {
    _splash->ShowMaintenanceModePopup();
  } else if (errorType != ErrorType::LinkLogin && errorType != ErrorType::Link &&
             errorType != ErrorType::LinkParse) {
    _splash->ShowLoginErrorPopup();
  }
}

void FailureHandler::OnForceUpgradeRequired(const std::string& storeUrl) {
  LOG_E("[ERROR] Force upgrade required. App Url: " + storeUrl);
  if (storeUrl.empty()) LOG_E("Force upgrade URL is null or empty!");
  if (!_splash) {
    LOG_E("Force Upgrade required but splash screen is not ready: opening app store:" + storeUrl);
    Engine::OpenUrl(storeUrl);
    return;
  }
  _splashButton = {this, [this, storeUrl] {
                     if (!storeUrl.empty()) Engine::OpenUrl(storeUrl);
                     // Whoever comes back without the new version still finds the popup.
                     _login.TryLogin();
                   }};
  _splash->ShowForceUpgradeErrorPopup();
}

void FailureHandler::OnGameStateParsingError(const Providers::GameStateParsingErrorArgs& e) {
  LOG_E(Format("Couldn't parse {0}Data try login in again\n{1}", e.GameDataFailed ? "Game" : "User",
               e.InnerException));
  if (!_splash) return Restart();
  _splashButton = {this, &FailureHandler::RetryLogin};
  _splash->ShowLoginErrorPopup();
}

void FailureHandler::OnFirstSceneFailed(const std::string& title, const std::string& text) {
  if (!_splash) return Restart();
  _splashButton = &Restart;
  text.empty() ? _splash->ShowConnectionErrorPopup() : _splash->ShowBattleErrorPopup(title, text);
}

void FailureHandler::RetryLogin() {
  _splashButton = nullptr;
  _popup = nullptr;
  _splash->ShowStartConnection();
  _login.TryLogin();
}

// ---- in play ----

void FailureHandler::OnGameStateSyncError() {
  LOG_E("Game State sync error");
  if (!_popup) _popup = Make<PopupSyncErrorViewController>(&Restart);
  ShowPopup();
}

void FailureHandler::OnGameDataChanged() {
  LOG_E("Game data changed");
  // The player may go on elsewhere, and each new session here would end the one there.
  if (const auto connection = ServiceLocator::GetConnectionManager()) connection->Disconnect();
  if (!_popup) {
    _popup = Make<PopupErrorViewController>(Localize("CONFIG_CHANGES_TITLE"),
                                            Localize("CONFIG_CHANGES_DESCRIPTION"),
                                            Localize("HUD_BUTTON_OK_KEY"), &Restart);
  }
  ShowPopup();
}

void FailureHandler::ShowPopup() {
  if (!_popup || _popup->IsShown()) return;
  // Behind the splash screen nobody would see it, and a restart at once might never end.
  if (_splash && _splash->IsShown()) return OnFirstSceneFailed();
  if (!UICamerasController::GetRoot()) return Restart();
  // A battle needs no session before its end, and its result is read first.
  if (ServiceLocator::GetBattleController()) return;
  _popup->ShowView();
}

}  // namespace KT::Common::Services
