#include "game/battle/units/projectiles/SpecialProjectiles.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/LaneObstacles.h"
#include "game/battle/units/towers/DefenseEffects.h"

namespace Game::DeterministicBattle::Controller {

// ---- ricochet ----

RicochetProjectileController::RicochetProjectileController(MapController& map, BattleEntityController* sender,
                                                           BattleEntityController* target,
                                                           const HitInfo& hitInfo, int speed, int radius,
                                                           int bounces, bool adjacentLanes)
    : ProjectileController(map, sender, target, hitInfo, speed, adjacentLanes, nullptr, true),
      _bounceRadius(radius),
      _remainingBounces(bounces),
      _bouncesToAdjacentLanes(adjacentLanes) {}

void RicochetProjectileController::DoDamage(const Fix64Vector& targetPos) {
  ProjectileController::DoDamage(targetPos);
  const auto* sender = As<BattleDragonController>(_sender);
  if (!sender || !_target || !_target->Is(EntityKind::Dragon)) return;
  BattleDragonController* next = FindNextTarget(*sender);
  if (!next) return;
  _target = next;
  --_remainingBounces;
  _isAlive = _remainingBounces > 0;
}

BattleDragonController* RicochetProjectileController::FindNextTarget(
    const BattleDragonController& sender) const {
  BattleDragonController* best = nullptr;
  int bestDistance = _bounceRadius;
  for (BattleLaneController* lane : GetMap().GetLanesAround(*sender.GetLane(), _bouncesToAdjacentLanes)) {
    for (BattleDragonController* dragon : lane->GetDragons()) {
      if (dragon->GetPosition() == _target->GetPosition() || !dragon->IsAlive() ||
          !_target->IsSameTeam(*dragon) || !sender.GetModel()->CanTarget(*dragon->GetModel())) {
        continue;
      }
      const int distance = _target->DistanceTo(*dragon);
      if (distance >= bestDistance) continue;
      best = dragon;
      bestDistance = distance;
    }
  }
  return best;
}

// ---- wave ----

WaveProjectileController::WaveProjectileController(MapController& map, BattleEntityController* sender,
                                                   BattleEntityController* target, const HitInfo& hitInfo,
                                                   int speed, bool adjacentLanes)
    : ProjectileController(map, sender, target, hitInfo, speed, adjacentLanes, nullptr, true),
      _affectedDragons(map.GetStorage().GetResource()),
      _dragonsInFront(map.GetStorage().GetResource()) {}

void WaveProjectileController::Update(int deltaMillis) {
  const auto contains = [](const BattleList<BattleDragonController*>& list,
                           const BattleDragonController* dragon) {
    return std::find(list.begin(), list.end(), dragon) != list.end();
  };
  // Some leap to another lane.
  const auto hasLeft = [this](const auto* dragon) { return dragon->GetLane() != _sender->GetLane(); };
  std::erase_if(_affectedDragons, hasLeft);
  std::erase_if(_dragonsInFront, hasLeft);
  const auto* sender = As<BattleDragonController>(_sender);
  for (BattleDragonController* dragon : _sender->GetLane()->GetDragons()) {
    if (!dragon->IsAlive() || !_target->IsSameTeam(*dragon) || IsBehindMe(*dragon)) continue;
    if (sender && !sender->GetModel()->CanTarget(*dragon->GetModel())) continue;
    if (!contains(_affectedDragons, dragon) && !contains(_dragonsInFront, dragon))
      _dragonsInFront.push_back(dragon);
  }
  for (BattleDragonController* dragon : _dragonsInFront) {
    if (IsBehindMe(*dragon)) _affectedDragons.push_back(dragon);
  }
  std::erase_if(_dragonsInFront, [&](const auto* dragon) { return contains(_affectedDragons, dragon); });
  for (BattleDragonController* dragon : _affectedDragons) dragon->GetModel()->SetPosition(GetPosition());
  ProjectileController::Update(deltaMillis);
}

// ---- triple archer ----

TripleArcherProjectileController::TripleArcherProjectileController(MapController& map,
                                                                   BattleEntityController* sender,
                                                                   BattleEntityController* target,
                                                                   int senderIndex, const HitInfo& hitInfo,
                                                                   int speed)
    : ProjectileController(map, sender, target, hitInfo, speed, false, nullptr, true),
      _senderIndex(senderIndex) {}

TripleArcherParabollicProjectileController::TripleArcherParabollicProjectileController(
    MapController& map, BattleEntityController* sender, BattleEntityController* target, int senderIndex,
    const HitInfo& hitInfo, int speed, int firingAngle)
    : ParabollicProjectileController(map, sender, target, hitInfo, speed, false, firingAngle,
                                     Fix64Vector(10, 10 * senderIndex + 10, 0)),
      _senderIndex(senderIndex) {}

// ---- cocktail ----

CocktailProjectileController::CocktailProjectileController(MapController& map, BattleEntityController* sender,
                                                           BattleEntityController* target,
                                                           const HitInfo& hitInfo, int speed,
                                                           const FreezeEffect& freeze, int radius,
                                                           bool adjacentLanes, std::string_view name)
    : ProjectileController(map, sender, target, hitInfo, speed, false, nullptr, false),
      _behaviourName(name),
      _freeze(freeze),
      _slowsAdjacentLanes(adjacentLanes),
      _radius(radius) {}

void CocktailProjectileController::DoDamage(const Fix64Vector& targetPos) {
  if (auto* dragon = As<BattleDragonController>(_target)) {
    if (_radius < 1) {
      FreezeAndHit(*dragon);
    } else {
      HitAround(*dragon);
    }
    _isAlive = false;
    return;
  }
  ProjectileController::DoDamage(targetPos);
  auto* obstacle = As<ObstacleController>(_target);
  if (!obstacle) return;
  if (obstacle->Is(EntityKind::AttackPoint)) {
    // By as much as it slows a dragon's walk, whatever the castle's own factor is.
    SlowDefenses(*GetMap().GetTeam(*obstacle->GetTeamModel()), _behaviourName, _freeze.CastleTime,
                 _freeze.SpeedFactor);
    obstacle->Hit(_hitInfo);
  } else if (obstacle->CanBeSecondaryAttacked()) {
    obstacle->Hit(_hitInfo);
  }
}

void CocktailProjectileController::FreezeAndHit(BattleDragonController& dragon) const {
  dragon.Freeze(_freeze.GetInfo(_behaviourName));
  dragon.Hit(_hitInfo);
}

void CocktailProjectileController::HitAround(BattleDragonController& target) {
  for (BattleLaneController* lane : GetMap().GetLanesAround(*target.GetLane(), _slowsAdjacentLanes)) {
    const Fix64Vector centre = GetMap().GetParticlePosition(target.GetPosition());
    const auto& dragons = lane->GetDragons();
    for (std::size_t i = 0; i < dragons.size(); ++i) {
      BattleDragonController* dragon = dragons[i];
      if (dragon->IsAlive() && target.IsSameTeam(*dragon) &&
          target.DistanceToPosition(centre, *dragon) < _radius) {
        FreezeAndHit(*dragon);
      }
    }
  }
}

// ---- magma ----

MagmaProjectileController::MagmaProjectileController(MapController& map, BattleEntityController* sender,
                                                     BattleEntityController* target, const HitInfo& hitInfo,
                                                     int speed, Fix64 damage, int radius, int duration)
    : ProjectileController(map, sender, target, hitInfo, speed, false, nullptr, true),
      _magmaDamage(damage),
      _magmaRadius(radius),
      _magmaDuration(duration) {}

void MagmaProjectileController::DoDamage(const Fix64Vector& targetPos) {
  ProjectileController::DoDamage(targetPos);
  if (!_target || !_target->Is(EntityKind::Dragon)) return;
  BattleLaneController* lane = _target->GetLane();
  auto* pool = GetMap().Make<MagmaObstacleController>(GetTeamModel(), _target->GetPosition(), lane,
                                                      _magmaDamage, _magmaDuration, _magmaRadius);
  pool->Sender = As<BattleDragonController>(GetSender());
  lane->AddObstacle(pool);
  GetMap().Announce(pool);
}

}  // namespace Game::DeterministicBattle::Controller
