// How players come into an alliance, change it and leave it.

#include "framework/realtime/wamp/WAMPRequest.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "game/events/AllianceEvents.h"
#include "game/hud/MapHud.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/popups/PopupViewJoinRequestController.h"
#include "game/social/screen/AllianceContentController.h"
#include "game/social/screen/AllianceViewContentPresenter.h"
#include "game/social/screen/AllianceViewController.h"
#include "game/social/screen/AllianceViewPresenter.h"
#include "game/social/screen/SwitchControllerAlliance.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/search/AllianceSearchController.h"
#include "game/ui/question/QuestionDialogViewController.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Controllers {
namespace {

using AllianceUtils::GetRules;
using AllianceUtils::GetSocial;

/// A leader goes last.
bool MustStay() {
  const auto& own = GetSocial().GetAllianceData();
  return own && own->GetMembers().size() > 1 && GetRules().HaveAdminPermission(GetSocial().GetPlayerRank());
}

/// An alliance ends with its last member.
const char* ExplainLeaving(const char* usual) {
  const auto& own = GetSocial().GetAllianceData();
  return own && own->GetMembers().size() == 1 ? "HUD_ALLIANCE_POPUP_LAST_MEMBER_KEY" : usual;
}

}  // namespace

void AllianceViewController::Ask(const char* title, const char* description,
                                 void (AllianceViewController::*confirmed)()) {
  const auto question = Make<QuestionDialogViewController>();
  _question = question;
  question
      ->Init(Localize(title), Localize(description), Localize("HUD_BUTTON_OK_KEY"),
             Localize("HUD_BUTTON_CANCEL_KEY"))
      .OnOkButtonClicked({this, confirmed})
      .ShowView();
}

void AllianceViewController::LockForRequest(bool isLocked) {
  if (!_viewPresenter) return;
  _viewPresenter->GetButtonSwitchController().SetLockButtons(isLocked);
  _viewPresenter->EnableLoadingBackgroundCenter(isLocked);
}

/// Players press again when a reply is slow.
bool AllianceViewController::IsBusy() const {
  const bool isLocked = _viewPresenter->GetButtonSwitchController().IsLocked();
  if (isLocked) Notify(Localize("ALLIANCE_LOADING_JOIN_KEY"));
  return isLocked;
}

/// The alliance tutorial leads back to the list, where there is something else to join.
void AllianceViewController::ThrowErrorMessage(const std::string& error) {
  if (_viewPresenter && !ServiceLocator::GetUserData()->IsAllianceTutorialCompleted())
    OpenTab(ScreenAlliance::SEARCH_ALLIANCE);
  Notify(error);
}

// ---- joining ----

void AllianceViewController::OnPressedJoin() {
  if (!_allianceToJoin || IsBusy()) return;
  const int type = _allianceToJoin->AccessType;
  if (type == KTAlliance::kRequestAccessType) return AskToJoin(_allianceToJoin);
  if (type != KTAlliance::kOpenAccessType) return;
  if (!GetSocial().HaveAlliance()) return JoinAlliance();
  Ask("HUD_ALLIANCE_POPUP_JOIN_TITLE_KEY", ExplainLeaving("HUD_ALLIANCE_POPUP_JOIN_DESCRIPTION_KEY"),
      &AllianceViewController::JoinAlliance);
}

void AllianceViewController::AskToJoin(const AlliancePtr& alliance) {
  if (GetSocial().HaveAlliance()) {
    return Notify(Localize(GetRules().HaveAdminPermission(GetSocial().GetPlayerRank())
                               ? "HUD_ALLIANCE_NOTIFICATION_LEAVE_LEADER_KEY"
                               : "HUD_ALLIANCE_NOTIFICATION_LEAVE_MEMBER_KEY"));
  }
  if (alliance->Requirement > ServiceLocator::GetUserData()->GetTrophies())
    return ThrowErrorMessage(Localize("NOT_ENOUGH_TROPHIES_KEY", alliance->Requirement));
  const auto onSent = [alliance] {
    GetSocial().AddPendingRequest(*alliance);
    Notify(Localize("HUD_ALLIANCE_REQUEST_SEND_KEY"));
  };
  Make<PopupViewJoinRequestController>(Callback<void()>{this, onSent}, alliance)->ShowView();
}

void AllianceViewController::JoinAlliance() {
  auto& social = GetSocial();
  const AlliancePtr alliance = _allianceToJoin;
  if (!alliance) return;
  const auto& tutorial = social.TutorialAllianceBasicData;
  const bool isMadeUp = tutorial && alliance->Id == tutorial->Id;
  if (!isMadeUp) {
    if (alliance->Requirement > ServiceLocator::GetUserData()->GetTrophies())
      return ThrowErrorMessage(Localize("NOT_ENOUGH_TROPHIES_KEY", alliance->Requirement));
    if (AllianceUtils::IsFull(*alliance))
      return ThrowErrorMessage(Localize("HUD_ALLIANCE_NOTIFICATION_ALLIANCE_FULL_KEY"));
    if (MustStay()) return ThrowErrorMessage(Localize("HUD_ALLIANCE_INFO_NOT_LEAVE_KEY"));
  }

  // The search stays still: another request would take the place of the new alliance's load.
  _viewPresenter->GetContent(ScreenAlliance::SEARCH_ALLIANCE).HideContentPresenter();
  GetTab(ScreenAlliance::SEARCH_ALLIANCE).UnregisterListeners();
  RemoveCallbackBackButton();
  if (isMadeUp) return CreateAlliance(alliance);
  LockForRequest(true);
  social.JoinAlliance(*alliance, {}, {this, &AllianceViewController::OnJoiningFailed},
                      {this, &AllianceViewController::AwaitAlliance});
}

void AllianceViewController::OnJoiningFailed(const std::string& error) {
  EndFailedRequest();
  Notify(AllianceUtils::DescribeRefusal(error));
}

/// The search has lost its list to the attempt.
void AllianceViewController::EndFailedRequest() {
  LockForRequest(false);
  if (!_viewPresenter) return;
  // The old alliance may have been left for this one while the player looked at its home.
  if (_screenState == ScreenAlliance::ALLIANCE_INFO && !GetSocial().HaveAllianceLoaded()) return OpenOwnTab();
  if (_screenState != ScreenAlliance::SEARCH_ALLIANCE) return;
  // The player may have left an alliance for this one.
  _viewPresenter->GetButtonSwitchController().ShowButtons(GetSocial().HaveAlliance());
  GetTab<AllianceSearchController>(_screenState).BackButtonAfterMemberSearch();
}

void AllianceViewController::AwaitAlliance() {
  _awaitingAlliance = std::make_unique<Watched>();
  GetSocial().EventAllianceLoaded.Add(
      {_awaitingAlliance.get(), [this](const Error&, const AlliancePtr& alliance) {
         // A load of the alliance that was left for this one may end only now.
         if (!alliance || alliance->Id == GetSocial().GetAllianceId()) OnAllianceEntered();
       }});
}

/// The load has also waited for the alliance's chest.
void AllianceViewController::OnAllianceEntered() {
  _awaitingAlliance = nullptr;
  LockForRequest(false);
  if (!GetSocial().HaveAllianceLoaded()) {
    AllianceUtils::ThrowGenericErrorMessage();
    HideView();
    // It is joined all the same, and a lesson waits for that.
    if (GetSocial().HaveAlliance()) Raise(Events::OnAllianceJoined());
    return;
  }
  GetSocial().InitAlliance();
  if (_viewPresenter) {
    // Somebody may have accepted the player, who was choosing a badge or applying elsewhere.
    Raise(Events::ForceCloseAlliance());
    OpenOwnTab();
    // A closed screen shows the new level when it opens again.
    if (auto* bar = ServiceLocator::GetMapHud()->GetBottomPanelController())
      bar->OnTryToShowAllianceLevelUp();
  }
  Raise(Events::OnAllianceJoined());
}

// ---- founding and editing ----

void AllianceViewController::CreateAlliance(const AlliancePtr& alliance) {
  if (IsBusy()) return;
  LockForRequest(true);
  const Ref player(ServiceLocator::GetUserData().Get());
  const auto onReply = [player, screen = Ref(this)](const Error& error) {
    if (error.Code == Quarrow::WAMP::ErrorCodes::ConnectionClosed) {
      // It may have been founded all the same. The next connection shows it then.
    } else if (error.HasError()) {
      AllianceUtils::ThrowGenericErrorMessage();
    } else if (player->IsAllianceTutorialCompleted()) {
      // The tutorial's alliance looked like one to join.
      Notify(Localize("HUD_ALLIANCE_CREATE_SUCCESSFULLY_KEY"));
    }
    if (!screen) return;
    error.HasError() ? screen->EndFailedRequest() : screen->AwaitAlliance();
  };
  GetSocial().CreateAlliance(alliance, {player.Get(), onReply});
}

void AllianceViewController::EditAlliance(const AlliancePtr& alliance) {
  if (IsBusy()) return;
  LockForRequest(true);
  const auto onReply = [this, view = _viewPresenter](const Error& error) {
    // The player may have closed the screen, and be editing again.
    const bool isSameView = view && view.Get() == _viewPresenter.Get();
    if (isSameView) LockForRequest(false);
    if (error.HasError()) return AllianceUtils::ThrowGenericErrorMessage();
    Notify(Localize("HUD_ALLIANCE_UPDATE_SUCCESSFULLY_KEY"));
    if (isSameView && _screenState == ScreenAlliance::CREATE_ALLIANCE) OpenOwnTab();
  };
  GetSocial().EditAlliance(alliance, {this, onReply});
}

// ---- leaving ----

void AllianceViewController::OnPressedLeave() {
  if (!ServiceLocator::GetUserData()->IsChatTutorialCompleted())
    return _guiController->ShowNotEnabledNotification();
  if (!GetSocial().HaveAlliance()) return HideView();
  if (MustStay()) return Notify(Localize("HUD_ALLIANCE_INFO_NOT_LEAVE_KEY"));
  Ask("HUD_ALLIANCE_POPUP_LEAVE_TITLE_KEY", ExplainLeaving("HUD_ALLIANCE_POPUP_LEAVE_DESCRIPTION_KEY"),
      &AllianceViewController::LeaveAlliance);
}

void AllianceViewController::LeaveAlliance() {
  // A screen that closes loads the alliance again if that is missing, as it is from here on.
  HideView();
  GetSocial().LeaveAlliance(true, {this, [this](const std::string& error) {
                                     ThrowErrorMessage(AllianceUtils::DescribeRefusal(error));
                                   }});
}

}  // namespace KT::BuildMap::UI::Alliance::Controllers
