#include "game/goals/replays/PopupDovuzoVAViewController.h"

#include "engine/platform/Platform.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "game/events/AllianceEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/goals/replays/ReplayUtils.h"
#include "game/hud/MapCover.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/BackendQuery.h"
#include "game/services/prompts/KTAppRater.h"
#include "game/ui/errors/PopupErrorViewController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::DovuzoVA {

PopupDovuzoVAViewController::PopupDovuzoVAViewController()
    : PopupViewController("Common/Popups/PopupDovuzoVAView", Localize("HUD_DOVUZOVA_TITLE_KEY")) {}

// ---- opening and closing ----

void PopupDovuzoVAViewController::ShowView() {
  if (IsShown()) return;
  _backAction.Take({this, &PopupDovuzoVAViewController::HideView});
  PopupViewController::ShowView();
  MapCover::RestAsItIs();
  if (_userData->LastLeagueSeenDovuzoVA < 0)
    _userData->LastLeagueSeenDovuzoVA = Engine::Require(_userData->GetCurrentLeague())->LeagueIndex;
  RequestDovuzoVA(FindLeagueSeen());
}

void PopupDovuzoVAViewController::InitViewData() {
  PopupViewController::InitViewData();
  _viewPresenter = &GetPresenter<PopupDovuzoVAViewPresenter>();
  _viewPresenter->PreviousLeagueButtonTouch.Add({this, &PopupDovuzoVAViewController::OnPreviousLeagueTouch});
  _viewPresenter->NextLeagueButtonTouch.Add({this, &PopupDovuzoVAViewController::OnNextLeagueTouch});
  _viewPresenter->UpdateButtonTouch.Add({this, &PopupDovuzoVAViewController::OnUpdateTouch});
  _viewPresenter->WatchButtonTouch.Add({this, &PopupDovuzoVAViewController::Watch});
  // An alliance opens below this popup.
  Listen<Events::OpenAllianceFromProfile>({_viewPresenter.Get(), [this](const auto&) { HideView(); }});
}

void PopupDovuzoVAViewController::HideView() {
  _listRequest = nullptr;
  _replayRequest = nullptr;
  _backAction.Release();
  PopupViewController::HideView();
  MapCover::WakeUnlessCovered();
}

// ---- the list ----

void PopupDovuzoVAViewController::RequestDovuzoVA(const LeagueModel* league) {
  if (!league) return HideView();
  _viewPresenter->ShowLoading();
  _viewPresenter->ShowTab(PopupDovuzoVAViewPresenter::TabType::TV);
  _viewPresenter->SetLeagueName(Localize("HUD_DOVUZOVA_LEAGUE_KEY", Localize(league->NameLeagueKey),
                                         Localize(league->ThemeNameLeagueKey)));
  _viewPresenter->ShowArrows(_gameData->GetLeagues().GetPreviousLeague(*league),
                             _gameData->GetLeagues().GetNextLeague(*league));

  auto request = BackendQuery::Make("query/match_replays.tv.list");
  request.AddQueryParam("channel", league->LeagueID);
  // An answer for the league before this one comes too late.
  _listRequest = std::make_unique<Watched>();
  ServiceLocator::GetHttpClient()->Send(
      std::move(request), {_listRequest.get(), [this](const auto& response) { OnResponse(response); }});
}

void PopupDovuzoVAViewController::OnResponse(const Quarrow::Network::HttpResponse& resp) {
  const auto answer = BackendQuery::ReadOrNotify(resp);
  if (!answer) {
    // A player's profile may lie over the list.
    Raise(Events::ForceCloseAlliance());
    return HideView();
  }
  const auto reply = answer->AsDic();
  if (!reply->Get<bool>("has_min_version")) return _viewPresenter->ShowUpdateToNextVersion();

  PopupDovuzoVAViewPresenter::Matches matches;
  for (const auto& entry : reply->Get("list")->AsList()->GetElements()) {
    // One without an id can't be watched.
    if (const auto match = entry->AsDic(); !match->Get<std::string>("match_id").empty())
      matches.push_back(match);
  }
  _viewPresenter->ShowMatches(std::move(matches));
}

// ---- the leagues ----

auto PopupDovuzoVAViewController::FindLeagueSeen() const -> const LeagueModel* {
  return _gameData->GetLeagues().FindByLeagueIndex(_userData->LastLeagueSeenDovuzoVA);
}

void PopupDovuzoVAViewController::ShowLeague(const LeagueModel* league) {
  if (!league) return;
  _userData->LastLeagueSeenDovuzoVA = league->LeagueIndex;
  RequestDovuzoVA(league);
}

void PopupDovuzoVAViewController::OnPreviousLeagueTouch() {
  if (const auto* league = FindLeagueSeen()) ShowLeague(_gameData->GetLeagues().GetPreviousLeague(*league));
}

void PopupDovuzoVAViewController::OnNextLeagueTouch() {
  if (const auto* league = FindLeagueSeen()) ShowLeague(_gameData->GetLeagues().GetNextLeague(*league));
}

void PopupDovuzoVAViewController::OnUpdateTouch() {
  const auto rater = ServiceLocator::GetAppRater();
  if (rater && !rater->StoreUrl.empty()) Engine::OpenUrl(rater->StoreUrl);
}

// ---- a replay ----

void PopupDovuzoVAViewController::Watch(DovuzoVAViewPresenterItem& row) {
  SetIsWaiting(row, true);
  // A popup that closes gives the replay up.
  _replayRequest = std::make_unique<Watched>();
  Watched* guard = _replayRequest.get();
  const auto onStarted = [this, id = row.GetMatchID()] {
    auto& viewed = _userData->DovuzoVABattlesViewed;
    if (std::ranges::count(viewed, id) == 0) viewed.push_back(id);
  };
  const auto onFailed = [this, row = Ref(&row)] {
    SetIsWaiting(*row, false);
    Make<PopupErrorViewController>(Localize("HUD_REPLAY_SYSTEM_ERROR_KEY"),
                                   Localize("HUD_REPLAY_SYSTEM_ERROR_DESCRIPTION_KEY"),
                                   Localize("HUD_BUTTON_OK_KEY"))
        ->ShowView();
  };
  ReplayUtils::GetMatchTurns(*guard, row.GetMatch(), {guard, onStarted}, {guard, onFailed});
}

void PopupDovuzoVAViewController::SetIsWaiting(DovuzoVAViewPresenterItem& row, bool isWaiting) {
  Events::TryToOpenReplay event;
  event.isOK = isWaiting;
  Raise(event);
  _viewPresenter->ActivateTopBlocker(isWaiting);
  row.SetIsLoading(isWaiting);
}

}  // namespace KT::BuildMap::UI::DovuzoVA
