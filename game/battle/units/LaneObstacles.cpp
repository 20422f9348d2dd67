#include "game/battle/units/LaneObstacles.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/Accumulator.h"
#include "game/battle/units/EnemiesInLane.h"
#include "game/battle/units/dragons/ForcedMovementBehaviours.h"
#include "game/battle/units/towers/DefenseController.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"

namespace Game::DeterministicBattle::Controller {

namespace {

/// A hit or heal that nobody deals.
HitInfo MakeHit(Fix64 damage) {
  return {damage, -1, Fix64Vector::zero};
}

}  // namespace

// ---- stone ----

StoneController::StoneController(MapController& map, StoneSpellBehaviourController* controller, Fix64 hp,
                                 int hpTime, int radius, int level, TeamModel* team)
    : ObstacleController(map, EntityKind::Stone),
      _behaviourController(controller),
      _radius(radius),
      _level(level),
      _healthByTime(hp / hpTime) {
  BattleEntityModel* model = GetModel();
  model->SetMaxHealth(hp);
  model->SetCurrentHealth(hp);
  model->SetRadius(kModelRadius);
  model->SetTeam(team);
}

void StoneController::Update(int deltaMillis) {
  if (!IsAlive()) return;
  const Fix64 crumbled = Accumulate(_accumulatedDamage, _healthByTime * deltaMillis);
  if (crumbled > 0) GetModel()->Hit(MakeHit(crumbled));
  // A heal may still save a stone that has just crumbled.
  if (_healingOverTime) UpdateHeal(deltaMillis);
}

void StoneController::UpdateHeal(int deltaMillis) {
  _healDuration -= deltaMillis;
  if (_healDuration < 1) {
    _healingOverTime = false;
    return;
  }
  const Fix64 heal = AccumulateWhole(_accumulatedHealAmount, Fix64(_healAmount * deltaMillis) / 1000);
  if (heal <= 0) return;
  GetModel()->Heal(MakeHit(heal));
  OnReceiveHeal();
}

void StoneController::HealOverTIme(int healDuration, int healAmount) {
  _healingOverTime = true;
  _healAmount = healAmount;
  _healDuration = healDuration;
  _accumulatedHealAmount = 0;
}

// ---- mine ----

MineController::MineController(MapController& map, int damage, int radius, int expireTime, TeamModel* team,
                               std::string_view behaviourName)
    : ObstacleController(map),
      _behaviourName(behaviourName),
      _radius(radius),
      _damage(damage),
      _expireTime(expireTime) {
  GetModel()->SetTeam(team);
}

bool MineController::IsVictim(const BattleDragonController& dragon) const {
  return dragon.IsAlive() && !IsSameTeam(dragon) && dragon.GetModel()->GetMoves() == MovementMode::Ground;
}

void MineController::Update(int deltaMillis) {
  if (!_isAlive) return;
  if (_expireTime > 0) {
    _expireTime -= deltaMillis;
    if (_expireTime < 1) {
      Explode(nullptr);
      return;
    }
  }
  for (BattleDragonController* dragon : GetLane()->GetDragons()) {
    if (!IsVictim(*dragon) || DistanceTo(*dragon) >= BattleLaneController::kQuarterTileSize) continue;
    Explode(dragon);
    return;
  }
}

void MineController::Explode(BattleDragonController* dragonTriggerMine) {
  const HitInfo blast = MakeHit(_damage);
  if (dragonTriggerMine && dragonTriggerMine->IsAlive()) dragonTriggerMine->Hit(blast);
  const auto& dragons = GetLane()->GetDragons();
  for (std::size_t i = 0; i < dragons.size(); ++i) {
    BattleDragonController* dragon = dragons[i];
    if (dragon != dragonTriggerMine && IsVictim(*dragon) && IsInRange(*dragon, _radius)) dragon->Hit(blast);
  }
  _isAlive = false;
  OnExplode();
}

void MineController::Hit(const HitInfo& info) {
  ObstacleController::Hit(info);
  if (_isAlive) Explode(nullptr);
}

void MineController::Kill() {
  ObstacleController::Kill();
  OnKill();
}

// ---- spawner ----

SpawnDragonsController::SpawnDragonsController(MapController& map, int spawnedId, int spawnedAmount,
                                               int spawnedLevel, int deathDelayMillis, bool adjacentLanes,
                                               bool spawnSameLane)
    : ObstacleController(map),
      _spawnedId(spawnedId),
      _spawnedAmount(spawnedAmount),
      _spawnedLevel(spawnedLevel),
      _adjacentLanes(adjacentLanes),
      _addLaneIdx(spawnSameLane ? 1 : 2),
      _deathDelayMillis(deathDelayMillis) {
  GetModel()->SetCurrentHealth(1);
}

void SpawnDragonsController::Update(int deltaMillis) {
  if (!_isAlive) return;
  _deathDelayMillis -= deltaMillis;
  if (_deathDelayMillis >= 1) return;
  SpawnDragons();
  _isAlive = false;
}

void SpawnDragonsController::SpawnDragons() {
  const auto* card = GetMap().GetGameData().GetDragons().FindById(_spawnedId);
  if (card) GetMap().GetContext().DragonSpawnSound(card->SpawnSound);

  const int lane = GetLane()->GetID();
  constexpr int kLast = MapController::kNumLanes - 1;
  if (!_adjacentLanes) {
    SpawnDragons(lane, _spawnedAmount);
  } else if (lane == 0 || lane == kLast) {
    // The lane that is missing leaves its dragons to this one.
    SpawnDragons(lane, _spawnedAmount > 1 ? 2 * _spawnedAmount : _spawnedAmount);
    SpawnDragons(lane == 0 ? 1 : kLast - 1, _spawnedAmount);
  } else {
    for (int next = lane - 1; next <= lane + 1; next += _addLaneIdx) SpawnDragons(next, _spawnedAmount);
  }
}

void SpawnDragonsController::SpawnDragons(int laneId, int amount) {
  const Fix64 x = GetPosition().x;
  GetMap().SpawnDragonFromBehaviour(_spawnedId, laneId, int(x) / BattleLaneController::kTileSize, x,
                                    GetTeamModel()->GetIdx(), _spawnedLevel, false, amount);
}

// ---- bowl ----

BowlController::BowlController(MapController& map, DefenseController* controller, BattleLaneController* lane,
                               const Fix64Vector& initialPos, int rollDistance, int rollSpeed, int pushTime,
                               int distancePushed)
    : ObstacleController(map),
      _controller(controller),
      _lane(lane),
      _rollSpeed(rollSpeed),
      _rollDistance(rollDistance),
      _distancePushed(distancePushed),
      _pushTime(pushTime),
      _dragonsAffected(map.GetStorage().GetResource()) {
  BattleEntityModel* model = GetModel();
  model->SetMaxHealth(1);
  model->SetCurrentHealth(1);
  model->SetRadius(kModelRadius);
  model->SetTeam(controller->GetTeam()->GetModel());
  model->SetPosition(initialPos);
}

void BowlController::Update(int deltaMillis) {
  if (!IsAlive()) return;
  const bool isLeftside = GetTeamModel()->IsLeftsidePlayer();
  const Fix64 step = _rollSpeed * (Fix64(deltaMillis) / 1000);
  Fix64Vector position = GetPosition();
  position.x += isLeftside ? step : -step;
  GetModel()->SetPosition(position);
  const Fix64 rolled = isLeftside ? position.x : BattleLaneController::kLength - position.x;
  if (rolled > _rollDistance) GetModel()->SetCurrentHealth(0);
  HitDragons();
}

void BowlController::HitDragons() {
  const auto& dragons = _lane->GetDragons();
  for (std::size_t i = 0; i < dragons.size(); ++i) {
    BattleDragonController* dragon = dragons[i];
    if (!dragon->IsAlive() || IsSameTeam(*dragon) || !_controller->CanTarget(*dragon->GetModel())) continue;
    if (std::find(_dragonsAffected.begin(), _dragonsAffected.end(), dragon) != _dragonsAffected.end())
      continue;
    if (DistanceToPositionNoClampped(GetPosition(), *dragon) >= kModelRadius ||
        _controller->IsBehindMe(*dragon)) {
      continue;
    }
    // It shields those after it, too.
    if (dragon->GetModel()->IsPropertyOverridden(BehaviourProperty::Invulnerable)) return;
    dragon->Hit(MakeHit(_controller->GetDamage()));
    Attach<JumpBackBehaviourController>(dragon, "Bowler", _pushTime, _distancePushed);
    _dragonsAffected.push_back(dragon);
  }
}

// ---- magma ----

MagmaObstacleController::MagmaObstacleController(MapController& map, TeamModel* team,
                                                 const Fix64Vector& position, BattleLaneController* lane,
                                                 Fix64 damage, int duration, int radius)
    : ObstacleController(map), _damage(damage), _duration(duration) {
  BattleEntityModel* model = GetModel();
  model->SetTeam(team);
  model->SetRadius(radius);
  model->SetPosition(position);
  model->SetLane(lane);
  for (ObstacleController* obstacle : lane->GetObstacles()) {
    auto* pool = As<MagmaObstacleController>(obstacle);
    if (!pool || !pool->_isAlive || !IsSameTeam(*pool) || DistanceTo(*pool) >= 1) continue;
    pool->_duration = duration;
    _isAlive = false;
  }
}

void MagmaObstacleController::Update(int deltaMillis) {
  if (!_isAlive) return;
  const Fix64 damage = Accumulate(_accumulatedDamage, _damage * deltaMillis / 1000);
  if (damage > 0) {
    ForEachEnemy(*this, GetLane()->GetDragons(), [&](BattleDragonController& enemy) {
      if (enemy.IsAlive() && enemy.GetModel()->GetMoves() == MovementMode::Ground && DistanceTo(enemy) < 1)
        enemy.Hit(MakeHit(damage));
    });
  }
  _duration -= deltaMillis;
  _isAlive = _duration > 0;
}

}  // namespace Game::DeterministicBattle::Controller
