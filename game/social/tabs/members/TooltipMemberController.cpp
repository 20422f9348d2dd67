#include "game/social/tabs/members/TooltipMemberController.h"

#include "framework/social/alliances/AlliancePlayer.h"
#include "game/events/AllianceEvents.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/members/TooltipMemberPresenter.h"

namespace KT::BuildMap::UI::Alliance::Controllers {
namespace {

/// -1 for somebody who isn't a member: a rank that may do nothing.
int FindRank(const KTAlliance& alliance, const std::string& userId) {
  const auto member = alliance.GetMember(userId);
  return member ? member->GetComponent<Quarrow::Social::AlliancePlayerBasic>()->Rank : -1;
}

}  // namespace

TooltipMemberController::TooltipMemberController(TooltipMemberTarget target) : _target(std::move(target)) {}

void TooltipMemberController::InitViewData() {
  _tooltipMemberPresenter = CreateView<TooltipMemberPresenter>("BuildMap/GUI/Alliance/KTTooltipAlliance");
  _tooltipMemberPresenter->GetTransform().SetPosition(_target.Position);
  const Callback<void()> close{this, &TooltipMemberController::HideView};

  SocialService& social = *ServiceLocator::GetSocialService();
  if (social.HaveAlliance() && social.IsMemberInAlliance(_target.MemberId) && !_target.IsForViewProfile) {
    const KTAlliance& alliance = *social.GetAllianceData();
    _tooltipMemberPresenter->InitTooltipOwnAlliance(_target, FindRank(alliance, AllianceUtils::GetUserId()),
                                                    FindRank(alliance, _target.MemberId), close);
  } else {
    _tooltipMemberPresenter->InitTooltipUnknownAlliance(_target, close);
  }
  if (!_target.Layer.empty()) _tooltipMemberPresenter->SetLayer(_target.Layer);
  if (_target.Depth) _tooltipMemberPresenter->SetBaseViewDepth(*_target.Depth);

  const auto closeIfOutdated = [this, standing = FindStanding()] {
    if (FindStanding() != standing) _tooltipMemberPresenter->CloseSoon();
  };
  Watched* guard = _tooltipMemberPresenter.Get();
  social.EventChangedRank.Add({guard, [=](const auto&...) { closeIfOutdated(); }});
  social.EventChangeAllianceMember.Add({guard, [=](const auto&) { closeIfOutdated(); }});
  social.EventKickMember.Add({guard, [=](const auto&...) { closeIfOutdated(); }});

  _backAction.Take(close);
  _tooltipMemberPresenter->Show();
  _tooltipMemberPresenter->EventTouchOutsideTooltip.Add(close);
  Listen<Events::ForceCloseAlliance>({_tooltipMemberPresenter.Get(), [this](const auto&) { HideView(); }});
}

std::pair<int, int> TooltipMemberController::FindStanding() const {
  const auto& alliance = ServiceLocator::GetSocialService()->GetAllianceData();
  if (!alliance) return {-1, -1};
  return {FindRank(*alliance, AllianceUtils::GetUserId()), FindRank(*alliance, _target.MemberId)};
}

void TooltipMemberController::HideView() {
  if (!_tooltipMemberPresenter) return;
  _backAction.Release();
  BaseViewController::HideView();
  Engine::Destroy(_tooltipMemberPresenter->GetObject());
}

}  // namespace KT::BuildMap::UI::Alliance::Controllers
