#include "game/social/tabs/AllianceList.h"

#include "engine/ui/layout/Grid.h"
#include "framework/social/alliances/Alliance.h"
#include "game/ui/helpers/Extensions.h"

namespace KT::BuildMap::UI::Alliance {
namespace {

/// Longer lists can always be dragged.
constexpr int kMaxCellWithoutCancelFit = 6;

ENGINE_REGISTER([] { Engine::Register<AllianceList>("KT.BuildMap.UI.Alliance.AllianceList"); });

}  // namespace

void AllianceList::Clear() {
  ClearChildren(*_items);
  _view->ResetPosition();
}

void AllianceList::Settle() {
  Engine::LayOut(*_items);
  _view->SetDragsOnlyIfNeeded(_items->GetChildCount() <= kMaxCellWithoutCancelFit);
  _view->ResetPosition();
}

std::optional<Vector3> AllianceList::GetPlace() const {
  return _items->GetChildCount() > 0 ? std::optional(_view->GetTransform().GetLocalPosition()) : std::nullopt;
}

void AllianceList::ReturnTo(const std::optional<Vector3>& place) {
  if (!place) return;
  _view->MoveBy(*place - _view->GetTransform().GetLocalPosition());
  _view->RestrictToWindow(true);
}

void AllianceList::ShowTooltip(TooltipMemberTarget target) const {
  const Engine::Corners corners = Engine::Require(Get<Widget>())->GetWorldCorners();
  target.MinPosition = corners.front();
  target.MaxPosition = corners.at(1);
  Make<TooltipMemberController>(std::move(target))->ShowView();
}

std::vector<Quarrow::Social::PlayerPtr> RankMembers(const Quarrow::Social::Alliance& alliance) {
  std::vector<Quarrow::Social::PlayerPtr> members = alliance.GetMembers();
  std::ranges::sort(members, [](const auto& a, const auto& b) {
    return std::tuple(b->GetScore(), b->GetLevel(), a->GetUid()) <
           std::tuple(a->GetScore(), a->GetLevel(), b->GetUid());
  });
  return members;
}

}  // namespace KT::BuildMap::UI::Alliance
