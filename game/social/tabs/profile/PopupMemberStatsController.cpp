#include "game/social/tabs/profile/PopupMemberStatsController.h"

#include "engine/scene/World.h"
#include "game/events/AllianceEvents.h"
#include "game/events/Dispatch.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapHud.h"
#include "game/map/HomeMap.h"
#include "game/rewards/CollectChest.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/MemberProfile.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/profile/PopupMemberStatsPresenter.h"
#include "game/ui/input/ButtonManager.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {

PopupMemberStatsController::PopupMemberStatsController(std::string memberId, Callback<void()> closed)
    : AlliancePopupController("PopupAllianceProfile", Localize(Keys::HUD_PROFILE_TITLE_KEY)),
      _idMember(std::move(memberId)),
      _callbackClose(std::move(closed)) {}

void PopupMemberStatsController::ShowView() {
  // Nobody else holds it until the answer has come.
  const auto show = [this, self = shared_from_this(), asker = Ref(_guiController->GetFrontScreen())](
                        const std::shared_ptr<const MemberProfile>& member) {
    Answered(member != nullptr);
    // The player may have gone on to another screen, a battle or a search meanwhile, or have a profile open.
    if (!member || !ServiceLocator::GetBuildMapController() ||
        _guiController->GetFrontScreen() != asker.Get() ||
        ServiceLocator::GetButtonManager()->IsBackButtonLocked() ||
        Engine::Find<Presenters::PopupMemberStatsPresenter>())
      return;
    _member = member;
    AlliancePopupController::ShowView();
  };
  ServiceLocator::GetSocialService()->ShowMemberStats(_idMember, {this, show});
}

void PopupMemberStatsController::InitViewData() {
  AlliancePopupController::InitViewData();
  auto& presenter = GetPresenter<PopupMemberStatsPresenter>();
  presenter.InitMemberStats(*_member);
  presenter.EventAllianceButton.Add({this, &PopupMemberStatsController::OpenAlliance});
  presenter.EventInviteButton.Add({this, &PopupMemberStatsController::Invite});
}

void PopupMemberStatsController::HideView() {
  if (IsShown()) _callbackClose();
  AlliancePopupController::HideView();
}

void PopupMemberStatsController::OpenAlliance() {
  if (!HUD::CheckAlliancesUnlocked()) return;
  const SocialService& social = *ServiceLocator::GetSocialService();
  const bool isMine = social.HaveAlliance() && social.GetAllianceId() == _member->AllianceId;
  GUIController& gui = *ServiceLocator::GetGUIController();
  // The lesson about alliances begins on the map, as from the chest bar.
  const bool isLessonDue = !social.HaveAlliance() && HomeMap::IsAllianceTutorialDue();
  ServiceLocator::GetMapHud()->GetHud()->OpenAlliancesFromProfile(_member->AllianceId, isMine);
  HideView();
  Raise(Events::OpenAllianceFromProfile());
  if (isLessonDue && gui.IsAnyViewOpen()) RaiseCollectChest(ChestScreens::Close);
}

void PopupMemberStatsController::Invite() const {
  ServiceLocator::GetSocialService()->InviteMemberToOurAlliance(
      _member->UserId, &AllianceUtils::ThrowInviteNotificationMessage);
}

}  // namespace KT::Common::UI::Popups::Controllers
