#include "framework/services/loading/GameErrorHandler.h"

#include "framework/core/Log.h"
#include "framework/gui/control/UIStackController.h"
#include "framework/services/alert/NativeAlertViews.h"
#include "framework/services/appevents/QuarrowAppEvents.h"
#include "framework/services/loading/ErrorPopups.h"
#include "framework/services/locale/Localization.h"

namespace Quarrow::GameLoading {

using Base::Error;
using Login::LinkConfirmDecision;

namespace {

constexpr LinkConfirmDecision kLinkButtons[] = {LinkConfirmDecision::Keep, LinkConfirmDecision::Change,
                                                LinkConfirmDecision::Cancel};

std::string GetRetryText(const Locale::Localization& locale) {
  return locale.Get("game_errors.retry_button", "Retry");
}

}  // namespace

GameErrorHandler::GameErrorHandler(std::shared_ptr<Alert::IAlertView> alert, Locale::Localization* locale,
                                   AppEvents::IAppEvents* appEvents, FindPopups findPopups)
    : _alert(alert ? std::move(alert) : Engine::Make<Alert::AlertView>()),
      _locale(locale ? locale : &Locale::Localization::GetDefault()),
      _appEvents(appEvents),
      _findPopups(std::move(findPopups)),
      _popups(FindPopupStack()),
      _debug(Base::DebugUtils::IsDebugBuild()) {
  if (!appEvents) {
    _ownEvents = Engine::Make<AppEvents::QuarrowAppEvents>(nullptr);
    _appEvents = _ownEvents.get();
  }
  _appEvents->LevelWasLoaded.Add({this, &GameErrorHandler::OnLevelWasLoaded});
}

GameErrorHandler::~GameErrorHandler() {
  if (_ownEvents) _ownEvents->Dispose();
}

void GameErrorHandler::Dispose() {
  if (_appEvents) _appEvents->LevelWasLoaded.Remove({this, &GameErrorHandler::OnLevelWasLoaded});
}

Engine::Ref<GUIControl::UIStackController> GameErrorHandler::FindPopupStack() const {
  return _findPopups();
}

void GameErrorHandler::ShowUpgrade(const Login::UpgradeData& data, Engine::Callback<void(bool)> finished) {
  const bool isForced = data.Type == Login::UpgradeType::Forced;
  Message message{isForced ? _locale->Get("game_errors.force_upgrade_title", "Force Upgrade")
                           : _locale->Get("game_errors.suggested_upgrade_title", "Suggested Upgrade"),
                  data.Message,
                  _signature,
                  {_locale->Get("game_errors.upgrade_button", "Upgrade")}};
  if (!isForced) message.Buttons.push_back(_locale->Get("game_errors.upgrade_later_button", "Later"));
  ShowAlert(std::move(message),
            {this, [isForced, finished](int button) { finished(isForced || button == 0); }});
}

void GameErrorHandler::ShowSync(const Error& error) {
  ShowNotice(
      {_locale->Get("game_errors.sync_title", "Syncronization Error"),
       _locale->Get("game_errors.sync_message",
                    "There was a problem syncronizing the game state with the server. The game will be "
                    "restarted."),
       GetSignatureWithCode(error),
       {_locale->Get("game_errors.sync_button", "Ok")}},
      {this, [this] { RestartGame(*_appEvents); }});
}

void GameErrorHandler::ShowMaintenance(const Login::MaintenanceData& data, Action finished) {
  const auto choose = [this](const std::string& given, const char* key, const char* standard) {
    return given.empty() ? _locale->Get(key, standard) : given;
  };
  const std::string title = choose(data.Title, "game_errors.maintenance_mode_title", "Maintenance Mode");
  const std::string text =
      choose(data.Message, "game_errors.maintenance_mode_message",
             "We are performing scheduled maintenance.\nWe should be back online shortly.");
  const std::string button = choose(data.Button, "game_errors.maintenance_mode_button", "Ok");
  if (!_popups) return ShowNotice({title, text, _signature, {button}}, std::move(finished));

  auto* popup =
      _popups->CreateChild<MaintenanceModePopupController>(MaintenanceModePopupController::kTemplate);
  popup->SetTitleText(title);
  popup->SetMessageText(text);
  popup->SetButtonText(button);
  popup->SetSignature(_signature);
  popup->Dismissed = std::move(finished);
  _popups->Push(popup);
}

void GameErrorHandler::ShowConnection(const Error& error, Action finished) {
  Message message{
      _locale->Get("game_errors.connection_error_title", "Connection Error"),
      GetErrorText(error,
                   _locale->Get("game_errors.connection_error_message",
                                "Could not reach the server. Please check your connection and try again.")),
      GetSignatureWithCode(error),
      {GetRetryText(*_locale)}};
  if (_debug) message.Buttons.push_back("Skip");
  ShowNotice(std::move(message), std::move(finished));
}

void GameErrorHandler::ShowInvalidSecurityToken(Action restart) {
  if (!_popups) return;
  auto* popup = _popups->CreateChild<InvalidSecurityTokenPopupController>(
      InvalidSecurityTokenPopupController::kTemplate);
  popup->Localization = _locale;
  popup->Restart = std::move(restart);
  popup->SetSignature(_signature);
  _popups->Push(popup);
}

void GameErrorHandler::ShowLogin(const Error& error, Action finished) {
  ShowNotice(
      {_locale->Get("gameloading.response_error_title", "Login Error"),
       GetErrorText(error, _locale->Get("gameloading.response_error_message",
                                        "There was an unknown error logging in. Please try again later.")),
       GetSignatureWithCode(error),
       {GetRetryText(*_locale)}},
      std::move(finished));
}

void GameErrorHandler::ShowLink(Login::ILink&, Login::LinkConfirmType,
                                const std::shared_ptr<Attributes::Attr>&,
                                const Login::ConfirmBackLinkDelegate& cbk) {
  const auto onResult = [cbk](int button) {
    const bool isButton = button >= 0 && button < std::ssize(kLinkButtons);
    cbk(isButton ? kLinkButtons[button] : LinkConfirmDecision::Cancel);
  };
  ShowAlert({_locale->Get("game_errors.confirm_link_title", "Confirm Link accounts"),
             _locale->Get("game_errors.confirm_link_message", "Choose which account should be linked"),
             _signature,
             {_locale->Get("game_errors.confirm_link_button_keep", "Keep"),
              _locale->Get("game_errors.confirm_link_button_change", "Change"),
              _locale->Get("game_errors.confirm_link_button_cancel", "Cancel")}},
            {this, onResult});
}

void GameErrorHandler::ShowAlert(Message message, Alert::ResultDelegate onResult) const {
  const auto alert = _alert->Clone();
  alert->SetTitle(std::move(message.Title));
  alert->SetMessage(std::move(message.Text));
  alert->SetSignature(std::move(message.Signature));
  alert->SetButtons(std::move(message.Buttons));
  alert->Show(std::move(onResult));
}

void GameErrorHandler::ShowNotice(Message message, Action finished) {
  ShowAlert(std::move(message), {this, [finished](int) { finished(); }});
}

std::string GameErrorHandler::GetErrorText(const Error& error, std::string general) const {
  std::string text = _debug ? error.ToString() : _locale->Get(error);
  return text.empty() ? std::move(general) : std::move(text);
}

std::string GameErrorHandler::GetSignatureWithCode(const Error& error) const {
  return _signature + '-' + std::to_string(error.Code);
}

}  // namespace Quarrow::GameLoading
