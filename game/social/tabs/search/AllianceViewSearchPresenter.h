#pragma once

#include "game/social/Forward.h"
#include "game/social/screen/AllianceViewContentPresenter.h"
#include "game/social/tabs/AllianceList.h"
#include "game/social/tabs/members/AllianceCellMemberPresenter.h"
#include "game/social/tabs/search/AllianceFilters.h"

namespace Quarrow::Social {
struct AlliancesSearchResult;
}
namespace KT::BuildMap::UI::Tutorial::Presenters {
class TutorialArrowView;
}

namespace KT::BuildMap::UI::Alliance::Presenters {

/// A value of the filter panel between its two arrows.
class AllianceFilterPresenter final : public Component {
 public:
  /// With 1 or -1.
  Event<int> Stepped;

  AllianceFilters::Kind GetKind() const { return _kind; }
  void ShowValue(std::string text) { _value->SetText(std::move(text)); }

 private:
  void OnPressLeftArrow() { Stepped(-1); }
  void OnPressRightArrow() { Stepped(1); }

  AllianceFilters::Kind _kind = AllianceFilters::Kind::Type;
  Ref<Label> _value;

  BOOST_DESCRIBE_CLASS(AllianceFilterPresenter, (), (), (),
                       (_kind, _value, OnPressLeftArrow, OnPressRightArrow))
};

/// What a search has found: alliances, or the members of one. The filters cover the list while they are open.
class AllianceViewSearchPresenter final : public AllianceViewContentPresenter {
 public:
  using ShowAllianceCallback = Callback<void(const std::string& allianceId)>;

  Event<> EventOpenPopupLocation;
  Event<> EventCloseFilters;
  Event<> EventSearchFilters;

  void Init(const AlliancePtr& alliance) override;
  void HideContentPresenter() override;

  /// A search is under way, until which only alliances stay in the list.
  void AwaitAlliances();
  void ShowAlliancesInGrid(const Quarrow::Social::AlliancesSearchResult& result,
                           const ShowAllianceCallback& showAlliance);
  void ShowMembersAllianceInGrid(const KTAlliance& alliance);

  bool IsFilterShown() const { return _filtersContainer->IsActive(); }
  void ShowFilters(bool isShown) { _filtersContainer->SetIsActive(isShown); }
  std::vector<AllianceFilterPresenter*> GetFilters() const;
  void ShowLocation(std::string name) { _locationFilter->SetText(std::move(name)); }

  /// The first alliance of the list, for the tutorial; null where there is none.
  SceneObject* GetMemberButton() const;

 private:
  /// What was found stays in the list for when the tab opens again with a search.
  void Leave() override { _placeOfAlliances.reset(); }
  void OnPressMember(TooltipMemberTarget target) const;
  void ShowTutorialArrow(bool isShown);
  void OnPressEventPopupLocation() { EventOpenPopupLocation(); }
  void OnPressEventCloseFilters() { EventCloseFilters(); }
  void OnPressEventSearchFilters();

  Ref<AllianceList> _gridMemberList;
  Ref<SceneObject> _allianceCellSearchPresenter, _allianceCellMemberPresenter;
  Ref<SceneObject> _filtersContainer, _nothingFound;
  Ref<Label> _locationFilter;
  Ref<Tutorial::Presenters::TutorialArrowView> _tutorialArrow;
  /// Where the player left the list to see the members of one.
  std::optional<Vector3> _placeOfAlliances;

  BOOST_DESCRIBE_CLASS(AllianceViewSearchPresenter, (AllianceViewContentPresenter), (), (),
                       (_gridMemberList, _allianceCellSearchPresenter, _allianceCellMemberPresenter,
                        _filtersContainer, _nothingFound, _locationFilter, _tutorialArrow,
                        OnPressEventPopupLocation, OnPressEventCloseFilters, OnPressEventSearchFilters))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::AllianceViewSearchPresenter;
}
