#include "game/battle/ai/AIBattleTeamController.h"

#include "engine/behaviour/BehaviourTree.h"
#include "engine/resources/Preferences.h"
#include "engine/scene/World.h"
#include "framework/core/math/RandomUtils.h"
#include "game/battle/ai/DebugLanesThreadController.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/DefenseActivation.h"
#include "game/battle/sim/MapController.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/ZIZCombatConsts.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace KT {
namespace {

namespace RandomUtils = Quarrow::Utils::RandomUtils;

/// The player gets a head start.
constexpr float kTimeToStartInSeconds = 2;

bool IsMirror(const UnitCard& card) {
  const SpellModel* spell = BattleCards::AsSpell(card->BaseModelRef);
  return spell && spell->BehaviorSet.find(ZIZCombatConsts::SpellMirror) != std::string::npos;
}

float DrawWholeSeconds(int minMillis, int maxMillis) {
  return static_cast<float>(RandomUtils::Range(minMillis / 1000, maxMillis / 1000));
}

int GetThreatThreshold() {
  return BattleCards::GetCombatGlobals().GetInt("AIThreatTreshold", 0);
}

ENGINE_REGISTER([] { Engine::Register<AIBattleTeamController>("KT.AIBattleTeamController"); });

}  // namespace

void AIBattleTeamController::Init(BattleController& battleController) {
  BattleTeamController::Init(battleController);
  _emptyLaneDefenseRoles = AIDragonChoice::ParseRoles("EmptyLaneDefenseRoles");
  _fightDefenseRoles = AIDragonChoice::ParseRoles("FightLaneDefenseRoles");
  _attackRoles = AIDragonChoice::ParseRoles("AttackRoles");
  Listen<Events::PauseGame>({this, [this](const auto&) { _isGamePaused = true; }});
  Listen<Events::ResumeGame>({this, [this](const auto&) { _isGamePaused = false; }});
  if (!battleController.IsSinglePlayerMode()) return;
  Listen<Events::BattleHUDIShown>({this, [this](const auto&) {
                                     if (_activeAI) InitializeAIBehavior();
                                   }});
}

bool AIBattleTeamController::IsPlaying() const {
  return _activeAI && !_battleController->IsBattleEnded();
}

// ---- the hand ----

UnitCards AIBattleTeamController::GetCardsInHand() {
  UnitCards cards = BattleTeamController::GetCardsInHand();
  std::erase_if(cards, [this](const UnitCard& card) {
    return std::ranges::find(DeployingCards, card->BaseModelRef->Id) != DeployingCards.end();
  });
  return cards;
}

void AIBattleTeamController::UpdatePlayerMirrorDeck(const UnitBaseModel& played) {
  const UnitCards hand = GetCardsInHand();
  const auto mirror = std::ranges::find_if(hand, IsMirror);
  _mirrorInstance = nullptr;
  if (mirror == hand.end()) return;
  const int level = ::Game::DeterministicBattle::DeterministicBattleUtils::GetMirrorCardLevel(
      *ServiceLocator::GetGameData(), (*mirror)->Level, Model::Game::Dragons::DragonTypes::Rarity::Common);
  _mirrorInstance = BattleCards::Make(&played, level);
  _mirrorInstance->MirrorAsDragon = *mirror;
}

// ---- starting and stopping ----

void AIBattleTeamController::ActivateAI() {
  _activeAI = true;
  _hasBegun = false;
}

void AIBattleTeamController::OnFrame() {
  const float delta = Engine::World::Get().GetTime().GetDelta();
  Update(delta);
  // The castle flashes also while nobody thinks here.
  UpdateHit(delta);
}

void AIBattleTeamController::Update(float delta) {
  if (!_battleController || !BattleController::GetHUD() || !_battleController->IsBattleStarted()) return;
  if (!IsPlaying()) return _behaviourTree->SetIsEnabled(false);
  if (BattleController::IsReplayMatch()) return UpdateHUD();
  _currentTimeToStart += delta;
  if (_currentTimeToStart < kTimeToStartInSeconds) return;

  if (!_isGamePaused || _battleController->IsMainTutorialActive()) {
    BattleTeamController::Update(delta);
    if (_isRecoveringFromPause && (_sinceManualTick += delta) >= _behaviourTree->GetInterval()) {
      _sinceManualTick -= _behaviourTree->GetInterval();
      _behaviourTree->Tick();
    }
    if (!_hasBegun) {
      if (GetCardsInHand().empty()) return;
      _hasBegun = true;
      SetActiveDebugLanesThreadfNeeded();
      InitializeAIBehavior();
    }
  }
  UpdateInitializeAIBehaviour(delta);
}

void AIBattleTeamController::InitializeAIBehavior() {
  if (_behaviourTree->IsEnabled()) return;
  _aiModel = ServiceLocator::GetGameData()->GetZIZCombat().PVZAI.FindByNumTrophies(
      ServiceLocator::GetUserData()->GetTrophies());
  if (!_aiModel) return;
  _behaviourTree->SetInterval(static_cast<float>(_aiModel->TreeIterationSpeed) / 1000);
  _battleController->GetEnemyDrops().InitAIModel(*_aiModel);
  _untilTreeStarts = DrawWholeSeconds(_aiModel->ActionDelayMin, _aiModel->ActionDelayMax);
}

void AIBattleTeamController::UpdateInitializeAIBehaviour(float delta) {
  if (!_untilTreeStarts || (*_untilTreeStarts -= delta) > 0) return;
  _untilTreeStarts.reset();
  _lanesAIData.clear();
  for (auto* lane : _battleController->GetMap()->GetLanes())
    _lanesAIData.push_back(std::make_unique<::Game::ZIZ::AI::LaneAIWatcher>(*lane));
  _behaviourTree->SetIsEnabled(true);
}

void AIBattleTeamController::SetRecoveringFromPause(bool isRecovering) {
  if (!isRecovering && std::exchange(_sinceManualTick, 0) > 0) _behaviourTree->Tick();
  _isRecoveringFromPause = isRecovering;
  _behaviourTree->SetIsManual(isRecovering);
}

void AIBattleTeamController::SetActiveDebugLanesThreadfNeeded() {
  const bool isShown = Engine::Preferences::Get().GetInt("ShowDebugLanesThread", _showDebugLanesThread) == 1;
  if (!isShown || _debugLanesThreadController) return;
  _debugLanesThreadController = ::Game::ZIZ::AI::DebugLanesThreadController::Create();
  if (_debugLanesThreadController) _debugLanesThreadController->InitThreadLanes(MapController::kNumLanes);
}

// ---- a pass of the tree ----

void AIBattleTeamController::UpdateAIState() {
  if (!IsPlaying()) return;
  _threats.InitData(_lanesAIData, _battleController->GetPlayerTeamIdx());
  if (_debugLanesThreadController) {
    int index = 0;
    for (const LaneData& lane : _threats.GetAllDataInLanes()) {
      _debugLanesThreadController->SetFeedbackInLane(
          index++, lane.SlowResolution, lane.GetBetterWorseFeedback(), lane.GetWinningLosingFeedback());
    }
  }

  UnitCards dragons;
  _possibleSpells.clear();
  _preparedSpell.reset();
  for (const UnitCard& inHand : GetCardsInHand()) {
    const UnitCard& card = _mirrorInstance && IsMirror(inHand) ? _mirrorInstance : inHand;
    (BattleCards::AsDragon(card->BaseModelRef) ? dragons : _possibleSpells).push_back(card);
  }
  _dragons.BeginPass(std::move(dragons), *_aiModel);
}

bool AIBattleTeamController::IsThreatWorthDefending() {
  return IsPlaying() && _threats.IsThreatWorthDefending(GetThreatThreshold());
}

bool AIBattleTeamController::IsMultiThreadAttacking() {
  return _threats.IsMultiThreadAttacking(GetThreatThreshold());
}

bool AIBattleTeamController::CanIBuildDefense() {
  return RandomUtils::Range(0, 100) > _aiModel->DefenseActivateFailChance &&
         _battleController->GetDefenses().NeedToActivateDefenses();
}

void AIBattleTeamController::BuildAIDefense() {
  _battleController->ActivateNextAIDefenseDelayed(
      DrawWholeSeconds(_aiModel->DefenseDelayMin, _aiModel->DefenseDelayMax));
}

void AIBattleTeamController::SpawnUnit(const AIUnitToSpawn& unit) {
  // What is reserved counts twice, which makes the computer thrifty.
  if (GetEnergy() >= static_cast<float>(BattleCards::GetCost(unit.UnitToSpawn) + CurrentDeploymentCost))
    _battleController->GetEnemyDrops().DropEnemyUnit(unit);
}

}  // namespace KT
