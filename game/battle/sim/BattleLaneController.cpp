#include "game/battle/sim/BattleLaneController.h"

#include "game/battle/sim/BattleUtils.h"
#include "game/battle/sim/CollisionAvoidanceController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/sim/StateHash.h"
#include "game/battle/units/spells/BattleSpellController.h"

namespace Game::DeterministicBattle::Controller {

namespace {

template <class List, class Unit>
void RemoveFirst(List& list, const Unit* unit) {
  const auto found = std::find(list.begin(), list.end(), unit);
  if (found != list.end()) list.erase(found);
}

/// Drops the units that a pass has found dead, once it is over.
template <class Unit>
void RemoveAll(BattleList<Unit*>& list, BattleList<Unit*>& dead) {
  for (const Unit* unit : dead) RemoveFirst(list, unit);
  dead.clear();
}

}  // namespace

BattleLaneController::BattleLaneController(int id, MapController& map)
    : _map(map),
      _id(id),
      _origin(0, id * kTileSize + kHalfTileSize, 0),
      _dragons(map.GetStorage().GetResource()),
      _spells(map.GetStorage().GetResource()),
      _obstacles(map.GetStorage().GetResource()),
      _dragonsToRemove(map.GetStorage().GetResource()),
      _spellsToRemove(map.GetStorage().GetResource()),
      _obstaclesToRemove(map.GetStorage().GetResource()),
      _sortedDragons(map.GetStorage().GetResource()),
      _cells(map.GetStorage().GetResource()) {}

void BattleLaneController::Update(int deltaMillis) {
  for (std::size_t i = 0; i < _dragons.size(); ++i) {
    BattleDragonController* dragon = _dragons[i];
    dragon->Update(deltaMillis);
    if (dragon->GetState() == DragonState::Dying) _dragonsToRemove.push_back(dragon);
  }
  RemoveAll(_dragons, _dragonsToRemove);

  for (std::size_t i = 0; i < _obstacles.size(); ++i) {
    ObstacleController* obstacle = _obstacles[i];
    if (obstacle->GetLane() == this) obstacle->Update(deltaMillis);
    if (!obstacle->IsAlive()) _obstaclesToRemove.push_back(obstacle);
  }
  RemoveAll(_obstacles, _obstaclesToRemove);

  for (std::size_t i = 0; i < _spells.size(); ++i) {
    BattleSpellController* spell = _spells[i];
    spell->Update(deltaMillis);
    if (!spell->IsAlive()) _spellsToRemove.push_back(spell);
  }
  RemoveAll(_spells, _spellsToRemove);

  CollisionAvoidanceController::UpdateUnitsAvoidance(*this);
}

Fix64 BattleLaneController::GetSideShift(const BattleEntityController& entity) const {
  return entity.GetTeamModel()->IsLeftsidePlayer() ? 0 : kTileSize;
}

void BattleLaneController::Add(BattleDragonController* dragon, int column) {
  BattleDragonModel* model = dragon->GetModel();
  Fix64Vector position = ColumnToPosition(column) + model->GetDeployOffset();
  position.x += GetSideShift(*dragon);
  model->SetPosition(position);
  model->SetLane(this);
  _dragons.push_back(dragon);
}

Fix64Vector BattleLaneController::Add(BattleDragonController* dragon, int column, Fix64 offsetX) {
  BattleDragonModel* model = dragon->GetModel();
  const Fix64Vector position = Fix64Vector(offsetX, ColumnToPosition(column).y, 0) + model->GetDeployOffset();
  model->SetPosition(position);
  model->SetLane(this);
  _dragons.push_back(dragon);
  return position;
}

void BattleLaneController::Add(ObstacleController* obstacle, int column) {
  Fix64Vector position = ColumnToPosition(column);
  position.x += GetSideShift(*obstacle);
  obstacle->GetModel()->SetPosition(position);
  AddObstacle(obstacle);
}

void BattleLaneController::AddObstacle(ObstacleController* obstacle) {
  obstacle->GetModel()->SetLane(this);
  _obstacles.push_back(obstacle);
}

void BattleLaneController::AddSpell(BattleSpellController* spell) {
  spell->GetModel()->SetLane(this);
  _spells.push_back(spell);
}

void BattleLaneController::MoveDragonToLane(BattleDragonController* dragon, int newLaneId) {
  // The lane where it dies drops it after this pass. Another one would know nothing of that.
  if (dragon->GetState() == DragonState::Dying) return;
  BattleLaneController* lane = Engine::At(_map.GetLanes(), newLaneId);
  Remove(dragon);
  dragon->GetModel()->SetLane(lane);
  lane->_dragons.push_back(dragon);
  dragon->MoveToAnotherLaneEvent();
}

void BattleLaneController::MoveDragonToNeighbour(BattleDragonController* dragon, int direction) {
  const int newLaneId = _id + direction;
  if (newLaneId >= 0 && newLaneId < MapController::kNumLanes) MoveDragonToLane(dragon, newLaneId);
}

void BattleLaneController::Remove(BattleDragonController* dragon) {
  RemoveFirst(_dragons, dragon);
}
void BattleLaneController::Remove(BattleSpellController* spell) {
  RemoveFirst(_spells, spell);
}
void BattleLaneController::Remove(ObstacleController* obstacle) {
  RemoveFirst(_obstacles, obstacle);
}

Fix64Vector BattleLaneController::ColumnToPosition(int column) const {
  return {_origin.x + Fix64(column) * kTileSize, _origin.y, _origin.z};
}

int BattleLaneController::PositionToColumn(int posX) const {
  return (posX - int(_origin.x)) / kTileSize;
}

Fix64Vector BattleLaneController::GetSpellPosition(int column) const {
  if (column == DeterministicBattleUtils::kLeftCastleIdx ||
      column == DeterministicBattleUtils::kRightCastleIdx) {
    return DeterministicBattleUtils::GetSpellCastlePosition(column);
  }
  return ColumnToPosition(column) + Fix64Vector(kHalfTileSize, 0, 0);
}

std::int32_t BattleLaneController::GetHashCode() const {
  StateHash hash;
  for (const BattleDragonController* dragon : _dragons) hash.Add(*dragon);
  for (const BattleSpellController* spell : _spells) hash.Add(*spell);
  for (const ObstacleController* obstacle : _obstacles) hash.Add(*obstacle);
  return hash.Add(_id, _origin);
}

}  // namespace Game::DeterministicBattle::Controller
