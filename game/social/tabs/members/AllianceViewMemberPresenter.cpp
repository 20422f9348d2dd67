#include "game/social/tabs/members/AllianceViewMemberPresenter.h"

#include "game/social/model/KTAlliance.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<AllianceViewMemberPresenter>(
      "KT.BuildMap.UI.Alliance.Presenters.AllianceViewMemberPresenter");
});

}  // namespace

void AllianceViewMemberPresenter::Init(const AlliancePtr& alliance) {
  if (alliance) ShowMemberListInGrid(*alliance);
}

void AllianceViewMemberPresenter::ShowMemberListInGrid(const KTAlliance& alliance) {
  // After a change, the player may be in the middle of the list.
  const auto place = _gridMemberList->GetPlace();
  _gridMemberList->Clear();
  for (int index = 0; const auto& member : RankMembers(alliance)) {
    auto& row = _gridMemberList->Add<AllianceCellMemberPresenter>(*_allianceCellMemberPresenter);
    row.Init(alliance.Id, member, index, true, {_gridMemberList.Get(), &AllianceList::ShowTooltip});
    UpdateMember(row, index++);
  }
  _gridMemberList->Settle();
  _gridMemberList->ReturnTo(place);
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
