#include "framework/core/Log.h"
#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/driver/BattleBoard.h"
#include "game/battle/driver/CardDeployment.h"
#include "game/battle/driver/DefenseActivation.h"
#include "game/battle/driver/IBattleHUD.h"
#include "game/battle/driver/MatchResult.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/tools/BattlePerformanceReporter.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

// The castles' life, and the end of the battle.
namespace KT {
namespace {

using namespace ::Game::Network::Events;
namespace Steps = Events::MatchmakerSteps;

/// Strikes a castle down to so much health.
void LeaveHealth(const BattleTeamController& side, int health) {
  side.GetTeamController().Hit({side.GetHealth() - health, 0, Fix64Vector::zero});
}

}  // namespace

void BattleController::UpdateLife() const {
  if (!GetHUD()) return;
  for (const BattleTeamController* side : {&GetPlayerTeam(), &GetEnemyTeam()}) {
    const TeamController& team = side->GetTeamController();
    const auto life = float(team.GetModel()->GetCurrentHealth());
    GetHUD()->UpdateLife(side->GetTeamType(), life, life / float(team.GetModel()->GetMaxHealth()),
                         float(team.GetFirstHealth()), float(team.GetSecondHealth()), true);
  }
}

void BattleController::UpdateShieldLife() const {
  for (const BattleTeamController* side : {&GetPlayerTeam(), &GetEnemyTeam()}) {
    const auto& castle = *side->GetTeamController().GetModel();
    if (castle.GetArmourMaxHealth() <= 0) continue;
    const auto life = float(castle.GetArmourCurrentHealth());
    GetHUD()->UpdateShieldLife(side->GetTeamType(), life, life / float(castle.GetArmourMaxHealth()));
  }
}

void BattleController::OnDeterministicBattleEnds() {
  if (IsBattleEnded()) return;
  const bool isSinglePlayer = IsSinglePlayerMode();
  UpdateLife();
  // Steps of the tutorial that still wait for a card go on.
  const auto awaited =
      ServiceLocator::GetGameData()->GetTutorialGlobals().GetIntList("deploy_cards_deck_order_1");
  for (std::size_t i = 0; i < awaited.size(); i++) Raise(Events::CardDeployed());
  // A tower that was ordered is offered again, and goes with the others.
  _defenses->CancelPlayerDefense();
  if (GetHUD()) GetHUD()->HideDefenseButtons();

  if (isSinglePlayer) {
    Raise(BattleResultReceived(Make<Quarrow::Attributes::AttrDic>()));
    ServiceLocator::GetNetworkConnectionsController()->SinglePlayerBattleEnded();
  } else {
    const TeamController &left = *_map->GetTeams()[0], &right = *_map->GetTeams()[1];
    Raise(SendBattleResultsEvent(static_cast<std::uint8_t>(left.GetObtainedBanners()),
                                 static_cast<std::uint8_t>(right.GetObtainedBanners()),
                                 int(left.GetModel()->GetCurrentHealth()),
                                 int(right.GetModel()->GetCurrentHealth())));
    Raise(Events::MatckmakerStateChangedEvent(Steps::PhotonEndRequest));
  }
  BattleFinished();
  Events::BattleFinishedEvent finished;
  finished.RTMPMatch = !isSinglePlayer;
  finished.AIMatch = isSinglePlayer;
  finished.TrainingCampMatch = ServiceLocator::GetUserData()->IsBattleInTrainingCamp();
  finished.ReplayMatch = IsReplayMatch();
  Raise(finished);
}

void BattleController::BattleFinished() {
  _tutorialAIBattle = nullptr;
  _phase = Phase::Ended;
  Raise(Events::TimeScaleEvent(1));
  if (IBattleHand* hand = GetPlayerHand()) hand->OnForceDraggingOut();
  if (GetHUD()) GetHUD()->ShowEmotesPanel(false);
  // No drop will be answered any more.
  _deployment->ClearBoard();
  _board->HidePlaneRed();
  _playerTeam->ResetCastle();
  _aiTeam->ResetCastle();
  KeepScreenAwake(false);
  if (_performanceReporter)
    Raise(Events::BattlePerformanceEvent(GetBattleUID(), _performanceReporter->StopRecording()));
}

// ---- the result ----

void BattleController::OnBattleResult(const BattleResultReceived& e) {
  StopListening<BattleResultReceived>({this, &BattleController::OnBattleResult});
  if (IsSinglePlayerMode())
    return UpdateBattleResultsScreen(_playerTeam->GetBannersEarned(), _aiTeam->GetBannersEarned());
  Raise(Events::MatckmakerStateChangedEvent(Steps::PhotonEndReceived));
  const MatchResult result =
      MatchResult::Book(*Engine::Require(e.result), GetUserId(), *ServiceLocator::GetUserData());
  Run(EndWithHost(result.PlayerFlags, result.OpponentFlags));
}

Routine BattleController::EndWithHost(int playerFlags, int enemyFlags) {
  // The intro may still hide the board.
  while (!GetHUD()) co_yield NextFrame{};
  UpdateBattleResultsScreen(playerFlags, enemyFlags);
  co_yield NextFrame{};
  if (IsRunningBattle()) _map->FinishBattle();
}

void BattleController::OnSimulationEnded(const Events::SimulationEndedEvent& e) {
  StopListening<Events::SimulationEndedEvent>({this, &BattleController::OnSimulationEnded});
  UpdateBattleResultsScreen(e.Player0Banners, e.Player1Banners);
}

void BattleController::UpdateBattleResultsScreen(int playerDragonPoints, int enemyDragonPoints) const {
  if (!GetHUD()) return LOG_E("[UpdateBattleResultsScreen] PVZHUDController is null");
  GetHUD()->ShowVictoryPanel(GetFinishState(playerDragonPoints, enemyDragonPoints), playerDragonPoints,
                             enemyDragonPoints, GetBattleUID());
}

// ---- debugging ----

void BattleController::ForceDefeat() {
  if (IsRunningBattle()) LeaveHealth(*_playerTeam, 0);
}

void BattleController::ForceVictory() {
  if (IsRunningBattle()) LeaveHealth(*_aiTeam, 0);
}

void BattleController::ForceDraw() {
  constexpr int kHealthLeft = 400;
  if (!IsRunningBattle()) return;
  LeaveHealth(*_playerTeam, kHealthLeft);
  LeaveHealth(*_aiTeam, kHealthLeft);
  _map->SetElapsedTime(_map->GetBattleDuration() + _map->GetOvertime());
}

}  // namespace KT
