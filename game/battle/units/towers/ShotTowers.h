#pragma once

#include "game/battle/units/towers/DefenseController.h"

/// Towers with the usual attack cycle and a shot of their own.
namespace Game::DeterministicBattle::Controller {

/// Rolls a bowl down the target's lane, from behind its own castle.
class BowlerDefenseController final : public DefenseController {
 public:
  BowlerDefenseController(MapController& map, DefenseModel* model, TeamController* team, int rollDistance,
                          int rollSpeed, int pushTime, int distancePushed);

 private:
  void DoDamage() override;
  void DropBowl(BattleLaneController& lane);

  int _rollDistance;
  int _rollSpeed;
  int _pushTime;
  int _distancePushed;
};

/// Lobs a projectile at a point ahead of its target, where it explodes.
class CatapultDefenseController final : public DefenseController {
 public:
  /// The angle is in degrees; the projectile lands `catapulProjectileOffset` ahead.
  CatapultDefenseController(MapController& map, DefenseModel* model, TeamController* team, int firingAngle,
                            int catapulProjectileOffset);

 private:
  using DefenseController::FindTarget;
  void FindTarget() override { FindTarget(true); }
  void DoDamage() override;
  Fix64 GetAim(Fix64 targetX) const;
  void ExplosionCallback(const Fix64Vector& explosionPosition);

  int _angle;
  int _catapulProjectileOffset;
};

/// Strikes its target and jumps on to enemies near each one that it has struck, stronger each time. All of
/// them are stunned.
class ChainDefenseController final : public DefenseController {
 public:
  using Dragons = BattleList<BattleDragonController*>;

  /// `multiplier` is the growth in per cent, `maxTimes` the most dragons that a shot strikes.
  ChainDefenseController(MapController& map, DefenseModel* model, TeamController* team,
                         int propagationDistance, int stunTime, int multiplier, int maxTimes,
                         bool adjacentLanes);

  int GetStunTime() const { return _stunTime; }
  /// With the dragons that were struck, the nearest first; the list changes afterwards.
  Engine::Event<const Dragons&> OnAttack;

 private:
  void DoDamage() override;
  BattleDragonController* ClosesNonHitEnemy(const BattleDragonController& source) const;

  int _propagationDistance;
  int _stunTime;
  int _multiplier;
  int _maxTimes;
  /// Jumps to any lane.
  bool _adjacentLanes;
  Dragons _hitEnemies;
};

/// Sends an arrow at each of several targets at once, and turns from those that a volley will kill.
class TripleArcherDefenseController final : public DefenseController {
 public:
  using Dragons = BattleList<BattleDragonController*>;

  TripleArcherDefenseController(MapController& map, DefenseModel* model, TeamController* team,
                                int amountOfTargets, bool parabollicBehaviour, int firingAngle);

  /// With the targets, in the order of their arrows.
  Engine::Event<const Dragons&> OnAttack;
  const Dragons& GetTargets() const { return _targets; }

 private:
  void DoDamage() override;
  void AttackTargets();

  int _amountOfTargets;
  bool _parabollicBehaviour;
  /// In degrees.
  int _angle;
  Dragons _targets;
};

/// Throws a cocktail that slows whom it hits.
class MojitoDefenseController final : public DefenseController {
 public:
  MojitoDefenseController(MapController& map, DefenseModel* model, TeamController* team, int slowSpeedFactor,
                          int slowAttackSpeedFactor, int duration);

 private:
  void DoDamage() override;

  int _speedFactor;
  int _attackSpeedFactor;
  int _duration;
};

}  // namespace Game::DeterministicBattle::Controller
