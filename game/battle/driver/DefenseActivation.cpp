#include "game/battle/driver/DefenseActivation.h"

#include <strings.h>

#include "engine/animation/ClipPlayer.h"
#include "engine/scene/World.h"
#include "framework/core/math/RandomUtils.h"
#include "game/battle/driver/BattleCards.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/driver/DropTracking.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/sim/DeterministicBattleDataHelper.h"
#include "game/battle/sim/MapController.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/events/Dispatch.h"
#include "game/model/GlobalsModel.h"
#include "game/services/ServiceLocator.h"
#include "game/utils/texts/Localize.h"

namespace Game::ZIZ {

void ZIZDefenseSlotView::HideParticles() {
  if (_particles) _particles->SetIsActive(false);
}

void ZIZDefenseSlotView::SetIsActivated(bool isActivated, std::string_view clip) {
  if (std::exchange(_isActivated, isActivated) == isActivated) return;
  if (auto* animation = GetObject()->FindBelow<Engine::ClipPlayer>()) animation->Play(clip);
  if (_particles) _particles->SetIsActive(isActivated);
}

}  // namespace Game::ZIZ

namespace KT {
namespace {

using BattleViews::DeterministicBattleViewsManager::IsViewCreationDisabled;
using ::Game::Network::Events::ActivateDefenseReceivedEvent;
using ::Game::Network::Events::SendActivateDefenseEvent;

constexpr int kDefenseCount = 3;
/// In seconds. On the worst line that isn't lost, an answer takes less: one that holds everything back for
/// eight seconds may still bring the order, whose mana must not be spent twice.
constexpr float kLongestAnswer = 12;
/// With the wall around it.
constexpr float kPlatformRadius = 3;

bool IsFree(const TeamController& team, int slot) {
  return Engine::At(team.GetDefenses(), slot) == nullptr;
}

/// Null for a slot that the side has brought no tower for.
const BattleTowerModel* FindRegisteredTower(const TeamController& team, int slot) {
  const auto& registered = team.GetRegisteredDefenses();
  if (slot < 0 || slot >= std::ssize(registered)) return nullptr;
  return BattleCards::FindTower(Engine::At(registered, slot).ID);
}

ENGINE_REGISTER([] {
  Engine::Register<DefenseActivation>("KT.DefenseActivation");
  Engine::Register<::Game::ZIZ::ZIZDefenseSlotView>("Game.ZIZ.ZIZDefenseSlotView");
});

}  // namespace

void DefenseActivation::Init(BattleController& battle) {
  _battle = &battle;
  Listen<ActivateDefenseReceivedEvent>({this, &DefenseActivation::InstantiateNetworkDefense});
}

// ---- what is offered ----

void DefenseActivation::ShowActivateDefenses(ETeamType teamType, bool destroyCastle,
                                             bool showDefensesPanel) const {
  const BattleTeamController& player = _battle->GetPlayerTeam();
  if (player.GetTeamController().GetRegisteredDefenses().empty()) {
    for (const auto& platform : _playerDefenseSpots) platform->Deactivate();
    return;
  }
  if (IsViewCreationDisabled() || BattleController::IsReplayMatch()) return;

  const auto lightFreePlatforms = [](const TeamController& team, const Platforms& platforms) {
    for (int slot = 0; slot < kDefenseCount; slot++) {
      if (team.IsDefenseAvailable() && IsFree(team, slot)) Engine::At(platforms, slot)->Activate();
    }
  };
  lightFreePlatforms(player.GetTeamController(), _playerDefenseSpots);
  lightFreePlatforms(_battle->GetEnemyTeam().GetTeamController(), _opponentDefenseSpots);

  IBattleHand* hand = BattleController::GetPlayerHand();
  if (!hand) return;
  if (!player.GetTeamController().IsDefenseAvailable()) {
    hand->HideDefenseButtons();
  } else if (teamType == ETeamType::PLAYER) {
    hand->ShowDefenseButtons(ListOffers(), player.GetBannerLostNumber(), destroyCastle, showDefensesPanel);
  }
}

DefenseSlots DefenseActivation::ListOffers() const {
  const TeamController& team = _battle->GetPlayerTeam().GetTeamController();
  const bool hasOwnCost = BattleCards::GetCombatGlobals().GetInt("LoadDefenseCost", 0) >= 1;
  const int nextCost = ::Game::DeterministicBattle::DeterministicBattleDataHelper::NextDefenseCost(
      team.GetMap().GetGameData(), team.GetActiveDefensesCount());

  DefenseSlots offers;
  auto next = team.GetRemainingDefenses().begin();
  for (int slot = 0; slot < kDefenseCount && next != team.GetRemainingDefenses().end(); slot++) {
    if (!IsFree(team, slot)) continue;
    const BattleCards::Defense& defense = *next++;
    const BattleTowerModel* tower = BattleCards::FindTower(defense.ID);
    if (!tower) continue;
    Engine::At(offers, slot) = {tower->Type, tower->GetThumbnailName(), defense.Level,
                                hasOwnCost ? tower->ManaCost : nextCost,
                                Engine::At(_playerDefenseSpots, slot)->IsActivated()};
  }
  return offers;
}

void DefenseActivation::TouchPlatforms(const Engine::Ray& finger) const {
  const BattleTeamController& player = _battle->GetPlayerTeam();
  const TeamController& team = player.GetTeamController();
  if (team.GetRegisteredDefenses().empty() || team.IsDefenseAvailable() || finger.Direction.Y >= 0) return;
  for (int slot = 0; slot < kDefenseCount; slot++) {
    const Vector3 platform = Engine::At(_playerDefenseSpots, slot)->GetTransform().GetPosition();
    const Vector3 touched = finger.At((platform.Y - finger.Origin.Y) / finger.Direction.Y);
    if (IsFree(team, slot) && (touched - platform).GetLength() < kPlatformRadius)
      Service<IBattleHUD>()->ShowGenericMessageDown(
          Localize("HUD_DEFENCE_UNLOCKED_KEY", player.GetBannerLostNumber() + 1));
  }
}

// ---- the player's towers ----

void DefenseActivation::ActivatePlayerDefense(const std::string& id, int slot) {
  if (!_battle->CanDeploy() || _awaitedSlot) return;
  IBattleHUD& hud = *Service<IBattleHUD>();
  if (hud.WePressedAnActivatedDefense(slot)) return hud.ForceClearPressedAnActivatedDefense(slot);

  BattleTeamController& player = _battle->GetPlayerTeam();
  const TeamController& team = player.GetTeamController();
  const auto& registered = team.GetRegisteredDefenses();
  if (slot >= std::ssize(registered)) return;
  const auto found = std::ranges::find_if(
      registered, [&id](const auto& defense) { return strcasecmp(defense.ID.c_str(), id.c_str()) == 0; });
  if (found == registered.end()) throw Engine::InvalidOperationError("Trying to activate unexistent defense");
  const BattleTowerModel* tower = BattleCards::FindTower(found->ID);
  if (!tower) return;
  if (player.GetEnergy() <
      static_cast<float>(tower->ManaCost + _battle->GetManaCostUnitWaitingToBeDeployed()))
    return hud.ShowGenericMessageDown(Localize(Keys::HUD_COMBAT_NO_MANA_KEY));

  ShowReach(*tower);
  hud.HighlightDefense(_battle->GetPlayerTeamIdx(), slot, team.IsDefenseAvailableAfterPressDefense());
  if (!IsViewCreationDisabled() && !BattleController::IsReplayMatch())
    player.CurrentDeploymentCost += tower->ManaCost;
  _awaitedSlot = slot;
  Raise(SendActivateDefenseEvent(
      {_battle->GetPlayerTeamIdx(), static_cast<int>(found - registered.begin()), slot}));
  Raise(Events::DefenseDeployed());
  Run(RaiseDefenseDeployedDelayed());
  Run(AwaitAnswer());
}

void DefenseActivation::ShowReach(const BattleTowerModel& tower) const {
  const auto toScene = [](int distance) {
    return static_cast<float>(
        int(distance * ::Game::DeterministicBattle::DeterministicBattleUtils::kGameToEngineWidth));
  };
  const auto& behavior = tower.GetBehaviorSetModel();
  const float length = toScene(behavior.AttackDistanceMax - behavior.AttackDistanceMin);
  const float start = toScene(behavior.AttackDistanceMin) - BoardGeometry::kCastleDistance;
  _defensesAreaPreview->GetTransform().SetLocalScale({length / BoardGeometry::kCellSizeX, 1, 1});
  _defensesAreaPreview->GetTransform().SetLocalPosition({start + length / 2, 0, 0});
  _defensesAreaPreview->SetIsActive(length > 0);
}

Routine DefenseActivation::RaiseDefenseDeployedDelayed() {
  co_yield Seconds{1};
  Raise(Events::DefenseDeployedDelayed());
}

Routine DefenseActivation::AwaitAnswer() {
  for (float waited = 0; waited < kLongestAnswer;) {
    co_yield NextFrame{};
    if (!_awaitedSlot) co_return;
    // While no turn comes, no answer can.
    const auto& turns = ServiceLocator::GetNetworkConnectionsController()->GetLockstepClient();
    if (!turns || turns->IsConnected()) waited += Engine::World::Get().GetTime().GetDelta();
  }
  CancelPlayerDefense();
}

void DefenseActivation::CancelPlayerDefense() {
  _defensesAreaPreview->SetIsActive(false);
  const auto slot = std::exchange(_awaitedSlot, std::nullopt);
  if (!slot) return;
  // Its button may have slid away by now.
  if (IBattleHand* hand = BattleController::GetPlayerHand()) hand->DisableDefenseHighlight(*slot);
  BattleTeamController& player = _battle->GetPlayerTeam();
  if (const BattleTowerModel* tower = FindRegisteredTower(player.GetTeamController(), *slot))
    player.ReleaseMana(tower->ManaCost, 0);
  ShowActivateDefenses(ETeamType::PLAYER, false, false);
}

// ---- the computer's towers ----

bool DefenseActivation::NeedToActivateDefenses() {
  const BattleTeamController& computer = _battle->GetEnemyTeam();
  const TeamController& team = computer.GetTeamController();
  const auto& registered = team.GetRegisteredDefenses();
  const auto& remaining = team.GetRemainingDefenses();
  if (!team.IsDefenseAvailable() || remaining.empty() || _isAIWaiting) return false;

  const std::string& picked =
      Engine::At(remaining, Quarrow::Utils::RandomUtils::Range(0, static_cast<int>(remaining.size()))).ID;
  // Of two towers of a kind, the one whose slot is still free.
  for (int slot = 0; slot < std::min<int>(kDefenseCount, static_cast<int>(registered.size())); slot++) {
    if (Engine::At(registered, slot).ID == picked && IsFree(team, slot)) _availableAIDefenseSlot = slot;
  }
  const BattleTowerModel* tower = FindRegisteredTower(team, _availableAIDefenseSlot);
  if (!tower || !IsFree(team, _availableAIDefenseSlot)) return false;
  // What is reserved counts twice, which makes the computer thrifty.
  return computer.GetEnergy() >= static_cast<float>(tower->ManaCost + computer.CurrentDeploymentCost) ||
         _battle->IsMainTutorialActive();
}

void DefenseActivation::ActivateNextAIDefenseDelayed(float delay) {
  // No time passes for a routine while the battle catches up.
  if (IsViewCreationDisabled()) return ActivateNextAIDefense();
  Run(DefenseDelayedCoroutine(delay));
}

Routine DefenseActivation::DefenseDelayedCoroutine(float delay) {
  co_yield Seconds{delay};
  ActivateNextAIDefense();
}

void DefenseActivation::ActivateNextAIDefense() {
  if (_battle->IsBattleEnded() || !NeedToActivateDefenses()) return;
  _isAIWaiting = true;
  if (!_battle->IsSinglePlayerMode()) return;
  BattleTeamController& computer = _battle->GetEnemyTeam();
  const int slot = _availableAIDefenseSlot;
  const int cost = FindRegisteredTower(computer.GetTeamController(), slot)->ManaCost;
  // The tutorial's script doesn't wait for mana.
  if (auto* model = computer.GetTeamController().GetModel(); _battle->IsMainTutorialActive())
    model->SetMana(model->GetMana() + cost);
  computer.CurrentDeploymentCost += cost;
  Raise(SendActivateDefenseEvent({_battle->GetEnemyTeamIdx(), slot, slot}));
}

// ---- the battle's answer ----

void DefenseActivation::InstantiateNetworkDefense(const ActivateDefenseReceivedEvent& e) {
  const bool isLocal = e.Info.TeamIdx == _battle->GetPlayerTeamIdx();
  if (!isLocal && e.Info.TeamIdx != _battle->GetEnemyTeamIdx()) return;
  BattleTeamController& side = isLocal ? _battle->GetPlayerTeam() : _battle->GetEnemyTeam();
  if (isLocal) {
    // That of an order which was taken back may come after another one has gone out.
    if (_awaitedSlot == e.Info.DefenseSlot) _awaitedSlot.reset();
  } else {
    _isAIWaiting = false;
  }
  const BattleTowerModel* tower = FindRegisteredTower(side.GetTeamController(), e.Info.DefenseSlot);
  if (!tower) return;

  // The player sees where another tower could go, and where the opponent's stand.
  for (int slot = 0; slot < kDefenseCount; slot++) {
    auto& platform = *Engine::At(isLocal ? _playerDefenseSpots : _opponentDefenseSpots, slot);
    if (IsFree(side.GetTeamController(), slot) != isLocal) platform.Deactivate();
    platform.HideParticles();
  }
  if (!BattleController::IsReplayMatch()) side.ReleaseMana(tower->ManaCost, 0);
  if (isLocal) {
    _defensesAreaPreview->SetIsActive(false);
    ShowActivateDefenses(ETeamType::PLAYER, false, false);
  }
  if (isLocal || _battle->IsSinglePlayerMode()) DropTracking::TrackDefense(*_battle, *tower, !isLocal);
}

}  // namespace KT
