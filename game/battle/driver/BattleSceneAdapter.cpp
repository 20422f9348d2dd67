#include "game/battle/driver/BattleSceneAdapter.h"

#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/driver/BattleBoard.h"
#include "game/battle/driver/BattleCamera.h"
#include "game/battle/driver/BattleServices.h"
#include "game/battle/driver/BoardTouch.h"
#include "game/battle/driver/CardDeployment.h"
#include "game/battle/driver/DefenseActivation.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/events/Dispatch.h"
#include "game/player/UserData.h"
#include "game/services/InterruptedBattle.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/ILoginService.h"

// What others ask of the battle's scene.
namespace KT {
namespace {

Routine InstantiateTutorialDragonDelayed(::Game::Network::Events::DroppedCard card, float delay) {
  co_yield Seconds{delay};
  Raise(::Game::Network::Events::SendDroppedCardEvent(card));
}

}  // namespace

// ---- the network and the views ----

void BattleController::SceneAdapter::CancelUnitsDeployment() {
  _battle.GetDeployment().CancelUnitsDeployment();
}

void BattleController::SceneAdapter::ChargeDeployment(int teamIdx, int cost, bool isPending) {
  BattleTeamController& side =
      teamIdx == _battle.GetPlayerTeamIdx() ? _battle.GetPlayerTeam() : _battle.GetEnemyTeam();
  side.CurrentDeploymentCost += cost;
  if (isPending) side.PendingManaSpent += cost;
}

bool BattleController::SceneAdapter::IsPlaneRedActive(int column) const {
  return _battle.IsSpecialUnit(ESpecialUnits::SPELL) ||
         (column <= _battle.GetPlayerTeam().GetColumnType() + 1 && _battle.GetBoard().IsPlaneRedShown());
}

Engine::Quaternion BattleController::SceneAdapter::GetLaneRotation(int laneId) const {
  // The nearer a lane, the more steeply it is seen, and the further its dragons lean back.
  static constexpr std::array<float, 5> kLean{44, 40, 35, 30, 24};
  return Engine::Quaternion::FromEuler({0, 90, Engine::At(kLean, laneId)});
}

// ---- the kind of battle ----

bool BattleController::IsReplayMatch() {
  const Service<BattleServices> services;
  return services && services->IsReplayMatch;
}

void BattleController::SetIsReplayMatch(bool value) {
  if (const Service<BattleServices> services; services) services->IsReplayMatch = value;
}

bool BattleController::IsSinglePlayerMode() const {
  // A battle against the computer that couldn't be prepared leaves the network's switch set.
  if (IsReplayMatch()) return false;
  const auto network = ServiceLocator::GetNetworkConnectionsController();
  const auto player = ServiceLocator::GetUserData();
  return !network || network->IsSinglePlayerMode() || !player || !player->IsMainTutorialCompleted();
}

bool BattleController::IsRecoveringMatch() {
  const auto network = ServiceLocator::GetNetworkConnectionsController();
  return network && network->ShouldReconnect();
}

bool BattleController::CanDeploy() const {
  if (IsSinglePlayerMode() || ServiceLocator::GetUserData()->IsBattleInTrainingCamp()) return true;
  const auto network = ServiceLocator::GetNetworkConnectionsController();
  // Whoever comes back sees the board before the host takes commands again, or before the first turn.
  const bool hasCaughtUp =
      network->GetClientConnectionState() == ::Game::Network::Controllers::ConnectionState::Connected;
  return hasCaughtUp && network->IsClientConnected() && !network->IsClientLagging();
}

std::uint64_t BattleController::GetUserId() const {
  if (IsReplayMatch()) return _replayUserId;
  return Engine::Require(ServiceLocator::GetLoginService()->GetLoggedUser())->UserId;
}

std::string BattleController::GetBattleUID() const {
  const auto player = ServiceLocator::GetUserData();
  if (!_battleUID.empty() || !player) return _battleUID;
  const bool isTraining = !player->IsBattleTrainingFinished();
  if (isTraining) InterruptedBattle::Remember(std::to_string(player->GetTrainingBattlesPlayed() + 1));
  if (isTraining || IsSinglePlayerMode()) _battleUID = InterruptedBattle::FindId();
  return _battleUID;
}

BattleTeamController& BattleController::GetEnemyTeam() const {
  return *_aiTeam;
}

// ---- the HUD ----

IBattleHand* BattleController::GetPlayerHand() {
  return GetHUD() ? GetHUD()->GetHand(0) : nullptr;
}

IBattleHand* BattleController::GetPlayerPresenter(ETeamType teamType) const {
  return GetHUD() ? GetHUD()->GetHand(IsReplayMatch() && teamType != ETeamType::PLAYER ? 1 : 0) : nullptr;
}

IHandCard* BattleController::GetActiveDragonCard() {
  const IBattleHand* hand = GetPlayerHand();
  if (!hand) return nullptr;
  return hand->GetCurrentCardActive() ? hand->GetCurrentCardActive() : hand->GetCurrentCardToDeploy();
}

bool BattleController::SetDragon(const IHandCard* card, bool canDeployInAllTiles, bool forceCardSelected) {
  const CardPreviews::Slot* slot = _previews->FindSlot(card);
  if (!forceCardSelected && slot && slot->Unit) return false;
  _canDeployInAllTiles = canDeployInAllTiles;
  return true;
}

void BattleController::OnCardDragStarted(int finger) {
  _deployment->IsDraggingCard = true;
  _finger = finger;
}

void BattleController::RemoveSelectedUnit(int slotPosition) {
  _previews->RemoveSelectedUnit(_previews->FindSlot(slotPosition));
  _touch->ForgetLane();
}

bool BattleController::IsAnyController() const {
  return _previews->IsAnyController();
}

bool BattleController::IsSpecialUnit(ESpecialUnits kind, const IHandCard* cardToCheck) const {
  return CardPreviews::IsSpecialUnit(kind, cardToCheck ? cardToCheck : GetActiveDragonCard());
}

int BattleController::GetManaCostUnitWaitingToBeDeployed() const {
  return _deployment->GetManaCostUnitWaitingToBeDeployed();
}

void BattleController::ActivatePlayerDefense(const std::string& id, int slot) {
  _defenses->ActivatePlayerDefense(id, slot);
}

void BattleController::AddColumn(BattleTeamController& teamController, float delay) {
  _board->AddColumn(teamController, delay);
}

void BattleController::AnimateCameraOut() {
  _camera->AnimateCameraOut();
}

// ---- the tutorial's opponent ----

void BattleController::DropDelayedEnemyUnitAt(int modelId, int level, int lane, int column, float delay) {
  // With 0 for the mirror it counts as a mirror's drop, which takes no card from the computer's hand.
  Run(InstantiateTutorialDragonDelayed({.UnitModelID = modelId,
                                        .LaneID = lane,
                                        .Column = column,
                                        .TeamIdx = _enemyTeamIdx,
                                        .UnitLevel = level,
                                        .MirrorModelID = 0},
                                       delay));
}

void BattleController::ActivateNextAIDefenseDelayed(float delay) {
  _defenses->ActivateNextAIDefenseDelayed(delay);
}

void BattleController::SetActiveAI(bool isActive) {
  if (isActive) return _aiTeam->ActivateAI();
  _aiTeam->SetActiveAI(false);
}

}  // namespace KT
