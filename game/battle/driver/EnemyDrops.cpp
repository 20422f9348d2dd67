#include "game/battle/driver/EnemyDrops.h"

#include "framework/core/Log.h"
#include "framework/core/math/RandomUtils.h"
#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BoardGeometry.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/sim/BattleUtils.h"
#include "game/battle/sim/MapController.h"
#include "game/events/Dispatch.h"
#include "game/model/combat/CombatTables.h"

namespace KT {

namespace RandomUtils = Quarrow::Utils::RandomUtils;
namespace BattleUtils = ::Game::DeterministicBattle::DeterministicBattleUtils;

namespace {

/// From the computer's hand until most spells strike. Whom the last one kills isn't worth another.
constexpr int kMillisToStrike = 2000;

}  // namespace

void EnemyDrops::DropEnemyUnit(AIUnitToSpawn enemyUnit) {
  const auto& tuning = *Engine::Require(_aiModel);
  if (BattleCards::AsSpell(enemyUnit.UnitToSpawn->BaseModelRef) &&
      RandomUtils::Range(0, 100) < tuning.SpellMissChance) {
    // Late from now on, so that what it aims at may have walked away.
    Queue(std::move(enemyUnit), tuning.DelayDropSpellMin, tuning.DelayDropSpellMax, GetMillisSinceLastDrop());
  } else {
    Queue(std::move(enemyUnit), tuning.ActionDelayMin, tuning.ActionDelayMax, 0);
  }
}

void EnemyDrops::DropComboUnit(std::vector<AIUnitToSpawn> listCombo) {
  const auto& tuning = *Engine::Require(_aiModel);
  for (AIUnitToSpawn& order : listCombo) {
    order.UpdateDeck = &order == &listCombo.back();
    Queue(std::move(order), tuning.ActionDelayMin, tuning.ActionDelayMax, 0);
  }
}

void EnemyDrops::Queue(AIUnitToSpawn order, int minTime, int maxTime, int initialTime) {
  const auto isSameCard = [&order](const AIUnitToSpawn& waiting) {
    return waiting.UnitToSpawn->BaseModelRef == order.UnitToSpawn->BaseModelRef;
  };
  if (std::ranges::any_of(_orders, isSameCard)) return;
  const int cost = BattleCards::GetCost(order.UnitToSpawn);
  _battle.GetAITeam().CurrentDeploymentCost += cost;
  _battle.GetAITeam().PendingManaSpent += cost;
  order.TimeToWaitToSpawn = initialTime + RandomUtils::Range(minTime, maxTime);
  _orders.push_back(std::move(order));
}

bool EnemyDrops::IsHandFree() const {
  return _orders.empty() &&
         GetMillisSinceLastDrop() >= std::max(Engine::Require(_aiModel)->ActionDelayMin, kMillisToStrike);
}

int EnemyDrops::GetLongestWait() const {
  int wait = 0, passed = GetMillisSinceLastDrop();
  // Each delay counts from the drop before it.
  const auto add = [&](int delay) { wait += std::max(delay - std::exchange(passed, 0), 0); };
  for (const AIUnitToSpawn& order : _orders) add(order.TimeToWaitToSpawn);
  add(Engine::Require(_aiModel)->ActionDelayMax);
  return wait;
}

int EnemyDrops::GetMillisSinceLastDrop() const {
  return _battle.GetMap()->GetElapsedTime() - _lastTimeStampUnitSpawned;
}

void EnemyDrops::ManageDropEnemiesUnits() {
  if (_orders.empty() || _orders.front().TimeToWaitToSpawn >= GetMillisSinceLastDrop()) return;
  const AIUnitToSpawn order = std::move(_orders.front());
  _orders.pop_front();
  _lastTimeStampUnitSpawned = _battle.GetMap()->GetElapsedTime();
  if (!_battle.IsBattleEnded()) Send(order);
}

void EnemyDrops::Send(const AIUnitToSpawn& order) const {
  using namespace ::Game::Network::Events;
  const auto& unit = *order.UnitToSpawn;
  const int id = unit.BaseModelRef->Id;
  AIBattleTeamController& computer = _battle.GetAITeam();
  computer.DeployingCards.push_back(id);
  if (order.UpdateDeck) computer.UpdatePlayerMirrorDeck(*unit.BaseModelRef);

  const int team = _battle.GetEnemyTeamIdx();
  const int mirrorId = unit.MirrorAsDragon ? unit.MirrorAsDragon->BaseModelRef->Id : -1;
  const int level =
      _battle.GetTournamentCardLevel(id, unit.GetUnitLevel(), unit.GetStartLevel(), unit.MirrorAsDragon);
  if (const DragonModel* dragon = BattleCards::AsDragon(unit.BaseModelRef)) {
    if (unit.MirrorAsDragon) LOG_D("ES MIRROR " + std::to_string(mirrorId));
    const int lane = Engine::At(
        BoardGeometry::GetLanesOfVerticalGroup(dragon->GetBehaviorSetModel().VerticalGroup, order.Lane), 0);
    Raise(SendDroppedCardEvent({.UnitModelID = id,
                                .LaneID = lane - 1,
                                .Column = GetColumn(order.Column),
                                .TeamIdx = team,
                                .UnitLevel = level,
                                .MirrorModelID = mirrorId}));
  } else {
    Raise(SendDroppedSpellCardEvent({.UnitModelID = id,
                                     .PosX = int(order.PosX),
                                     .PosY = int(order.PosY),
                                     .TeamIdx = team,
                                     .UnitLevel = level,
                                     .MirrorModelID = mirrorId,
                                     .TargetingCastle = order.PosX == BattleUtils::kLeftCastleIdx}));
  }
}

float EnemyDrops::GetLandingPlace(float x) const {
  using namespace BoardGeometry;
  return std::clamp(SnapToCell(x), -_battle.GetAITeam().GetXClamppedPosition(), kCastleDistance);
}

/// The column that ends where the dragon lands.
int EnemyDrops::GetColumn(float x) const {
  using namespace BoardGeometry;
  const int fromOwnCastle = BattleUtils::PosToColumn(ToGame({-GetLandingPlace(x), 0, 0}));
  return _battle.IsLeftsidePlayer() ? kColumns - 1 - fromOwnCastle : fromOwnCastle;
}

}  // namespace KT
