#include "game/battle/units/dragons/SummoningBehaviours.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/LaneObstacles.h"

namespace Game::DeterministicBattle::Controller {

// ---- necromancer ----

namespace {

bool IsWalkingOrFighting(DragonState state) {
  switch (state) {
    case DragonState::Attacking:
    case DragonState::Moving:
    case DragonState::MeleeWaitForStone:
    case DragonState::RangeShootThroughtStone:
    case DragonState::IdleRangeShootThroughtStone:
    case DragonState::WalkingRangeShootThroughtStone:
      return true;
    default:
      return false;
  }
}

}  // namespace

NecromancerBehaviourController::NecromancerBehaviourController(BattleDragonController* dragon,
                                                               std::string_view name,
                                                               const NecromancerValues& values)
    : DragonBehaviourController(dragon, name),
      _values(values),
      _summons{values.CardId, GetModel()->GetLevel(), values.Amount, values.AdjacentLanes},
      _minionSpawnPosition(dragon->GetStorage().GetResource()) {}

void NecromancerBehaviourController::Update(int deltaMillis) {
  if (GetDragon()->IsStunOrFrozen() || !IsWalkingOrFighting(GetDragon()->GetState())) return;
  const int step = GetDragon()->GetAttackStep(deltaMillis);
  switch (_necromancerState) {
    case NecromancerState::WALKING:
      _millisFromLastSpawn += step;
      if (_millisFromLastSpawn < (_spawnCount > 0 ? _values.LaterTime : _values.FirstTime)) return;
      OnSpawnStarts();
      AddProperty(BehaviourProperty::Movement);
      _necromancerState = NecromancerState::WAITING_COOLDOWN;
      return;
    case NecromancerState::WAITING_COOLDOWN:
      _millisSpawning += step;
      if (_millisSpawning >= _values.CastingTime) _necromancerState = NecromancerState::DEPLOYING_DRAGONS;
      return;
    case NecromancerState::DEPLOYING_DRAGONS:
      ++_spawnCount;
      _millisFromLastSpawn = _millisSpawning = 0;
      RemoveProperty(BehaviourProperty::Movement);
      SpawnDragons();
      _necromancerState = NecromancerState::WALKING;
      return;
  }
}

void NecromancerBehaviourController::SpawnDragons() {
  const TeamModel& side = *GetDragon()->GetTeamModel();
  const Fix64 ahead = side.IsLeftsidePlayer() ? _values.Distance : -_values.Distance;
  _summons.Release(GetMap(), side, GetDragon()->GetLane()->GetID(), GetDragon()->GetPosition().x + ahead,
                   _minionSpawnPosition);
  OnSpawnEnds(_minionSpawnPosition);
}

// ---- mines ----

MinesBehaviourController::MinesBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                   int firstMineDistance, int distance, int mineDamage,
                                                   int mineRadius, int mineExpireTime)
    : DragonBehaviourController(dragon, name),
      _firstMineDistanceX(firstMineDistance),
      _distanceX(distance),
      _distance(firstMineDistance),
      _mineDamage(mineDamage),
      _mineRadius(mineRadius),
      _mineExpireTime(mineExpireTime) {}

void MinesBehaviourController::Update(int /*deltaMillis*/) {
  constexpr int kLength = BattleLaneController::kLength;
  const bool isLeftside = GetDragon()->GetTeamModel()->IsLeftsidePlayer();
  const int x = int(GetDragon()->GetPosition().x);
  const int way = isLeftside ? x : kLength - x;
  if (!_nextDrop) {
    int mark = _distance / 2;
    while (mark < way) mark += _distance;
    _nextDrop = mark;
  }
  if (way <= *_nextDrop) return;
  DropMine(isLeftside ? *_nextDrop : kLength - *_nextDrop);
  _distance = _distanceX;
  *_nextDrop += _distance;
}

void MinesBehaviourController::DropMine(int x) {
  constexpr int kRow = BattleLaneController::kTileSize;
  const Fix64Vector& position = GetDragon()->GetPosition();
  const int y = int(position.y);
  auto* mine = GetMap().Make<MineController>(_mineDamage, _mineRadius, _mineExpireTime,
                                             GetDragon()->GetTeamModel(), GetBehaviourName());
  mine->GetModel()->SetPosition({x, y - y % kRow + kRow / 2, position.z});
  GetDragon()->GetLane()->AddObstacle(mine);
  GetMap().Announce(mine);
}

void MinesBehaviourController::DragonStateWillChangeTo(DragonState newState) {
  if (newState != DragonState::PushBack) return;
  _nextDrop.reset();
  _distance = _firstMineDistanceX;
}

}  // namespace Game::DeterministicBattle::Controller
