#include "game/social/tabs/members/AllianceMemberController.h"

#include "game/services/ServiceLocator.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/members/AllianceViewMemberPresenter.h"

namespace KT::BuildMap::UI::Alliance::Controllers {

AllianceMemberController::AllianceMemberController(AllianceViewController& screen,
                                                   AllianceViewMemberPresenter& presenter)
    : AllianceContentController(screen, presenter) {}

AllianceViewMemberPresenter& AllianceMemberController::GetPresenter() const {
  return static_cast<AllianceViewMemberPresenter&>(*_viewPresenter);
}

void AllianceMemberController::RegisterListeners() {
  SocialService& social = *ServiceLocator::GetSocialService();
  social.EventChangedRank.Add({this, &AllianceMemberController::ReloadAllianceMembers});
  social.EventRefreshAlliance.Add({this, &AllianceMemberController::ReloadFlags});
}

void AllianceMemberController::UnregisterListeners() {
  SocialService& social = *ServiceLocator::GetSocialService();
  social.EventChangedRank.Remove({this, &AllianceMemberController::ReloadAllianceMembers});
  social.EventRefreshAlliance.Remove({this, &AllianceMemberController::ReloadFlags});
}

void AllianceMemberController::ReloadAllianceMembers(const AlliancePtr& alliance, bool /*needReload*/) {
  GetPresenter().ShowMemberListInGrid(*alliance);
}

void AllianceMemberController::ReloadFlags() {
  const SocialService& social = *ServiceLocator::GetSocialService();
  if (GetPresenter().IsShown() && social.HaveAllianceLoaded())
    GetPresenter().ShowMemberListInGrid(*social.GetAllianceData());
}

}  // namespace KT::BuildMap::UI::Alliance::Controllers
