#pragma once

#include "framework/core/Error.h"
#include "game/social/Forward.h"
#include "game/social/screen/AllianceContentController.h"
#include "game/social/tabs/search/AllianceFilters.h"

namespace Quarrow::Social {
struct AlliancesSearchResult;
}
namespace KT::BuildMap::UI::Alliance::Presenters {
class AllianceSearchPresenter;
class AllianceViewSearchPresenter;
}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT::BuildMap::UI::Alliance::Controllers {

/// The tab that finds alliances: by name, by what the filters say, or, for a player without one, those that
/// suit. During the alliance tutorial every search is one for the tutorial, which always finds something.
class AllianceSearchController final : public AllianceContentController {
 public:
  AllianceSearchController(AllianceViewController& screen,
                           Presenters::AllianceViewSearchPresenter& allianceViewPresenter,
                           Presenters::AllianceSearchPresenter& allianceSearchPresenter);

  void ReloadData() override;
  void HideContent() override;
  void UnregisterListeners() override;

  /// Lists the alliance's members, and describes it beside them.
  void ShowMembersInAlliance(const std::string& allianceId);
  /// Back to the list in which it was found.
  void BackButtonAfterMemberSearch();
  /// Waits for no answer any more.
  void CancelSearch();
  /// The first alliance that was found, for the tutorial; null where there is none.
  SceneObject* GetMemberButton() const;
  /// While the tab opens for an alliance from a profile, it doesn't search by itself.
  void SetSearchIsProfile(bool isFromProfile) { _isFromProfile = isFromProfile; }

 private:
  using Error = Quarrow::Base::Error;
  using SearchResult = std::shared_ptr<Quarrow::Social::AlliancesSearchResult>;

  // ---- searching
  std::string GetWords() const;
  void Search();
  void SearchSuggested();
  void SearchAlliance(KTAlliancesSearch search);
  void ShowAlliance(const Error& error, const SearchResult& result);
  void ReloadSearchedAllianceByMember(const Error& error, const AlliancePtr& alliance);

  // ---- the field for a name
  void OnEventSubmitInputText();
  void OnEventReleaseKeyboard();

  // ---- the filters
  void OpenFilters();
  void CloseFilters();
  void CloseFiltersEvent();
  void ShowFilterValues();
  void OnOpenNationalitiesPopUp();
  void SetNameNationality(const std::string& countryCode);

  Presenters::AllianceViewSearchPresenter& _allianceViewPresenter;
  Presenters::AllianceSearchPresenter& _allianceSearchPresenter;
  AllianceFilters _filters;
  bool _isFromProfile = false;
  /// The filters count from the first search out of their panel until that is closed by its button.
  bool _filterWasShown = false;
  bool _showsSuggestions = false;
  /// Since the tab was opened.
  bool _hasSearched = false;
};

}  // namespace KT::BuildMap::UI::Alliance::Controllers

namespace KT {
using BuildMap::UI::Alliance::Controllers::AllianceSearchController;
}
