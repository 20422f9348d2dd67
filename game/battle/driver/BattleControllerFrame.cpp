#include "engine/scene/World.h"
#include "framework/core/Log.h"
#include "framework/core/TimeUtils.h"
#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/driver/BattleBoard.h"
#include "game/battle/driver/BattleClock.h"
#include "game/battle/driver/BoardTouch.h"
#include "game/battle/driver/CardDeployment.h"
#include "game/battle/driver/DefenseActivation.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/view/BattleViewsHelper.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/services/ServiceLocator.h"

// The battle's frame, and the time that the player spends away.
namespace KT {
namespace {

namespace TimeUtils = Quarrow::Utils::TimeUtils;
namespace ViewsManager = BattleViews::DeterministicBattleViewsManager;

constexpr int kStepMillis =
    ::Game::DeterministicBattle::Commands::LockstepCommandsController::kSimulationStepDuration;
constexpr float kStepDuration = static_cast<float>(kStepMillis) / 1000;

}  // namespace

void BattleController::OnFrame() {
  if (!GetHUD() || !IsRunningBattle()) return;
  const Engine::Input& input = Engine::Input::Get();
  if (Quarrow::Base::DebugUtils::IsDebugBuild() && input.WentDown(Engine::Key::R))
    return OnDeterministicBattleEnds();
  const float delta = Engine::World::Get().GetTime().GetDelta();
  Update(delta, ChooseFinger(input));
  FollowSteps(delta);
  if (IsRunningBattle()) _deployment->UpdateWaitingCard();
  ServiceLocator::GetNetworkConnectionsController()->RecheckLag();
}

/// The one that drags a card, or else the one that came down last. A thumb that holds the device rests.
const Engine::Touch* BattleController::ChooseFinger(const Engine::Input& input) {
  const Engine::Touch* landed = input.GetLanded();
  if (landed && !_deployment->IsDraggingCard) _finger = landed->Id;
  const std::vector<Engine::Touch>& touches = input.GetTouches();
  const auto found = std::ranges::find(touches, _finger, &Engine::Touch::Id);
  return found == touches.end() ? nullptr : &*found;
}

void BattleController::Update(float delta, const Engine::Touch* finger) {
  if (IsSinglePlayerMode()) {
    StepSimulation(delta);
  } else if (_isPaused) {
    return;
  }
  if (!std::exchange(_hasShownLife, true)) UpdateLife();
  UpdateShieldLife();
  _previews->UpdateManaLabel();
  if (IsBattleEnded()) return;

  if (!IsAnyController()) _board->UnselectLanes();
  if (IsSinglePlayerMode()) _enemyDrops->ManageDropEnemiesUnits();
  if (finger && !IsReplayMatch() && !_touch->Dispatch(*finger)) return;
  UpdateBoard(finger != nullptr);
  if (!_isMainTutorialActive) _clock->UpdateTimer(*_map, *GetHUD(), _isPaused);
}

/// Against a player the lockstep client steps the battle, and in a replay the simulator does.
void BattleController::StepSimulation(float delta) {
  if (_isPaused) return;
  for (_accumulated += delta; _accumulated >= kStepDuration; _accumulated -= kStepDuration)
    _map->Update(kStepMillis);
}

void BattleController::FollowSteps(float delta) {
  const int now = _map->GetElapsedTime();
  const int stepped = now - std::exchange(_mapTime, now);
  _delay =
      std::clamp(_delay + static_cast<float>(stepped) - delta * 1000, 0.f, static_cast<float>(kStepMillis));
}

void BattleController::UpdateBoard(bool isTouched) {
  if (!isTouched) {
    if (IBattleHand* hand = GetPlayerHand()) hand->OnForceDraggingOut();
    _deployment->IsDraggingCard = false;
    _board->UnselectLanes();
  } else if (IsAnyController()) {
    _board->ShowSelection();
  }
  if (!IsReplayMatch()) _board->ShowPlaneRed(GetActiveDragonCard() && !_canDeployInAllTiles);
}

// ---- in the background ----

/// The computer doesn't wait for a player who has left, any more than another player would. It does wait in a
/// battle that the player has paused before.
bool BattleController::PlaysOnInBackground() const {
  return !_isMainTutorialActive && IsSinglePlayerMode() && IsRunningBattle() && GetHUD();
}

void BattleController::OnApplicationWillPause() {
  if (!PlaysOnInBackground() || IsPaused()) return;
  _pausedTime = TimeUtils::GetNow();
  PauseGame();
}

void BattleController::OnApplicationResumed() {
  const auto since = std::exchange(_pausedTime, std::nullopt);
  if (!PlaysOnInBackground() || !since) return;
  ResumeGame();
  // The device's clock may have been set back meanwhile.
  RecoverUpdate(std::max(std::chrono::duration<float>(TimeUtils::GetNow() - *since).count(), 0.f));
}

void BattleController::RecoverUpdate(float seconds) {
  _accumulated = 0;
  _aiTeam->SetRecoveringFromPause(true);
  _aiTeam->ActivateAI();
  ViewsManager::SetDisableViewCreation(true);
  // What either side plays arrives as a command, and no frame delivers these meanwhile.
  const auto commands = ServiceLocator::GetNetworkConnectionsController()->GetLockstepClient();
  // In `float`, like the frames, so that each slice makes exactly one step.
  for (; seconds > 0 && !IsBattleEnded(); seconds -= kStepDuration) {
    const float slice = std::min(seconds, kStepDuration);
    Engine::Guarded("catching up with the battle", [&] {
      if (commands) commands->Update(kStepMillis);
      Update(slice, nullptr);
      if (IsRunningBattle()) _deployment->UpdateWaitingCard();
      _playerTeam->Update(slice);
      _aiTeam->Update(slice);
    });
  }
  _aiTeam->SetActiveAI(!IsBattleEnded());
  _aiTeam->SetRecoveringFromPause(!IsBattleEnded());
  ViewsManager::SetDisableViewCreation(false);
  ShowWhatWasMissed(true, false);
}

/// A player who has returned to a battle against another has caught up.
void BattleController::SimulationRecovered() {
  const bool isSceneNew = !ServiceLocator::GetNetworkConnectionsController()->IsReconnectingWithoutReset();
  const IBattleHUD* hud = GetHUD();
  ShowWhatWasMissed(isSceneNew || (hud && hud->OwesCards()), isSceneNew);
}

void BattleController::ShowWhatWasMissed(bool dealsCards, bool announcesTowers) {
  BattleViews::BattleViewsHelper::CreateNotSpawnedViews(*_map);
  if (IsBattleEnded()) return;
  if (dealsCards) {
    // One that was held over the board when the player left is dealt with the others.
    for (int slot = 0; slot < CardPreviews::kSlots; slot++) RemoveSelectedUnit(slot);
    _playerTeam->RefreshHand();
    if (IBattleHUD* hud = GetHUD()) hud->ShowInitialCards();
    _deployment->HideWaitingCard();
  }
  // A banner that was lost meanwhile has made room for another.
  _defenses->ShowActivateDefenses(ETeamType::PLAYER, false, announcesTowers);
}

}  // namespace KT
