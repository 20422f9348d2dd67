#include "game/popups/options/PopupOptionsViewController.h"

#include "engine/platform/Platform.h"
#include "engine/ui/Pointer.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/services/support/IHelpshift.h"
#include "framework/social/facebook/IFacebook.h"
#include "framework/social/google/IGoogle.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/HudEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/player/UserData.h"
#include "game/player/progress/FacebookIncentive.h"
#include "game/popups/rate/PopupRateViewQueryController.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/backend/ILoginService.h"
#include "game/services/prompts/KTActiveNotifications.h"
#include "game/services/utilities/CustomerSupport.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

/// Nothing for an empty value.
std::string Describe(const char* key, const std::string& value) {
  return value.empty() ? std::string() : Localize(key, value);
}

std::string GetUserId() {
  const auto* user = ServiceLocator::GetLoginService()->GetLoggedUser();
  return user ? std::to_string(user->UserId) : std::string();
}

const char* GetAccountKey(bool isConnected) {
  return isConnected ? Keys::HUD_OPTIONS_FACEBOOK_DISCONNECT_KEY : Keys::HUD_OPTIONS_FACEBOOK_CONNECT_KEY;
}

/// The button that connects disconnects next.
bool IsSecondClick() {
  return Engine::Pointer::Get().IsSecondClick();
}

void NotifyOfFailedLogin() {
  Notify(Localize("HUD_LEADERBOARDS_CONNECT_FAILED_KEY"));
}

}  // namespace

PopupOptionsViewController::PopupOptionsViewController(Screen achievements,
                                                       std::shared_ptr<PopupRateViewQueryController> rating)
    : PopupViewController("Common/Popups/PopupOptions", Localize(Keys::HUD_OPTIONS_TITLE_KEY)),
      _achievements(std::move(achievements)),
      _rating(std::move(rating)),
      _googlePlay(Quarrow::Dependency::Resolve<Quarrow::Social::IGoogle>(*ServiceLocator::GetContainer())) {
  Listen<Events::UpdatePendentClaimsBadgeEvent>({this, [this](const auto& event) {
                                                   if (_view)
                                                     _view->SetAchievementsBadge(event.TotalPendentClaims);
                                                 }});
}

// ---- opening and closing ----

void PopupOptionsViewController::ShowView() {
  if (IsShown()) return;
  _backAction.Take({this, &PopupOptionsViewController::HideView});
  PopupViewController::ShowView();
  MapCover::Rest();
  if (const auto notifications = ServiceLocator::GetActiveNotifications()) notifications->ShowRateView();
}

void PopupOptionsViewController::InitViewData() {
  PopupViewController::InitViewData();
  PopupOptionsViewPresenter& view = GetPresenter<PopupOptionsViewPresenter>();
  _view = &view;
  const auto isOn = [this](const char* global) { return _gameData->GetGlobals().GetBool(global, true); };
  view.SetButtons(
      {.IsSoundOn = _userData->IsSoundEffectsActive(),
       .IsMusicOn = _userData->IsMusicActive(),
       .HasGooglePlay = _googlePlay && Engine::GetPlatform() == Engine::Platform::Android,
       .HasRate = isOn("OptionsRateUsActive"),
       .HasHelp = CustomerSupport::IsAvailable(),
       .HasFacebook = ServiceLocator::GetFacebook() && isOn("FacebookActive") && isOn("FacebookEnabled"),
       .HasAchievements = _achievements != nullptr});
  ShowTexts();
  ShowAccounts();
  const auto support = ServiceLocator::GetHelpshift();
  view.SetHelpBadge(support && support->GetPendingNotificationsCount() > 0);
  if (const Service<HUD::IHudAchievements> achievements; achievements)
    view.SetAchievementsBadge(achievements->GetTotalPendentClaims());

  using Self = PopupOptionsViewController;
  view.MusicOnButtonClicked.Add({this, [this] { SetIsMusicActive(false); }});
  view.MusicOffButtonClicked.Add({this, [this] { SetIsMusicActive(true); }});
  view.SoundEffectsOnButtonClicked.Add({this, [this] { SetIsSoundEffectsActive(false); }});
  view.SoundEffectsOffButtonClicked.Add({this, [this] { SetIsSoundEffectsActive(true); }});
  view.RateButtonClicked.Add({this, &Self::OnRateButtonClicked});
  view.HelpButtonClicked.Add({this, &Self::OnHelpButtonClicked});
  view.AchievementsButtonClicked.Add({this, &Self::OnAchievementsButtonClicked});
  view.FacebookConnectButtonClicked.Add({this, &Self::OnFacebookButtonClicked});
  view.GooglePlayButtonClicked.Add({this, &Self::OnGooglePlayButtonClicked});
}

void PopupOptionsViewController::ShowTexts() {
  _view->SetUserNameText(Describe(Keys::HUD_OPTIONS_USERNAME_KEY, _userData->GetName()));
  _view->SetVersionIDText(Describe(Keys::HUD_OPTIONS_VERSION_KEY,
                                   ServiceLocator::GetDeviceInfo()->GetAppInfo()->GetShortVersion()));
  _view->SetUserIDText(Describe(Keys::HUD_OPTIONS_USERID_KEY, GetUserId()));
}

void PopupOptionsViewController::ShowAccounts() {
  if (!_view) return;
  const auto facebook = ServiceLocator::GetFacebook();
  _view->SetFacebookButtonText(Localize(GetAccountKey(facebook && facebook->IsConnected())));
  const bool isPlaying = _googlePlay && _googlePlay->IsConnected();
  _view->SetGooglePlayButton(Localize(GetAccountKey(isPlaying)), isPlaying ? "bt-red" : "bt-green");
}

void PopupOptionsViewController::HideView() {
  if (!IsShown()) return;
  _backAction.Release();
  _view = nullptr;
  PopupViewController::HideView();
  MapCover::Wake();
  ServiceLocator::GetMapHud()->ShowXP(TypeTransition::CHANGE_LAYER_PANEL);
  Raise(Events::UpdateCustomerSupportBadgeEvent());
}

// ---- switches ----

void PopupOptionsViewController::SetIsMusicActive(bool isActive) {
  _userData->SetIsMusicActive(isActive);
  Common::Services::AudioManager::ApplySwitches();
}

void PopupOptionsViewController::SetIsSoundEffectsActive(bool isActive) {
  _userData->SetIsSoundEffectsActive(isActive);
  Common::Services::AudioManager::ApplySwitches();
}

// ---- other screens ----

void PopupOptionsViewController::OnRateButtonClicked() {
  Raise(Events::HUDIconClickedEvent("option_rate"));
  HideView();
  _rating->ShowViewManually();
}

void PopupOptionsViewController::OnHelpButtonClicked() {
  Raise(Events::HUDIconClickedEvent("option_help"));
  CustomerSupport::ShowFAQ();
}

void PopupOptionsViewController::OnAchievementsButtonClicked() {
  HideView();
  Raise(Events::HUDIconClickedEvent("achievements"));
  _achievements->ShowView();
}

// ---- accounts ----

void PopupOptionsViewController::OnFacebookButtonClicked() {
  const auto facebook = ServiceLocator::GetFacebook();
  if (facebook->IsConnecting() || IsSecondClick()) return;
  if (facebook->IsConnected()) {
    Raise(Events::FacebookUnlinkEvent());
    facebook->Logout({this, [this](const Error&) { ShowAccounts(); }});
  } else {
    facebook->Login({this, &PopupOptionsViewController::OnFacebookLoggedIn});
  }
}

void PopupOptionsViewController::OnFacebookLoggedIn(const Error& error) {
  ShowAccounts();
  if (!error.HasError()) return FacebookIncentive::Claim();
  if (error.Code != Quarrow::Social::FacebookErrors::DialogCancelled) NotifyOfFailedLogin();
}

void PopupOptionsViewController::OnGooglePlayButtonClicked() {
  if (_googlePlay->IsConnecting() || IsSecondClick()) return;
  if (_googlePlay->IsConnected())
    return _googlePlay->Logout({this, [this](const Error&) { ShowAccounts(); }});
  const auto onLogin = [this](const Error& error) {
    ShowAccounts();
    if (error.HasError()) NotifyOfFailedLogin();
  };
  _googlePlay->Login({this, onLogin});
}

}  // namespace KT::Common::UI::Popups::Controllers
