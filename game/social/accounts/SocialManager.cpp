#include "game/social/accounts/SocialManager.h"

#include "framework/social/google/IGoogle.h"
#include "game/events/AchievementEvents.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/TutorialEvents.h"
#include "game/player/UserData.h"
#include "game/social/accounts/SocialAccountLinking.h"

namespace KT::Common::Services::Social {

using Quarrow::Base::ErrorDelegate;
using Quarrow::Social::GoogleAchievement;
using Quarrow::Social::GoogleUser;

SocialManager::SocialManager(Quarrow::Social::IGoogle* googlePlay, Quarrow::Login::ILink* linkSocialService)
    : _googlePlay(googlePlay), _linkSocialService(linkSocialService) {
  if (_googlePlay) _googlePlay->StateChangeEvent.Add({this, &SocialManager::OnSocialGameStateChanged});
  Listen<SocialAchivementUpdatedEvent>(
      {this, [this](const SocialAchivementUpdatedEvent& event) { UpdateAchievement(event.Achievement); }});
  Listen<Events::IntroFinishedAndShowSwitchAccountsEvent>({this, [this](const auto&) { OnIntroFinished(); }});
  Listen<Events::MainTutorialFinishedEvent>({this, [this](const auto&) { OnIntroFinished(); }});
}

SocialManager::~SocialManager() = default;

void SocialManager::Init(const Model::User::UserData& userData, ILoginService& login) {
  _userData = &userData;
  _isShownSwitchAccount = false;
  _accountLinking = Make<SocialAccountLinking>(*this, login);
}

// ---- the account ----

bool SocialManager::IsConnectedToSocial() const {
  return _googlePlay && _googlePlay->IsConnected();
}

std::string SocialManager::GetUserId() const {
  const GoogleUser* user = IsConnectedToSocial() ? _googlePlay->GetUser() : nullptr;
  return user ? user->UserId : "";
}

std::vector<GoogleUser> SocialManager::GetGooglePlayFriends() const {
  return IsConnectedToSocial() ? _googlePlay->GetFriends() : std::vector<GoogleUser>();
}

bool SocialManager::LoginGooglePlay(ErrorDelegate cbk) {
  LogoutGooglePlay(cbk);
  if (_googlePlay && _linkSocialService) _linkSocialService->Login(std::move(cbk));
  return IsConnectedToSocial();
}

void SocialManager::LogoutGooglePlay(ErrorDelegate cbk) {
  if (IsConnectedToSocial()) _googlePlay->Logout(std::move(cbk));
}

// ---- achievements ----

void SocialManager::OnSocialGameStateChanged() {
  if (IsConnectedToSocial()) Connected();
}

void SocialManager::UpdateAchievement(const SocialAchievement& achievement) {
  if (_googlePlay) _googlePlay->UpdateAchievement({achievement.Id, achievement.GetPercent()});
}

void SocialManager::ResetAchievements() {
  if (!_googlePlay) return;
  for (const GoogleAchievement& achievement : _googlePlay->GetAchievements())
    _googlePlay->ResetAchievement(achievement);
}

void SocialManager::ShowNativeAchievementsUI() {
  if (_googlePlay) _googlePlay->ShowAchievementsUI();
}

void SocialManager::ShowNativeLeaderboardsUI() {
  if (_googlePlay) _googlePlay->ShowLeaderboardsUI();
}

// ---- the choice between two games ----

void SocialManager::OnIntroFinished() {
  if (!_userData || !_userData->IsMainTutorialCompleted()) return Raise(Events::IntroFinishedEvent());
  if (!std::exchange(_hasAskedAfterIntro, true)) _accountLinking->ShowSwitchAccountFirstTime();
}

void SocialManager::CheckSwitchAccount() {
  Engine::Require(_accountLinking)->CheckSwitchAccount();
}

}  // namespace KT::Common::Services::Social
