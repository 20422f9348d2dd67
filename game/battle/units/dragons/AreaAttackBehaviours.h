#pragma once

#include "game/battle/sim/BattleDragonController.h"

/// Attacks that reach more than one enemy. They take the place of the dragon's own hit.
namespace Game::DeterministicBattle::Controller {

/// A discharge into the nearest obstacle in range, or else into every enemy in range at once.
class TeslaBehaviourController final : public DragonBehaviourController {
 public:
  TeslaBehaviourController(BattleDragonController* dragon, std::string_view name, bool adjacentLanes);

  void Update(int deltaMillis) override;
  bool IsTargetValid(BattleEntityController* entity) const override;

 private:
  void Attack();
  void Strike(BattleEntityController& target);

  bool _adjacentLanes;
};

/// A thrust through everybody in front of the dragon.
class SpikeBehaviourController final : public DragonBehaviourController {
 public:
  SpikeBehaviourController(BattleDragonController* dragon, std::string_view name, int distance);

 private:
  void Attack();

  int _distance;
};

/// Throws something that explodes over an area.
class ThrowProjectilesBehaviourController final : public DragonBehaviourController {
 public:
  /// The firing angle, in degrees, is that of an arc. What flies straight explodes only with a radius; else
  /// it hits its target.
  ThrowProjectilesBehaviourController(BattleDragonController* dragon, std::string_view name, int radius,
                                      int projectileSpeed, int projectileFiringAngle,
                                      bool parabollicBehaviour, bool adjacentLanes);

 private:
  void Shoot();
  void OnProjectileExplodeInRadius(const Fix64Vector& explosionPosition);

  int _radius;
  int _projectileSpeed;
  int _projectileFiringAngle;
  bool _parabollicBehaviour;
  bool _adjacentLanes;
  /// Of the last throw.
  BattleEntityController* _attackTarget = nullptr;
};

/// Throws a star that jumps from enemy to enemy.
class ShurikenBehaviourController final : public DragonBehaviourController {
 public:
  ShurikenBehaviourController(BattleDragonController* dragon, std::string_view name, int radius, int bounces,
                              bool adjacentLanes);

 private:
  void Shoot();

  int _radius;
  int _bounces;
  bool _adjacentLanes;
};

/// Strikes every enemy of the lane around the dragon.
class AxeDamageBehaviourController final : public DragonBehaviourController {
 public:
  AxeDamageBehaviourController(BattleDragonController* dragon, std::string_view name, int distance);

  int GetDistance() const { return _distance; }
  bool IsTargetValid(BattleEntityController* entity) const override;
  bool IsTargetValidToDealDamage(BattleEntityController* entity) const override;

 private:
  void Attack();
  bool IsReached(const BattleEntityController* entity, int distance) const;

  int _distance;
};

/// Drops a bomb. When it lands, it goes off around the dragon, wherever that is by then.
class BomberBehaviourController final : public DragonBehaviourController {
 public:
  BomberBehaviourController(BattleDragonController* dragon, std::string_view name, int radius,
                            bool adjacentLanes);

  int GetRadius() const { return _radius; }
  bool IsTargetValid(BattleEntityController* entity) const override;

 private:
  void DropBomb();
  void OnExplosionCallback(const Fix64Vector& explosionPosition);

  int _radius;
  bool _adjacentLanes;
};

/// Lightning that jumps from the target to further enemies, and strikes each of them harder.
class ElectricChainBehaviourController final : public DragonBehaviourController {
 public:
  /// `multiplier` is the growth in per cent of the dragon's damage, `maxTimes` the most hits of a chain.
  ElectricChainBehaviourController(BattleDragonController* dragon, std::string_view name, int distance,
                                   int multiplier, bool adjacentLanes, int maxTimes);

 private:
  void Attack();
  BattleDragonController* ClosesNonHitEnemy(BattleEntityController* source) const;

  int _propagationDistance;
  BattleList<BattleEntityController*> _hitEnemies;
  int _multiplier;
  bool _adjacentLanes;
  int _maxTimes;
};

/// A burst that hits every enemy dragon in reach, or the nearest obstacle when there is one to attack.
class FuguBehaviourController final : public DragonBehaviourController {
 public:
  FuguBehaviourController(BattleDragonController* dragon, std::string_view name, int distance,
                          bool adjacentLanes);

 private:
  void Attack();
  void HitTarget(BattleEntityController* target, bool adjacentLanes);

  bool _adjacentLanes;
};

}  // namespace Game::DeterministicBattle::Controller
