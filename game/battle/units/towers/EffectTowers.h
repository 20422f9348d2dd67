#pragma once

#include "game/battle/units/towers/DefenseController.h"

/// Towers whose effect runs with time instead of coming in shots.
namespace Game::DeterministicBattle::Controller {

/// Pours damage over all enemies in range for a while. A pour ends only by its time.
class CauldronDefenseController final : public DefenseController {
 public:
  /// `time` lies between two pours; the damage begins `delayToApplyDamage` after the start of one.
  CauldronDefenseController(MapController& map, DefenseModel* model, TeamController* team, int duration,
                            int time, int delayToApplyDamage);

  int GetDuration() const { return _duration; }
  void Update(int deltaMillis) override;

 private:
  void NotifyStartAttack() override {}
  bool CheckTarget(const BattleDragonController& other) const;
  void UpdatePour(int deltaMillis, int step);
  void EndPour();

  int _duration;
  int _currentDuration = 0;
  int _cooldown;
  int _currentCooldown = 0;
  bool _isPouring = false;
  Fix64 _accumulatedDamage;
};

/// Heals the nearest wounded dragons of its own side.
class HealerDefenseController final : public DefenseController {
 public:
  using Dragons = BattleList<BattleDragonController*>;

  /// Each of at most `numDragonsAffected` dragons is healed by the amount in a second.
  HealerDefenseController(MapController& map, DefenseModel* model, TeamController* team,
                          int numDragonsAffected, Fix64 healAmount);

  /// With the dragons that are healed; the list changes afterwards.
  Engine::Event<const Dragons&> OnHeal;
  /// Raised in every step in which there is nobody to heal.
  Engine::Event<> OnStopAttack;
  void Update(int deltaMillis) override;

 private:
  void NotifyStartAttack() override { _millisSinceLastAttackStarted = 0; }
  void FindTarget() override;
  void UpdateAttack(int deltaMillis) override;
  bool NeedsHeal(const BattleDragonController& dragon) const;
  void ResetTarget();

  int _numDragonsAffected;
  Fix64 _healAmount;
  Dragons _dragonsInRange;
  Fix64 _accumulatedHealAmount;
};

/// Burns one target, more and more, until it dies, also out of range.
class InfernoDefenseController final : public DefenseController {
 public:
  /// The damage starts at 100 per cent. Each increase then makes it one more time `damageMultiplier`.
  InfernoDefenseController(MapController& map, DefenseModel* model, TeamController* team,
                           int damageMultiplier, int timeToIncrease, int maxIncreases);

  int GetMaxIncreases() const { return _maxIncreases; }
  /// Goes up to one more than the maximum.
  int GetCurrentIncrease() const { return _currentIncrease; }
  bool IsDealingDamage() const { return _isDealingDamage; }
  void Update(int deltaMillis) override;

 private:
  void NotifyStartAttack() override { _millisSinceLastAttackStarted = 0; }
  void UpdateAttack(int deltaMillis) override;
  void ResetTarget();

  int _damageMultiplier;
  int _timeToIncrease;
  int _maxIncreases;
  int _currentIncrease = 0;
  int _currentTimeToIncrease = 0;
  bool _isDealingDamage = false;
  Fix64 _accumulatedDamage;
};

/// Fires without a pause at everything in the tile of its target, with the neighbouring lanes if the card
/// says so.
class MachineGunDefenseController final : public DefenseController {
 public:
  using DefenseController::DefenseController;

 private:
  using DefenseController::DoDamage;
  void DoDamage(Fix64 damage);
  void UpdateAttack(int deltaMillis) override;

  Fix64 _accumulatedDamage;
};

/// Earns its side a point of mana at an interval.
class ManaDefenseController final : public DefenseController {
 public:
  /// `amount` is what the views show.
  ManaDefenseController(MapController& map, DefenseModel* model, TeamController* team, int cooldown,
                        Fix64 amount);

  /// Also when the side has all the mana it can hold.
  Engine::Event<Fix64> OnEarn;
  void Update(int deltaMillis) override;

 private:
  Fix64 _amount;
};

}  // namespace Game::DeterministicBattle::Controller
