#pragma once

#include "game/battle/units/dragons/AbilityParts.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"

/// Hits on one target that do more than their damage, or come in another way.
namespace Game::DeterministicBattle::Controller {

/// Every attack takes the time of the charge, the first one too.
class ChargedAttackBehaviourController final : public DragonBehaviourController {
 public:
  ChargedAttackBehaviourController(BattleDragonController* dragon, std::string_view name, int chargeTime);

 private:
  void OnAttack();
};

/// Freezes what it hits, by hand or with a projectile.
class CocktailBehaviourController final : public DragonBehaviourController {
 public:
  /// `radius` and `adjacentLanes` are those of the projectile's effect.
  CocktailBehaviourController(BattleDragonController* dragon, std::string_view name, int projectileSpeed,
                              int radius, const FreezeEffect& freeze, bool adjacentLanes);

 private:
  void Shoot();

  int _projectileSpeed;
  int _radius;
  FreezeEffect _freeze;
  bool _adjacentLanes;
};

/// Throws magma, which leaves a burning pool under a dragon.
class MagmaBehaviourController final : public DragonBehaviourController {
 public:
  /// The values of the pool.
  MagmaBehaviourController(BattleDragonController* dragon, std::string_view name, int radius, int time,
                           Fix64 damage);

 private:
  void Shoot();

  int _radius;
  int _time;
  Fix64 _damage;
};

/// Multiplies the dragon's next attack, then leaves.
class FirstHitMultiplierBehaviourController final : public DragonBehaviourController {
 public:
  FirstHitMultiplierBehaviourController(BattleDragonController* dragon, std::string_view name,
                                        Fix64 multiplier)
      : DragonBehaviourController(dragon, name), _multiplier(multiplier) {}
  Fix64 GetAttackMultiplier(const HitInfo& info) override;

 private:
  Fix64 _multiplier;
};

/// Stuns every dragon that it attacks and makes it take more damage.
class FreezerBehaviourController final : public DragonBehaviourController {
 public:
  FreezerBehaviourController(BattleDragonController* dragon, std::string_view name, int time, int factor);

 private:
  void OnAttack();

  int _time;
  int _damageFactor;
};

/// A stun that only prolongs others of its kind. The views show it as ice.
class FrozenBehaviourController final : public StunBehaviourController {
 public:
  FrozenBehaviourController(BattleDragonController* dragon, std::string_view name, int frozenTime)
      : StunBehaviourController(dragon, name, frozenTime, false) {}

 private:
  void UpdateBehav(int frozenTime, bool showEffect) override;
};

}  // namespace Game::DeterministicBattle::Controller
