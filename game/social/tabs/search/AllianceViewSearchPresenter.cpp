#include "game/social/tabs/search/AllianceViewSearchPresenter.h"

#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/tabs/search/AllianceCellSearchPresenter.h"
#include "game/tutorials/view/TutorialArrowView.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<AllianceFilterPresenter>("KT.BuildMap.UI.Alliance.Presenters.AllianceFilterPresenter");
  Engine::Register<AllianceViewSearchPresenter>(
      "KT.BuildMap.UI.Alliance.Presenters.AllianceViewSearchPresenter");
});

bool IsTutorialCompleted() {
  return ServiceLocator::GetUserData()->IsAllianceTutorialCompleted();
}

}  // namespace

void AllianceViewSearchPresenter::Init(const AlliancePtr& /*alliance*/) {
  ShowFilters(false);
}

void AllianceViewSearchPresenter::HideContentPresenter() {
  _gridMemberList->Clear();
  _nothingFound->SetIsActive(false);
  _placeOfAlliances.reset();
}

std::vector<AllianceFilterPresenter*> AllianceViewSearchPresenter::GetFilters() const {
  return _filtersContainer->FindAllBelow<AllianceFilterPresenter>(Engine::Search::Everything);
}

void AllianceViewSearchPresenter::AwaitAlliances() {
  _nothingFound->SetIsActive(false);
  if (_gridMemberList->GetObject()->FindBelow<AllianceCellMemberPresenter>()) _gridMemberList->Clear();
}

void AllianceViewSearchPresenter::ShowAlliancesInGrid(const Quarrow::Social::AlliancesSearchResult& result,
                                                      const ShowAllianceCallback& showAlliance) {
  ShowFilters(false);
  const auto place = _placeOfAlliances;
  HideContentPresenter();
  for (const auto& alliance : result.GetAlliancesAs<KTAllianceBasicData>()) {
    _gridMemberList->Add<AllianceCellSearchPresenter>(*_allianceCellSearchPresenter)
        .Init(*alliance, showAlliance);
  }
  _gridMemberList->Settle();
  _gridMemberList->ReturnTo(place);
  _nothingFound->SetIsActive(result.Alliances.empty());
  if (!IsTutorialCompleted()) ShowTutorialArrow(true);
}

void AllianceViewSearchPresenter::ShowMembersAllianceInGrid(const KTAlliance& alliance) {
  const auto place = _gridMemberList->GetPlace();
  HideContentPresenter();
  _placeOfAlliances = place;
  for (int index = 0; const auto& member : RankMembers(alliance)) {
    _gridMemberList->Add<AllianceCellMemberPresenter>(*_allianceCellMemberPresenter)
        .Init(alliance.Id, member, index++, false, {this, &AllianceViewSearchPresenter::OnPressMember});
  }
  _gridMemberList->Settle();
  ShowTutorialArrow(false);
}

void AllianceViewSearchPresenter::OnPressMember(TooltipMemberTarget target) const {
  if (IsTutorialCompleted()) _gridMemberList->ShowTooltip(std::move(target));
}

void AllianceViewSearchPresenter::ShowTutorialArrow(bool isShown) {
  _tutorialArrow->GetObject()->SetIsActive(isShown);
  _tutorialArrow->SetIsVisible(isShown);
}

void AllianceViewSearchPresenter::OnPressEventSearchFilters() {
  if (IsTutorialCompleted()) EventSearchFilters();
}

SceneObject* AllianceViewSearchPresenter::GetMemberButton() const {
  const auto* row = _gridMemberList->GetObject()->FindBelow<AllianceCellSearchPresenter>();
  return row ? row->GetObject() : nullptr;
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
