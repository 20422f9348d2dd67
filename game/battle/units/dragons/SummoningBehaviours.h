#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/units/Summons.h"

/// What dragons bring to the board while they live.
namespace Game::DeterministicBattle::Controller {

enum class NecromancerState : int { WALKING = 0, WAITING_COOLDOWN = 1, DEPLOYING_DRAGONS = 2 };

struct NecromancerValues {
  int CardId = 0;
  int Amount = 0;
  /// How far ahead of the dragon they come.
  Fix64 Distance;
  // In milliseconds: before the first summons, before each later one, and of the casting.
  int FirstTime = 0;
  int LaterTime = 0;
  int CastingTime = 0;
  bool AdjacentLanes = false;
};

/// Stops at intervals and summons dragons ahead of itself. It still fights while it casts.
class NecromancerBehaviourController final : public DragonBehaviourController {
 public:
  NecromancerBehaviourController(BattleDragonController* dragon, std::string_view name,
                                 const NecromancerValues& values);

  int GetSpawnedId() const { return _summons.CardID; }
  Engine::Event<> OnSpawnStarts;
  /// With the place of the last dragon of each lane.
  Engine::Event<const BattleList<Fix64Vector>&> OnSpawnEnds;

  void Update(int deltaMillis) override;

 private:
  void SpawnDragons();

  NecromancerValues _values;
  Summons _summons;
  int _spawnCount = 0;
  int _millisFromLastSpawn = 0;
  int _millisSpawning = 0;
  NecromancerState _necromancerState = NecromancerState::WALKING;
  BattleList<Fix64Vector> _minionSpawnPosition;
};

/// Drops mines at marks along the lane: half a spacing from the dragon's own end of the board, then one
/// spacing apart. Marks that lie behind the dragon at the start stay free.
class MinesBehaviourController final : public DragonBehaviourController {
 public:
  /// The first spacing holds until the first mine, and again after a push back. Both are above 0.
  MinesBehaviourController(BattleDragonController* dragon, std::string_view name, int firstMineDistance,
                           int distance, int mineDamage, int mineRadius, int mineExpireTime);

  void Update(int deltaMillis) override;
  void DragonStateWillChangeTo(DragonState newState) override;

 private:
  void DropMine(int x);

  int _firstMineDistanceX;
  int _distanceX;
  /// The one in force.
  int _distance;
  /// Along the dragon's way, from its own end of the board.
  std::optional<int> _nextDrop;
  int _mineDamage;
  int _mineRadius;
  int _mineExpireTime;
};

}  // namespace Game::DeterministicBattle::Controller
