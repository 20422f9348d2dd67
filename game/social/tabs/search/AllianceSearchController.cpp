#include "game/social/tabs/search/AllianceSearchController.h"

#include "framework/core/text/Utf8.h"
#include "game/events/AllianceEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/popups/PopupNationalityController.h"
#include "game/social/screen/AllianceViewController.h"
#include "game/social/screen/AllianceViewPresenter.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/search/AllianceSearchPresenter.h"
#include "game/social/tabs/search/AllianceViewSearchPresenter.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Controllers {
namespace {

using AllianceUtils::GetRules;
using AllianceUtils::GetSocial;

using Kind = AllianceFilters::Kind;
using Model::Game::AllianceData::AllianceGameData;
using Presenters::AllianceFilterPresenter;

constexpr int kNone = KTAlliance::kInvalidParameter;
constexpr char kEmptyLabel[] = "-";

bool IsTutorialCompleted() {
  return ServiceLocator::GetUserData()->IsAllianceTutorialCompleted();
}

KTAlliancesSearch MakeTutorialSearch() {
  KTAlliancesSearch search;
  search.AccesType = KTAlliance::kOpenAccessType;
  search.MinMembers = 0;
  search.MaxMembers = GetRules().Globals.GetInt(AllianceGameData::kMaxMembersTutorial, 20);
  search.Suggested = true;
  search.Tutorial = true;
  return search;
}

/// For a tutorial that finds nobody to join.
std::shared_ptr<KTAllianceBasicData> MakeUpAlliance() {
  const auto& names = ServiceLocator::GetGameData()->GetLeagues().GetTrainingLeagueModel()->AllianceNames;
  auto alliance = std::make_shared<KTAllianceBasicData>();
  alliance->Id = "0";
  alliance->Name = LocalizeIfKey(Engine::At(names, Utils::MathUtils::PickIndex(names.size())));
  alliance->Avatar = 1;
  alliance->Members = 1;
  alliance->MemberNumForSearchs = 1;
  alliance->Level = 1;
  alliance->CountryCode = ServiceLocator::GetUserData()->GetCountryCode();
  alliance->Location = GetRules().GetCountryNameByCode(alliance->CountryCode);
  return alliance;
}

}  // namespace

AllianceSearchController::AllianceSearchController(AllianceViewController& screen,
                                                   AllianceViewSearchPresenter& allianceViewPresenter,
                                                   AllianceSearchPresenter& allianceSearchPresenter)
    : AllianceContentController(screen, allianceViewPresenter),
      _allianceViewPresenter(allianceViewPresenter),
      _allianceSearchPresenter(allianceSearchPresenter),
      _filters(GetRules().GetMaxMembers()) {
  using Self = AllianceSearchController;
  allianceSearchPresenter.EventSearchAlliance.Add({this, &Self::Search});
  allianceSearchPresenter.EventSummitInputText.Add({this, &Self::OnEventSubmitInputText});
  allianceSearchPresenter.EventOpenFilters.Add({this, &Self::OpenFilters});
  allianceSearchPresenter.GetTextInput().AddCallbackReleaseKeyBoard({this, &Self::OnEventReleaseKeyboard});
  allianceViewPresenter.EventOpenPopupLocation.Add({this, &Self::OnOpenNationalitiesPopUp});
  allianceViewPresenter.EventCloseFilters.Add({this, &Self::CloseFiltersEvent});
  allianceViewPresenter.EventSearchFilters.Add({this, &Self::Search});
  for (AllianceFilterPresenter* filter : allianceViewPresenter.GetFilters()) {
    filter->Stepped.Add({this, [this, filter](int direction) {
                           _filters.Step(filter->GetKind(), direction);
                           ShowFilterValues();
                         }});
  }
}

void AllianceSearchController::ReloadData() {
  _filters.ForgetType();
  AllianceContentController::ReloadData();
  ShowFilterValues();
  _allianceSearchPresenter.EnableSearchButton(true);
  _allianceSearchPresenter.ShowLabel({});
  if (!_isFromProfile && !GetWords().empty()) {
    Search();
  } else if (!_isFromProfile && !GetSocial().HaveAlliance()) {
    _allianceSearchPresenter.ShowLabel(Localize(Keys::HUD_ALLIANCE_RECOMENDATION_SEARCH_KEY));
    SearchSuggested();
  } else {
    _allianceViewPresenter.HideContentPresenter();
  }
  SetNameNationality(ServiceLocator::GetUserData()->GetCountryCode());
}

void AllianceSearchController::HideContent() {
  _filterWasShown = _hasSearched = false;
  GetFrame().EnableLoadingBackgroundDown(false);
  GetFrame().ShowSuggestionLabel(false);
  AllianceContentController::HideContent();
}

void AllianceSearchController::UnregisterListeners() {
  GetSocial().RemoveCallbackSearchAlliances();
  GetSocial().EventAllianceSearchedLoaded.Remove(
      {this, &AllianceSearchController::ReloadSearchedAllianceByMember});
}

// ---- searching

std::string AllianceSearchController::GetWords() const {
  // The alliance tutorial suggests alliances, whatever name is typed.
  if (!IsTutorialCompleted()) return {};
  // Phones add a blank behind a word that they suggest.
  return std::string(Quarrow::Utils::Utf8::Trim(_allianceSearchPresenter.GetTextInput().GetValue()));
}

void AllianceSearchController::Search() {
  GetFrame().ShowSuggestionLabel(false);
  _hasSearched = true;
  _filterWasShown |= _allianceViewPresenter.IsFilterShown();

  KTAlliancesSearch search;
  search.Filter = GetWords();
  search.AccesType = _filters.Get(Kind::Type) - 1;
  search.MaxMembers = _filters.GetCapacity();
  if (_filterWasShown) {
    search.CountryCode = _filters.CountryCode;
    if (!search.CountryCode.empty()) search.Location = GetRules().GetCountryNameByCode(search.CountryCode);
    search.MinMembers = _filters.Get(Kind::MinMembers);
    search.MaxMembers = _filters.Get(Kind::MaxMembers);
    search.MinTrophies = _filters.Get(Kind::MinTrophies);
    search.MinLevel = _filters.Get(Kind::MinLevel);
  }
  _allianceSearchPresenter.ShowLabel(
      search.Filter.empty() ? "" : Localize("HUD_ALLIANCE_SEARCH_ALLIANCE_1ARG_KEY", search.Filter));
  SearchAlliance(std::move(search));
}

void AllianceSearchController::SearchSuggested() {
  KTAlliancesSearch search;
  search.MaxMembers = _filters.GetCapacity();
  SearchAlliance(std::move(search));
}

void AllianceSearchController::SearchAlliance(KTAlliancesSearch search) {
  GetFrame().ShowSuggestionLabel(search.Filter.empty());
  CloseFilters();
  GetFrame().EnableLoadingBackgroundDown(true);
  _allianceViewPresenter.AwaitAlliances();
  search.Suggested = !GetSocial().HaveAlliance() && search.Filter.empty() && search.Location.empty() &&
                     search.CountryCode.empty() && search.AccesType == kNone && search.MinMembers == kNone &&
                     search.MinLevel == kNone && search.MinTrophies == 0 &&
                     search.MaxMembers == _filters.GetCapacity();
  _showsSuggestions = search.Suggested;
  if (!IsTutorialCompleted()) search = MakeTutorialSearch();
  if (search.Suggested) {
    search.MinLevel =
        AllianceUtils::GetSuggestedAllianceLevelForTrophies(ServiceLocator::GetUserData()->GetTrophies());
  }
  GetSocial().SearchAlliances(search, {this, &AllianceSearchController::ShowAlliance});
}

void AllianceSearchController::CancelSearch() {
  GetSocial().RemoveCallbackSearchAlliances();
  GetFrame().EnableLoadingBackgroundDown(false);
}

void AllianceSearchController::ShowAlliance(const Error& error, const SearchResult& result) {
  GetFrame().EnableLoadingBackgroundDown(false);
  SearchResult shown = result;
  if (!IsTutorialCompleted() && (error.HasError() || !result || result->Alliances.empty())) {
    // Its details are made once.
    auto& madeUp = GetSocial().TutorialAllianceBasicData;
    if (!madeUp) madeUp = MakeUpAlliance();
    shown = std::make_shared<Quarrow::Social::AlliancesSearchResult>();
    shown->Alliances = {madeUp};
  } else if (error.HasError()) {
    _showsSuggestions = false;
    return AllianceUtils::ThrowGenericErrorMessage();
  }
  GetFrame().ShowColumnsToSearchAlliances();
  _allianceViewPresenter.ShowAlliancesInGrid(*shown,
                                             {this, &AllianceSearchController::ShowMembersInAlliance});
}

// ---- an alliance that was found

SceneObject* AllianceSearchController::GetMemberButton() const {
  return _allianceViewPresenter.GetMemberButton();
}

void AllianceSearchController::ShowMembersInAlliance(const std::string& allianceId) {
  // The alliance tutorial keeps the screen open without a connection too.
  if (!GetSocial().WebsocketIsConnected())
    return Notify(Localize(Keys::ALLIANCE_NOTIFICATION_WAIT_UNTIL_WEBSOCKET_READY));
  Raise(Events::OnAlliancesInfoShown());
  GetFrame().EnableLoadingBackgroundDown(true);
  GetScreen().AddCallbackBackButton({this, &AllianceSearchController::BackButtonAfterMemberSearch});
  GetFrame().ShowSuggestionLabel(false);
  _showsSuggestions = false;
  // An answer that is still awaited would refuse this load, and the one before would be shown twice.
  UnregisterListeners();
  GetSocial().EventAllianceSearchedLoaded.Add(
      {this, &AllianceSearchController::ReloadSearchedAllianceByMember});
  GetSocial().SearchAllianceByMember(allianceId);
}

void AllianceSearchController::ReloadSearchedAllianceByMember(const Error& error,
                                                              const AlliancePtr& alliance) {
  GetSocial().EventAllianceSearchedLoaded.Remove(
      {this, &AllianceSearchController::ReloadSearchedAllianceByMember});
  GetFrame().EnableLoadingBackgroundDown(false);
  if (error.HasError() || !alliance) return Notify(Localize("HUD_ALLIANCE_SEARCH_ERROR_KEY"));
  GetScreen().ShowMembersAllianceAfterSearch();
  GetScreen().ShowInfoAlliance(alliance, false);
  _allianceViewPresenter.ShowMembersAllianceInGrid(*alliance);
}

void AllianceSearchController::BackButtonAfterMemberSearch() {
  GetFrame().RefreshSearchPanelAfterBackButton();
  Search();
}

// ---- the field for a name

void AllianceSearchController::OnEventSubmitInputText() {
  UIInputExtension& input = _allianceSearchPresenter.GetTextInput();
  // The enter key puts the keyboard away.
  input.SetIsSelected(false);
  if (!GetScreen().IsShown()) return;
  if (!input.GetValue().empty() || _allianceViewPresenter.IsFilterShown()) return Search();
  _allianceSearchPresenter.ShowLabel({});
  SearchSuggested();
}

void AllianceSearchController::OnEventReleaseKeyboard() {
  // The screen's closing takes the keyboard away too.
  if (GetSocial().HaveAlliance() || !GetScreen().IsShown()) return;
  const bool isEmpty = _allianceSearchPresenter.GetTextInput().GetValue().empty();
  // A new list would take a row away from under the finger that has just left the field.
  if (isEmpty && !_showsSuggestions && !_allianceViewPresenter.IsFilterShown()) SearchSuggested();
  _allianceSearchPresenter.ShowLabel({});
  GetFrame().ShowSuggestionLabel(true);
}

// ---- the filters

void AllianceSearchController::OpenFilters() {
  if (!IsTutorialCompleted()) return;
  CancelSearch();
  GetFrame().HideColumns();
  GetFrame().ShowSuggestionLabel(false);
  _allianceSearchPresenter.EnableSearchButton(false);
  _allianceViewPresenter.HideContentPresenter();
  _allianceViewPresenter.ShowFilters(true);
  _allianceViewPresenter.ActivateButtons();
}

void AllianceSearchController::CloseFilters() {
  _allianceViewPresenter.ShowFilters(false);
  _allianceSearchPresenter.EnableSearchButton(true);
}

void AllianceSearchController::CloseFiltersEvent() {
  _filterWasShown = false;
  CloseFilters();
  // A member who hasn't searched yet had nothing before them.
  if (_hasSearched || !GetSocial().HaveAlliance()) Search();
}

void AllianceSearchController::ShowFilterValues() {
  for (AllianceFilterPresenter* filter : _allianceViewPresenter.GetFilters()) {
    const int value = _filters.Get(filter->GetKind());
    if (filter->GetKind() != Kind::Type) {
      filter->ShowValue(std::to_string(value));
    } else {
      filter->ShowValue(value == 0 ? kEmptyLabel : Localize(GetRules().GetKeyAllianceType(value - 1)));
    }
  }
}

void AllianceSearchController::OnOpenNationalitiesPopUp() {
  Make<PopupNationalityController>(
      Callback<void(const std::string&)>{this, &AllianceSearchController::SetNameNationality}, true)
      ->ShowView();
}

void AllianceSearchController::SetNameNationality(const std::string& countryCode) {
  _filters.CountryCode = countryCode;
  _allianceViewPresenter.ShowLocation(Localize(countryCode.empty()
                                                   ? Keys::HUD_ALLIANCE_SEARCH_ALL_COUNTRIES_KEY
                                                   : GetRules().GetCountryNameByCode(countryCode)));
}

}  // namespace KT::BuildMap::UI::Alliance::Controllers
