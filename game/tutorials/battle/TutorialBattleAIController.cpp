#include "game/tutorials/battle/TutorialBattleAIController.h"

#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/sim/BattleLaneController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/sim/TeamController.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/leagues/TrainingLeagueModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace KT {
namespace {

/// In front of the opponent's castle.
constexpr int kCounterColumn = 9;
constexpr float kCounterDelay = 1;
constexpr int kEnoughDragons = 8;

int GetBattlesPlayed() {
  return ServiceLocator::GetUserData()->GetTrainingBattlesPlayed();
}

}  // namespace

TutorialBattleAIController::TutorialBattleAIController(BattleController& battle,
                                                       const Model::Game::GameData& gameData)
    : _battle(&battle),
      _gameData(gameData),
      _playerDeploysUntilDrop(gameData.GetTutorialGlobals().GetInt("player_drops_to_ai", 3) - 1),
      _remainingPlayerDeploys(_playerDeploysUntilDrop) {
  Listen<Events::DropAICardEvent>(
      {this, [this](const auto& e) { DeployDragon(e.ID, e.Level, e.Lane, e.Column, e.Delay); }});
  Listen<Events::ActivateAIDefenseEvent>({this, [this](const auto& e) { ActivateDefense(e.Delay); }});
  Listen<::Game::Network::Events::DroppedCardReceivedEvent>(
      {this, [this](const auto& e) { OnCardDropped(e.droppedCard); }});

  const auto& league = *Engine::Require(gameData.GetLeagues().GetTrainingLeagueModel());
  _remainingAIDragons = Engine::At(league.Battles, GetBattlesPlayed()).AINumDragons;
  battle.SetActiveAI(false);
}

void TutorialBattleAIController::DeployDragon(std::string_view type, int level, int lane, int column,
                                              float delay) {
  const auto* dragon = _gameData.GetDragons().FindByCreatureType(type);
  if (!dragon) return;
  const auto side = _battle->GetEnemyTeam().GetTeamController().GetModel();
  side->SetMana(side->GetMana() + dragon->ManaCost);
  _battle->DropDelayedEnemyUnitAt(dragon->Id, level, lane, column, delay);
}

void TutorialBattleAIController::ActivateDefense(float delay) {
  _isScriptOver = true;
  Think();
  _battle->ActivateNextAIDefenseDelayed(delay);
}

void TutorialBattleAIController::Think() {
  _battle->SetActiveAI(CountDragons() < kEnoughDragons);
}

int TutorialBattleAIController::CountDragons() const {
  const auto* side = _battle->GetEnemyTeam().GetTeamController().GetModel();
  int count = 0;
  for (auto* lane : _battle->GetMap()->GetLanes())
    count += static_cast<int>(std::ranges::count(lane->GetDragons(), side, [](const auto* dragon) {
      return dragon->IsAlive() ? dragon->GetTeamModel() : nullptr;
    }));
  return count;
}

void TutorialBattleAIController::OnCardDropped(const ::Game::Network::Events::DroppedCard& card) {
  const bool isPlayers = card.TeamIdx == _battle->GetPlayerTeamIdx();
  if (!isPlayers && --_remainingAIDragons <= 0) _isScriptOver = true;
  if (_isScriptOver) Think();
  if (isPlayers) AnswerPlayer(card);
}

void TutorialBattleAIController::AnswerPlayer(const ::Game::Network::Events::DroppedCard& card) {
  if (_remainingPlayerDeploys >= 1) {
    // Only the first battle counts down to an answer.
    if (GetBattlesPlayed() == 0) _remainingPlayerDeploys--;
    return;
  }
  const auto* dragon = _gameData.GetDragons().FindById(card.UnitModelID);
  if (!dragon) return;
  _remainingPlayerDeploys = _playerDeploysUntilDrop;
  const std::string* counter = _gameData.GetLeagues().GetTrainingLeagueModel()->Counters.Find(dragon->Type);
  DeployDragon(counter ? *counter : dragon->Type, 1, card.LaneID, kCounterColumn, kCounterDelay);
}

}  // namespace KT
