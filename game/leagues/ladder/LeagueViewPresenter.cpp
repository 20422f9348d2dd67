#include "game/leagues/ladder/LeagueViewPresenter.h"

#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/leagues/ladder/BegginersLeagueController.h"
#include "game/leagues/ladder/LeagueInfoPopupViewController.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"

namespace KT::Leagues {
namespace {

ENGINE_REGISTER([] { Engine::Register<LeagueViewPresenter>("KT.Leagues.LeagueViewPresenter"); });

}  // namespace

void LeagueViewPresenter::AwakeEngineMsg() {
  for (const auto& page : {_normalLeagueController, _legendaryLeagueController}) {
    page->Unlocked.Add({this, [this] { Unlocked(); }});
  }
}

void LeagueViewPresenter::Initialize(const LeagueModel& league, LeagueState state, bool isFirstPromotion) {
  const auto& ladder = ServiceLocator::GetGameData()->GetLeagues();
  const bool isTraining = ladder.WeAreVisitingTrainingLeague(league);
  const bool showsMilestones =
      isTraining && !isFirstPromotion && !ServiceLocator::GetUserData()->IsMainTutorialCompleted();
  _leagueShown = &league;
  _page = showsMilestones                          ? nullptr
          : ladder.WeAreVisitingLastLeague(league) ? _legendaryLeagueController
                                                   : _normalLeagueController;

  _buttonInfo->SetIsActive(!isTraining);
  _begginersLeagueController->GetObject()->SetIsActive(showsMilestones);
  for (const auto& page : {_normalLeagueController, _legendaryLeagueController}) {
    page->GetObject()->SetIsActive(page == _page);
  }
  showsMilestones ? _begginersLeagueController->StartMilestones() : _page->Init(league, state, isTraining);
}

SceneObject* LeagueViewPresenter::GetLeagueIconTrans() const {
  return _page ? _page->GetInitialGO() : _begginersLeagueController->GetAnimationOrigin();
}

void LeagueViewPresenter::OnGetMoreInfoButtonTouch() {
  RaiseButtonSound();
  InfoPopupOpen();
  const auto popup = Make<BuildMap::UI::Leagues::LeagueInfoPopupViewController>();
  popup->OnClose.Add({this, [this] { InfoPopupClosed(); }});
  popup->ShowWithLeague(*_leagueShown);
}

void LeagueViewPresenter::OnSelectLeague() {
  if (!_leagueShown) return;
  Events::LeagueSelected selected;
  selected.League = _leagueShown;
  Raise(selected);
}

}  // namespace KT::Leagues
