#pragma once

#include <deque>

#include "game/battle/driver/BattleCards.h"

namespace KT::Model::Game::ZIZCombat {
struct ZIZCombatAIModel;
}

namespace KT {

/// What the computer has decided to drop, and where.
struct AIUnitToSpawn {
  /// One that is played through the mirror has the mirror card in `MirrorAsDragon`.
  UnitCard UnitToSpawn;
  // Of a dragon: the lane's id from 1, and the x of the scene.
  int Lane = 0;
  float Column = 0;
  // Of a spell: a point of the board, or a castle's index.
  Fix64 PosX;
  Fix64 PosY;
  /// Milliseconds of the battle, counted from the drop before it.
  int TimeToWaitToSpawn = 0;
  /// The computer's mirror card copies this one from then on.
  bool UpdateDeck = true;
};

/// The computer's hand: it takes a while over each drop, as a player would, and then sends it the same way.
/// The mana is reserved from the decision on.
class EnemyDrops {
 public:
  explicit EnemyDrops(BattleController& battle) : _battle(battle) {}

  /// Before the first order.
  void InitAIModel(const Model::Game::ZIZCombat::ZIZCombatAIModel& model) { _aiModel = &model; }
  /// A card that is waiting already is ignored.
  void DropEnemyUnit(AIUnitToSpawn enemyUnit);
  void DropComboUnit(std::vector<AIUnitToSpawn> listCombo);
  /// Whether a spell needn't wait long for its turn, and the last card has had the time to strike.
  bool IsHandFree() const;
  /// How many milliseconds another order would wait at the most.
  int GetLongestWait() const;
  /// Where a dragon lands that is ordered to this x: at the left edge of the cell, within the computer's
  /// area.
  float GetLandingPlace(float x) const;
  /// Sends the oldest order when its time has come.
  void ManageDropEnemiesUnits();

 private:
  int GetMillisSinceLastDrop() const;
  void Queue(AIUnitToSpawn order, int minTime, int maxTime, int initialTime);
  void Send(const AIUnitToSpawn& order) const;
  int GetColumn(float x) const;

  BattleController& _battle;
  const Model::Game::ZIZCombat::ZIZCombatAIModel* _aiModel = nullptr;
  std::deque<AIUnitToSpawn> _orders;
  int _lastTimeStampUnitSpawned = 0;
};

}  // namespace KT
