#include "game/leagues/matchmaking/OpponentSearch.h"

#include "engine/platform/Device.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "game/assets/DownloadManager.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/leagues/matchmaking/LeagueUtils.h"
#include "game/leagues/matchmaking/SearchOpponentViewController.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/loading/SceneTransitionManager.h"
#include "game/ui/question/QuestionDialogViewController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Leagues {
namespace {

namespace Steps = Events::MatchmakerSteps;

/// The matchmaker calls from inside its own work, which must end before screens and scenes change.
void Defer(Callback<void()> action) {
  ServiceLocator::GetInstance()->CallMethodNextUpdate(std::move(action));
}

void LoadScene() {
  DownloadManager::GetInstance().StopAll();
  LeagueUtils::ChooseArena();
  SceneTransitionManager::SwitchToScene(ServiceLocator::GetUserData()->BattleSceneBundle);
}

}  // namespace

bool OpponentSearch::IsConnected() {
  const auto connection = ServiceLocator::GetConnectionManager();
  return connection && connection->IsConnected();
}

void OpponentSearch::NotifyNotConnected() {
  Notify(Localize("BATTLE_NOTIFICATION_WAIT_UNTIL_WEBSOCKET_READY_KEY"));
}

void OpponentSearch::Start() {
  auto& player = *ServiceLocator::GetUserData();
  player.SetBattleInTrainingCamp(false);
  if (!player.IsBattleTrainingFinished())
    return LeagueUtils::OfflineMatchMaking({this, [this] { Leaving(); }});

  _isCanceling = _hasEstimate = false;
  ShowView();
  Leaving();

  auto& network = *ServiceLocator::GetNetworkConnectionsController();
  network.GenerateConnectID();
  Raise(Events::MatckmakerStateChangedEvent(Steps::BattleButtonPressed));
  LeagueUtils::ChooseArena();
  network.StartClient({.MatchFound = {this, &OpponentSearch::OnMatchFound},
                       .MatchmakingStopped = {this, &OpponentSearch::OnStopped},
                       .Timeout = {this, &OpponentSearch::OnTimeout},
                       .EstimatedTime = {this, &OpponentSearch::OnEstimate}});
}

void OpponentSearch::StartTrainingCamp() {
  ShowView();
  Raise(Events::LockBackButton());
  _computer = std::make_unique<Watched>();
  LeagueUtils::TrainingCampMatchmaking({this, [this] { Leaving(); }}, {this, [this] { OnStopped(true); }},
                                       _computer.get());
}

void OpponentSearch::ShowView() {
  if (!_view) {
    _view = Make<SearchOpponentViewController>();
    _view->CancelAction.Add({this, &OpponentSearch::OnCancelClicked});
  }
  _view->ShowView();
}

void OpponentSearch::OnEstimate(int seconds) {
  _hasEstimate = true;
  // The search was called off before it began, or has begun anew and forgotten it.
  if (_isCanceling)
    return Defer({this, [] { ServiceLocator::GetNetworkConnectionsController()->StopMatchmaking(); }});
  Defer({this, [this, seconds] {
           const int league = ServiceLocator::GetUserData()->GetCurrentLeagueId();
           _view->ShowEstimatedTime(
               seconds, ServiceLocator::GetGameData()->GetLeagues().GetMatchMakingCoundown(league));
         }});
}

void OpponentSearch::OnMatchFound() {
  _view->HideView();
  // The arena loads without a touch.
  Engine::Device::Get().KeepAwake(true);
  Defer({this, [] { LoadScene(); }});
}

void OpponentSearch::OnTimeout(bool isAI) {
  // Whoever was calling the search off doesn't want the computer either.
  if (_isCanceling) return Defer({this, [this] { OnStopped(true); }});
  if (isAI) {
    return Defer({this, [this] {
                    _computer = std::make_unique<Watched>();
                    LeagueUtils::OfflineMatchMaking({}, {}, _computer.get());
                  }});
  }
  Make<QuestionDialogViewController>()
      ->Init(Localize("POPUP_RETRY_MATCHMAKING_TITLE_KEY"),
             Localize("POPUP_RETRY_MATCHMAKING_DESCRIPTION_KEY"),
             Localize("POPUP_BUTTON_MATCHMAKING_RETRY_KEY"), Localize("HUD_BUTTON_CANCEL_KEY"))
      .OnOkButtonClicked({this,
                          [this] {
                            Defer({this, &OpponentSearch::TryAgain});
                          }})
      .OnCancelButtonClicked({this,
                              [this] {
                                Defer({this, &OpponentSearch::GiveUp});
                              }})
      .SetBaseViewDepth(20)
      .ShowView();
}

void OpponentSearch::TryAgain() {
  Raise(Events::MatckmakerStateChangedEvent(Steps::MatchNotFoundRetry));
  OnStopped(true);
  Raise(Events::LockBackButton());
  Start();
}

void OpponentSearch::GiveUp() {
  Raise(Events::MatckmakerStateChangedEvent(Steps::MatchNotFoundCancel));
  OnStopped(true);
}

void OpponentSearch::OnStopped(bool successful) {
  _isCanceling = false;
  if (!successful) return;
  _view->HideView();
  Raise(Events::UnlockBackButton());
  Returning();
}

void OpponentSearch::OnCancelClicked() {
  if (std::exchange(_computer, nullptr)) return OnStopped(true);
  if (!IsConnected()) return NotifyNotConnected();
  // Before the first estimate there is nothing to stop yet.
  if (!std::exchange(_isCanceling, true) && _hasEstimate)
    ServiceLocator::GetNetworkConnectionsController()->StopMatchmaking();
}

}  // namespace KT::BuildMap::UI::Leagues
