#include "game/battle/units/towers/ShotTowers.h"

#include "game/battle/sim/InsertionSort.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/LaneObstacles.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"
#include "game/battle/units/projectiles/SpecialProjectiles.h"

namespace Game::DeterministicBattle::Controller {

namespace {
constexpr int kTile = BattleLaneController::kTileSize;
constexpr int kLength = BattleLaneController::kLength;
}  // namespace

// ---- bowler ----

BowlerDefenseController::BowlerDefenseController(MapController& map, DefenseModel* model,
                                                 TeamController* team, int rollDistance, int rollSpeed,
                                                 int pushTime, int distancePushed)
    : DefenseController(map, model, team),
      _rollDistance(rollDistance),
      _rollSpeed(rollSpeed),
      _pushTime(pushTime),
      _distancePushed(distancePushed) {}

void BowlerDefenseController::DoDamage() {
  if (CheckTargetToFire()) DropBowl(*_target->GetLane());
}

void BowlerDefenseController::DropBowl(BattleLaneController& lane) {
  // The bowl rolls beside the middle of the lane, and as much further.
  constexpr int kDisplacement = 10;
  const Fix64Vector start(GetTeamModel()->IsLeftsidePlayer() ? -kTile : kLength + kTile,
                          lane.GetOrigin().y + kDisplacement, 0);
  auto* bowl = GetMap().Make<BowlController>(this, &lane, start, _rollDistance + kDisplacement, _rollSpeed,
                                             _pushTime, _distancePushed);
  lane.AddObstacle(bowl);
  GetMap().Announce(bowl);
}

// ---- catapult ----

CatapultDefenseController::CatapultDefenseController(MapController& map, DefenseModel* model,
                                                     TeamController* team, int firingAngle,
                                                     int catapulProjectileOffset)
    : DefenseController(map, model, team),
      _angle(firingAngle),
      _catapulProjectileOffset(catapulProjectileOffset) {}

void CatapultDefenseController::DoDamage() {
  if (!CheckTargetToFire()) return;
  const Fix64Vector& target = _target->GetPosition();
  const Fix64Vector ground = GetMap().GetParticlePosition({target.x, target.y, 0});
  auto* aim = GetMap().Make<BattleEntityController>();
  aim->GetModel()->SetLane(_target->GetLane());
  aim->GetModel()->SetTeam(_target->GetTeamModel());
  aim->GetModel()->SetPosition({GetAim(ground.x), ground.y, 0});
  const HitInfo hit = MakeHit(GetDamage());
  GetMap().Launch<ParabollicProjectileController>(this, aim, hit, GetModel()->GetProjectileSpeed(),
                                                  GetModel()->AdjacentLanes(), _angle,
                                                  ProjectileController::ExplosionCallback::Unguarded(
                                                      this, &CatapultDefenseController::ExplosionCallback));
  OnDoDamage();
  RetargetAfterLethalShot(hit.Damage);
}

Fix64 CatapultDefenseController::GetAim(Fix64 targetX) const {
  // Where the lead would fall too near the own castle, the aim is half a tile beyond the least reach.
  const int least = GetModel()->GetMinRange();
  constexpr int kMargin = BattleLaneController::kHalfTileSize;
  if (GetTeamModel()->IsLeftsidePlayer()) {
    const Fix64 aim = targetX - _catapulProjectileOffset;
    return aim < least ? least + kMargin : aim;
  }
  const Fix64 aim = targetX + _catapulProjectileOffset;
  return aim > kLength - least ? kLength - least - kMargin : aim;
}

void CatapultDefenseController::ExplosionCallback(const Fix64Vector& explosionPosition) {
  const HitInfo hit = MakeHit(GetDamage());
  const int radius = GetModel()->GetAttackRadius();
  const auto isReached = [&](const BattleEntityController& entity) {
    return !IsSameTeam(entity) && DistanceToPosition(explosionPosition, entity) <= radius;
  };
  const BattleLaneController& centre =
      *Engine::At(GetMap().GetLanes(), GetMap().GetLaneIDFromPositionY(explosionPosition.y));
  for (BattleLaneController* lane : GetMap().GetLanesAround(centre, GetModel()->AdjacentLanes())) {
    const auto& dragons = lane->GetDragons();
    for (std::size_t i = 0; i < dragons.size(); ++i) {
      if (isReached(*dragons[i]) && CanTarget(*dragons[i]->GetModel())) dragons[i]->Hit(hit);
    }
    const auto& obstacles = lane->GetObstacles();
    for (std::size_t i = 0; i < obstacles.size(); ++i) {
      if (isReached(*obstacles[i]) && obstacles[i]->CanBeSecondaryAttacked()) obstacles[i]->Hit(hit);
    }
  }
}

// ---- chain ----

ChainDefenseController::ChainDefenseController(MapController& map, DefenseModel* model, TeamController* team,
                                               int propagationDistance, int stunTime, int multiplier,
                                               int maxTimes, bool adjacentLanes)
    : DefenseController(map, model, team),
      _propagationDistance(propagationDistance),
      _stunTime(stunTime),
      _multiplier(multiplier),
      _maxTimes(maxTimes),
      _adjacentLanes(adjacentLanes),
      _hitEnemies(map.GetStorage().GetResource()) {}

void ChainDefenseController::DoDamage() {
  if (!CheckTargetToFire()) return;
  auto* current = As<BattleDragonController>(_target);
  Fix64 damage = GetDamage();
  if (!current) {
    _target->Hit(MakeHit(damage));
    return;
  }
  const Fix64 growth = damage * _multiplier / 100;
  _hitEnemies.clear();
  for (int i = 0; i < _maxTimes && current; ++i) {
    damage += growth * i;
    current->Hit(MakeHit(damage));
    Attach<StunBehaviourController>(current, "ChainDefense", _stunTime, false);
    _hitEnemies.push_back(current);
    current = ClosesNonHitEnemy(*current);
  }
  ListExtensions::InsertionSort(_hitEnemies, [this](const auto* dragon1, const auto* dragon2) {
    return CompareDistance(*dragon1, *dragon2);
  });
  OnAttack(_hitEnemies);
}

BattleDragonController* ChainDefenseController::ClosesNonHitEnemy(
    const BattleDragonController& source) const {
  BattleDragonController* closest = nullptr;
  int bestDistance = _propagationDistance;
  for (BattleLaneController* lane : GetMap().GetLanes()) {
    if (!_adjacentLanes && lane != source.GetLane()) continue;
    for (BattleDragonController* dragon : lane->GetDragons()) {
      if (!dragon->IsAlive() || !source.IsSameTeam(*dragon) || !CanTarget(*dragon->GetModel())) continue;
      if (std::find(_hitEnemies.begin(), _hitEnemies.end(), dragon) != _hitEnemies.end()) continue;
      const int distance = source.DistanceToXY(*dragon);
      if (distance >= bestDistance) continue;
      closest = dragon;
      bestDistance = distance;
    }
  }
  return closest;
}

// ---- triple archer ----

TripleArcherDefenseController::TripleArcherDefenseController(MapController& map, DefenseModel* model,
                                                             TeamController* team, int amountOfTargets,
                                                             bool parabollicBehaviour, int firingAngle)
    : DefenseController(map, model, team),
      _amountOfTargets(amountOfTargets),
      _parabollicBehaviour(parabollicBehaviour),
      _angle(firingAngle),
      _targets(map.GetStorage().GetResource()) {}

void TripleArcherDefenseController::DoDamage() {
  std::erase_if(_targets, [](const BattleDragonController* target) { return !target->IsAlive(); });
  AttackTargets();
  if (_targets.empty() || GetMap().IsBattleEnded()) {
    _attacking = false;
    // The target may only have left the range. As long as it lives, the tower would look for no other one.
    _target = nullptr;
    return;
  }
  OnDoDamage();
  OnAttack(_targets);
  std::erase_if(_targets, [damage = GetDamage()](const BattleDragonController* target) {
    return !target->IsAlive() || target->GetModel()->GetCurrentHealth() - damage <= 0;
  });
}

void TripleArcherDefenseController::AttackTargets() {
  while (std::ssize(_targets) < _amountOfTargets) {
    BattleDragonController* target = EnemyOnRange(_targets, false);
    if (!target) break;
    _targets.push_back(target);
  }
  const HitInfo hit = MakeHit(GetDamage());
  const int speed = GetModel()->GetProjectileSpeed();
  for (std::size_t i = 0; i < _targets.size(); ++i) {
    const int index = static_cast<int>(i);
    if (_parabollicBehaviour) {
      GetMap().Launch<TripleArcherParabollicProjectileController>(this, _targets[i], index, hit, speed,
                                                                  _angle);
    } else {
      GetMap().Launch<TripleArcherProjectileController>(this, _targets[i], index, hit, speed);
    }
  }
}

// ---- cocktails ----

MojitoDefenseController::MojitoDefenseController(MapController& map, DefenseModel* model,
                                                 TeamController* team, int slowSpeedFactor,
                                                 int slowAttackSpeedFactor, int duration)
    : DefenseController(map, model, team),
      _speedFactor(slowSpeedFactor),
      _attackSpeedFactor(slowAttackSpeedFactor),
      _duration(duration) {}

void MojitoDefenseController::DoDamage() {
  if (!CheckTargetToFire()) return;
  const DefenseModel& model = *GetModel();
  const HitInfo hit = MakeHit(GetDamage());
  const FreezeEffect freeze{.Time = _duration,
                            .CastleTime = _duration,
                            .SpeedFactor = _speedFactor,
                            .AttackFactor = _attackSpeedFactor};
  GetMap().Launch<CocktailProjectileController>(this, _target, hit, model.GetProjectileSpeed(), freeze,
                                                model.GetAttackRadius(), model.AdjacentLanes(), "");
  OnDoDamage();
  RetargetAfterLethalShot(hit.Damage);
}

}  // namespace Game::DeterministicBattle::Controller
