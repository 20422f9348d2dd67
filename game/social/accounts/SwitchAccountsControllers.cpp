#include "game/social/accounts/SwitchAccountsControllers.h"

#include "framework/attributes/AttrDic.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/MapHud.h"
#include "game/player/UserData.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

std::string GetNameOr(const std::string& name) {
  return name.empty() ? Localize(Keys::HUD_SWITCH_ACCOUNTS_USER_KEY) : name;
}

InfoUserSaved ReadCloud(const AccountPopupController::LinkedData& data) {
  if (!data) return {1, 1, GetNameOr({})};
  const auto info = data->AsDic()->Get("user_info")->AsDic();
  return {info->Get<int>("cards_amount"), info->Get<int>("level"), GetNameOr(info->Get<std::string>("name"))};
}

InfoUserSaved ReadLocal(const Model::User::UserData& player) {
  return {player.GetVuzazozuzar().GetNumCardsOwned(), player.GetLevel(), GetNameOr(player.GetName())};
}

}  // namespace

// ---- what both do ----

AccountPopupController::AccountPopupController(const std::string& templateName, const std::string& titleKey,
                                               IAccountChoice& socialAccountLinking, LinkedData data)
    : PopupViewController(kPopupsPath + templateName, Localize(titleKey)),
      _socialAccountLinking(&socialAccountLinking),
      _data(std::move(data)) {}

void AccountPopupController::ShowView() {
  if (IsShown()) return;
  Raise(Events::LockBackButton());
  PopupViewController::ShowView();
  _guiController->IgnoreBuildmapInput(true);
}

void AccountPopupController::HideView() {
  if (!IsShown()) return;
  if (!_isGoingOn) Raise(Events::UnlockBackButton());
  PopupViewController::HideView();
  _guiController->IgnoreBuildmapInput(false);
}

void AccountPopupController::Choose(bool keepsThisDevice) {
  HideView();
  if (_socialAccountLinking) {
    if (keepsThisDevice) {
      _socialAccountLinking->KeepAccount();
    } else {
      _socialAccountLinking->ChangeAccount();
    }
  }
  if (_socialAccountLinking) _socialAccountLinking->SetIsShownSwitchAccount(true);
  Raise(Events::IntroFinishedEvent());
}

// ---- the choice ----

PopupSwitchAccountsViewController::PopupSwitchAccountsViewController(IAccountChoice& socialAccountLinking,
                                                                     LinkedData data)
    : AccountPopupController("PopupSwitchAccounts", Keys::HUD_SWITCH_ACCOUNTS_TITLE_KEY, socialAccountLinking,
                             std::move(data)),
      _infoUserCloud(ReadCloud(_data)),
      _infoUserLocal(ReadLocal(*_userData)) {}

void PopupSwitchAccountsViewController::InitViewData() {
  AccountPopupController::InitViewData();
  if (!_guiController->IsUIBlocking3dView()) ServiceLocator::GetMapHud()->ShowXP(TypeTransition::DIRECT_MOVE);
  auto& view = GetPresenter<PopupSwitchAccountsViewPresenter>();
  view.Init(_infoUserCloud, _infoUserLocal, IsLocalInfoLowerAccount());
  view.GetChooseOnTheCloudSave().ButtonClicked.Add({this, [this] { OnChosen(false); }});
  view.GetChooseOnthisDeviceSave().ButtonClicked.Add({this, [this] { OnChosen(true); }});
}

bool PopupSwitchAccountsViewController::IsLocalInfoLowerAccount() const {
  return std::tie(_infoUserCloud.Level, _infoUserCloud.CardsAmount) >=
         std::tie(_infoUserLocal.Level, _infoUserLocal.CardsAmount);
}

void PopupSwitchAccountsViewController::OnChosen(bool isThisDevice) {
  const bool isLocalLower = IsLocalInfoLowerAccount();
  if (isThisDevice != isLocalLower) return Choose(isThisDevice);
  _isGoingOn = true;
  HideView();
  if (!_socialAccountLinking) return;
  Make<PopupSwitchAccountsConfirmViewController>(*_socialAccountLinking, _data,
                                                 isThisDevice ? _infoUserLocal : _infoUserCloud, isLocalLower)
      ->ShowView();
}

void PopupSwitchAccountsViewController::ShowExitButton() {
  GetPresenter<PopupSwitchAccountsViewPresenter>().ShowExitButton();
}

void PopupSwitchAccountsViewController::HandleExitButtonClicked() {
  if (_socialAccountLinking) _socialAccountLinking->LogoutSocialAccounts();
  AccountPopupController::HandleExitButtonClicked();
}

// ---- the second question ----

PopupSwitchAccountsConfirmViewController::PopupSwitchAccountsConfirmViewController(
    IAccountChoice& socialAccountLinking, LinkedData data, InfoUserSaved infoLowerUser, bool isInfoLocalLower)
    : AccountPopupController("PopupSwitchAccountsConfirm", Keys::HUD_SWITCH_ACCOUNTS_SURE_TITLE_KEY,
                             socialAccountLinking, std::move(data)),
      _infoLowerUser(std::move(infoLowerUser)),
      _isInfoLocalLower(isInfoLocalLower) {}

void PopupSwitchAccountsConfirmViewController::InitViewData() {
  AccountPopupController::InitViewData();
  auto& view = GetPresenter<PopupSwitchAccountsConfirmViewPresenter>();
  view.Init(_infoLowerUser);
  view.GetYesLoadIsland().ButtonClicked.Add({this, [this] { Choose(_isInfoLocalLower); }});
  view.GetNoLoadIsland().ButtonClicked.Add(
      {this, &PopupSwitchAccountsConfirmViewController::OnNoLoadIslandButtonClicked});
}

void PopupSwitchAccountsConfirmViewController::OnNoLoadIslandButtonClicked() {
  _isGoingOn = true;
  HideView();
  if (_socialAccountLinking)
    Make<PopupSwitchAccountsViewController>(*_socialAccountLinking, _data)->ShowView();
}

}  // namespace KT::Common::UI::Popups::Controllers
