#pragma once

#include "engine/core/Event.h"
#include "game/battle/units/dragons/AbilityParts.h"

/// Abilities that choose the dragon's targets or run its attack cycle themselves.
namespace Game::DeterministicBattle::Controller {

/// Drops its target after every attack. On its way it attacks one of the enemies in range, drawn by lot.
class ElectrodeBehaviourController final : public DragonBehaviourController {
 public:
  ElectrodeBehaviourController(BattleDragonController* dragon, std::string_view name, bool adjacentLanes);

  bool IsTargetValid(BattleEntityController* entity) const override;
  void Update(int deltaMillis) override;

 private:
  void OnAttack() { GetDragon()->SetAttackTarget(nullptr); }

  BattleList<BattleEntityController*> _enemiesInRange;
  bool _adjacentLanes;
};

/// Attacks that go on all the time while the dragon is attacking: they gather damage and deal it as soon as
/// it exceeds a point.
class ContinuousAttackBehaviourController : public DragonBehaviourController {
 protected:
  ContinuousAttackBehaviourController(BattleDragonController* dragon, std::string_view name);

  Fix64 _accumulatedDamage;
};

/// A flame that burns every enemy before the dragon, as far as it reaches.
class FlamethrowerBehaviourController final : public ContinuousAttackBehaviourController {
 public:
  FlamethrowerBehaviourController(BattleDragonController* dragon, std::string_view name, int flameDistance);

  /// The flame is on.
  Engine::Event<> OnStartAttack;
  void DragonStateWillChangeTo(DragonState newState) override;
  void Update(int deltaMillis) override;

 private:
  /// Whether there is one. Otherwise the dragon is on its way to something else.
  bool FindTarget();
  void UpdateStart(int step);
  void Burn(Fix64 damage);

  bool _isAttacking = false;
  bool _startToAttack = false;
  int _flameDistance;
};

/// A beam on the attack target. Its damage grows while it stays on the same one.
class ChopperBehaviourController final : public ContinuousAttackBehaviourController {
 public:
  /// For each increase, in per cent.
  int GetDamageMultiplier() const { return _damageMultiplier; }
  void SetDamageMultiplier(int value) { _damageMultiplier = value; }
  int GetTimeToIncrease() const { return _timeToIncrease; }
  void SetTimeToIncrease(int value) { _timeToIncrease = value; }
  int GetMaxIncreases() const { return _maxIncreases; }
  void SetMaxIncreases(int value) { _maxIncreases = value; }
  int GetCurrentIncrease() const { return _currentIncrease; }
  void SetCurrentIncrease(int value) { _currentIncrease = value; }

  ChopperBehaviourController(BattleDragonController* dragon, std::string_view name, int damageFactor,
                             int timeToIncrease, int maxIncreases);

  /// What the beam is on, if it is a dragon.
  BattleDragonController* GetDragonTarget() const { return _dragonTarget; }
  Engine::Event<> OnStartShooting;
  Engine::Event<> OnStopShooting;
  void DragonStateWillChangeTo(DragonState newState) override;
  void Update(int deltaMillis) override;

 private:
  void ResetIncrease();

  int _currentTimeToIncrease = 0;
  bool _isAttacking = false;
  BattleDragonController* _dragonTarget = nullptr;
  int _damageMultiplier = 0;
  int _timeToIncrease = 0;
  int _maxIncreases = 0;
  int _currentIncrease = 0;
};

/// One head of a hydra, with an attack cycle of its own.
struct HydraDragon {
  int MillisSinceLastAttack = 0;
  int MillisSinceLastAttackStarted = 0;
  int AttackSpeed = 0;
  int FirstAttackSpeed = 0;
  BattleEntityController* AttackTarget = nullptr;

  /// Lines the clocks up for a cycle that is under way.
  void RestartClocks();
};

/// Several heads, each of which attacks another enemy.
class HydraBehaviourController final : public DragonBehaviourController {
 public:
  HydraBehaviourController(BattleDragonController* dragon, std::string_view name, int amountOfTargets);

  const BattleList<HydraDragon>& GetHydraDragons() const { return _hydraDragons; }
  /// Raised with a head's index.
  Engine::Event<int> OnAttackCicleStartIndex;
  Engine::Event<> OnHeadStruck;
  void DragonStateWillChangeTo(DragonState newState) override;
  void Update(int deltaMillis) override;

 private:
  void AttackAnotherHeads();
  void UpdateHead(int index, int step);
  void OnIncreaseAttackTimeOffCombat(int deltaMillis);

  BattleList<HydraDragon> _hydraDragons;
  BattleList<BattleEntityController*> _enemiesInRange;
};

}  // namespace Game::DeterministicBattle::Controller
