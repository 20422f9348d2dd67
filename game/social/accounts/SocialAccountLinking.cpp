#include "game/social/accounts/SocialAccountLinking.h"

#include "framework/attributes/AttrDic.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/ILoginService.h"
#include "game/social/accounts/SocialManager.h"
#include "game/social/accounts/SwitchAccountsControllers.h"
#include "game/ui/input/ButtonManager.h"

namespace KT::Common::Services::Social {
namespace {

/// Whether somebody has played there.
bool HoldsGame(const std::shared_ptr<Quarrow::Attributes::Attr>& data) {
  if (!data) return false;
  const auto info = data->AsDic()->Get("user_info")->AsDic();
  return info->Get<int>("cards_amount") != 0 || info->Get<int>("level") != 0;
}

}  // namespace

SocialAccountLinking::SocialAccountLinking(SocialManager& socialManager, ILoginService& login)
    : _socialManager(socialManager) {
  login.ConfirmLink.Add({this, &SocialAccountLinking::OnConfirmLink});
  Listen<Events::ShowBuildmapView>({this, [this](const auto&) { AskAfterIntro(); }});
  // In the next frame, since what follows may lock the key again.
  Listen<Events::UnlockBackButton>(
      {this, [this](const auto&) {
         ServiceLocator::GetInstance()->CallMethodNextUpdate({this, &SocialAccountLinking::AskUnlessBusy});
       }});
}

void SocialAccountLinking::OnConfirmLink(Quarrow::Login::ILink&, Type type, const Data& data,
                                         const Answer& answer) {
  _data = data;
  _confirmLinkDelegate = answer;
  _type = type;
  if (!_socialManager.GetLinkSocialService() || !HoldsGame(data)) return Decide(Decision::Cancel);
  _isLinkConfirmed = true;
  AskUnlessBusy();
}

/// In a battle the question would cover the board, and a search may end in one at any moment.
void SocialAccountLinking::AskUnlessBusy() {
  if (ServiceLocator::GetBuildMapController() && !ServiceLocator::GetButtonManager()->IsBackButtonLocked())
    AskAfterIntro();
}

void SocialAccountLinking::AskAfterIntro() {
  if (_isIntroShown && _isLinkConfirmed) CheckSwitchAccount();
}

void SocialAccountLinking::ShowSwitchAccountFirstTime() {
  _isIntroShown = true;
  CheckSwitchAccount();
}

void SocialAccountLinking::CheckSwitchAccount() {
  if (std::exchange(_isLinkConfirmed, false)) {
    Make<PopupSwitchAccountsViewController>(*this, _data)->ShowView();
  } else {
    SetIsShownSwitchAccount(true);
    Raise(Events::IntroFinishedEvent());
  }
}

void SocialAccountLinking::ChangeAccount() {
  Decide(Decision::Change);
}

void SocialAccountLinking::KeepAccount() {
  Decide(_type == Type::LooseToLinked ? Decision::Keep : Decision::Cancel);
}

/// The answer may end this.
void SocialAccountLinking::Decide(Decision decision) {
  const Answer answer = std::exchange(_confirmLinkDelegate, {});
  answer(decision);
}

void SocialAccountLinking::LogoutSocialAccounts() {
  _socialManager.LogoutGooglePlay({});
}

void SocialAccountLinking::SetIsShownSwitchAccount(bool value) {
  _socialManager.SetIsShownSwitchAccount(value);
}

}  // namespace KT::Common::Services::Social
