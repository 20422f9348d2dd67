#pragma once

#include "game/battle/sim/Forward.h"
#include "game/model/battle/DeterministicBattleUtils.h"

namespace Game::DeterministicBattle::Controller {

/// One of the four lanes with everything that stands in it. It updates its units in the order in which they
/// came, drops the dead after each pass, and pushes overlapping dragons apart.
///
/// Lists are walked by index with their size read again, so that a unit that joins during a pass is updated
/// in it, and one that follows a unit that left is not.
class BattleLaneController {
 public:
  static constexpr int kTileSize = DeterministicBattleUtils::kModelTileSize;
  static constexpr int kThreeQuarterTileSize = kTileSize * 3 / 4;
  static constexpr int kHalfTileSize = kTileSize / 2;
  static constexpr int kQuarterTileSize = kTileSize / 4;
  static constexpr int kNumColumns = DeterministicBattleUtils::kNumColumns;
  static constexpr int kLength = kNumColumns * kTileSize;

  BattleLaneController(int id, MapController& map);
  BattleLaneController(const BattleLaneController&) = delete;
  BattleLaneController& operator=(const BattleLaneController&) = delete;

  MapController& GetMap() const { return _map; }
  int GetID() const { return _id; }
  /// The left end of the centre line.
  const Fix64Vector& GetOrigin() const { return _origin; }
  BattleList<BattleDragonController*>& GetDragons() { return _dragons; }
  BattleList<BattleSpellController*>& GetSpells() { return _spells; }
  BattleList<ObstacleController*>& GetObstacles() { return _obstacles; }

  void Update(int deltaMillis);

  /// The right side's units stand at the far edge of their column.
  void Add(BattleDragonController* dragon, int column);
  /// Places a dragon at an x and returns where it stands with its place in the formation.
  Fix64Vector Add(BattleDragonController* dragon, int column, Fix64 offsetX);
  void Add(ObstacleController* obstacle, int column);
  /// An obstacle that has its place. It may stand in several lanes; the last one it joins updates it.
  void AddObstacle(ObstacleController* obstacle);
  void AddSpell(BattleSpellController* spell);
  void MoveDragonToLane(BattleDragonController* dragon, int newLaneId);
  /// The same to the lane above (+1) or below (-1), if the board has one there.
  void MoveDragonToNeighbour(BattleDragonController* dragon, int direction);

  void Remove(BattleDragonController* dragon);
  void Remove(BattleSpellController* spell);
  void Remove(ObstacleController* obstacle);

  Fix64Vector ColumnToPosition(int column) const;
  int PositionToColumn(int posX) const;
  /// The centre of a column, or the place in the air from which a castle is hit.
  Fix64Vector GetSpellPosition(int column) const;

  /// For collision avoidance.
  BattleList<BattleDragonController*>& GetSortedDragons() { return _sortedDragons; }
  BattleList<std::uint64_t>& GetCells() { return _cells; }

  std::int32_t GetHashCode() const;

 private:
  Fix64 GetSideShift(const BattleEntityController& entity) const;

  MapController& _map;
  int _id;
  Fix64Vector _origin;
  BattleList<BattleDragonController*> _dragons;
  BattleList<BattleSpellController*> _spells;
  BattleList<ObstacleController*> _obstacles;
  // Of the pass under way.
  BattleList<BattleDragonController*> _dragonsToRemove;
  BattleList<BattleSpellController*> _spellsToRemove;
  BattleList<ObstacleController*> _obstaclesToRemove;
  BattleList<BattleDragonController*> _sortedDragons;
  BattleList<std::uint64_t> _cells;
};

}  // namespace Game::DeterministicBattle::Controller
