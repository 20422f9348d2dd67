#pragma once

#include "game/battle/units/dragons/AbilityParts.h"
#include "game/battle/units/projectiles/ProjectileController.h"

namespace Game::DeterministicBattle::Controller {

/// Jumps on to the next enemy near the one it hit, as long as that one lives.
class RicochetProjectileController final : public ProjectileController {
 public:
  /// `bounces` counts all hits.
  RicochetProjectileController(MapController& map, BattleEntityController* sender,
                               BattleEntityController* target, const HitInfo& hitInfo, int speed, int radius,
                               int bounces, bool adjacentLanes);

 private:
  void DoDamage(const Fix64Vector& targetPos) override;
  BattleDragonController* FindNextTarget(const BattleDragonController& sender) const;

  int _bounceRadius;
  int _remainingBounces;
  bool _bouncesToAdjacentLanes;
};

/// Does no damage, but carries along every enemy dragon that it passes.
class WaveProjectileController final : public ProjectileController {
 public:
  WaveProjectileController(MapController& map, BattleEntityController* sender, BattleEntityController* target,
                           const HitInfo& hitInfo, int speed, bool adjacentLanes);

  void Update(int deltaMillis) override;

 private:
  void DoDamage(const Fix64Vector&) override { Kill(); }

  BattleList<BattleDragonController*> _affectedDragons;
  BattleList<BattleDragonController*> _dragonsInFront;
};

/// One arrow of a triple archer's volley, numbered by its place in it.
class TripleArcherProjectileController final : public ProjectileController {
 public:
  TripleArcherProjectileController(MapController& map, BattleEntityController* sender,
                                   BattleEntityController* target, int senderIndex, const HitInfo& hitInfo,
                                   int speed);
  int GetSenderIndex() const { return _senderIndex; }

 private:
  int _senderIndex;
};

class TripleArcherParabollicProjectileController final : public ParabollicProjectileController {
 public:
  TripleArcherParabollicProjectileController(MapController& map, BattleEntityController* sender,
                                             BattleEntityController* target, int senderIndex,
                                             const HitInfo& hitInfo, int speed, int firingAngle);
  int GetSenderIndex() const { return _senderIndex; }

 private:
  int _senderIndex;
};

/// Slows and hits the target, or every dragon of its side around it. On a castle it slows the towers and hits
/// twice.
class CocktailProjectileController final : public ProjectileController {
 public:
  /// A radius below 1 means the target alone.
  CocktailProjectileController(MapController& map, BattleEntityController* sender,
                               BattleEntityController* target, const HitInfo& hitInfo, int speed,
                               const FreezeEffect& freeze, int radius, bool adjacentLanes,
                               std::string_view name);

 private:
  void DoDamage(const Fix64Vector& targetPos) override;
  void FreezeAndHit(BattleDragonController& dragon) const;
  void HitAround(BattleDragonController& target);

  std::string_view _behaviourName;
  FreezeEffect _freeze;
  bool _slowsAdjacentLanes;
  int _radius;
};

/// Leaves a burning pool under a dragon that survives the hit.
class MagmaProjectileController final : public ProjectileController {
 public:
  MagmaProjectileController(MapController& map, BattleEntityController* sender,
                            BattleEntityController* target, const HitInfo& hitInfo, int speed, Fix64 damage,
                            int radius, int duration);

 private:
  void DoDamage(const Fix64Vector& targetPos) override;

  Fix64 _magmaDamage;
  int _magmaRadius;
  int _magmaDuration;
};

}  // namespace Game::DeterministicBattle::Controller
