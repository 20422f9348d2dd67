#pragma once

#include "engine/core/Event.h"
#include "game/battle/sim/BattleDragonController.h"

/// What works on a dragon over a time: wounds, heals and rage. What hinders it stands in
/// `HinderingBehaviours.h`.
namespace Game::DeterministicBattle::Controller {

/// Loses the dragon's whole health within a time, as long as it lives.
class MeltOverTimeBehaviourController final : public DragonBehaviourController {
 public:
  MeltOverTimeBehaviourController(BattleDragonController* dragon, std::string_view name, int time);

  Engine::Event<> OnWalkStarts;
  void Update(int deltaMillis) override;
  void DragonStateWillChangeTo(DragonState newState) override;

 private:
  /// In a millisecond.
  Fix64 _healthByTime;
  Fix64 _accumulatedDamage;
};

/// Hits at an interval. Several work side by side.
class PoisonBehaviourController final : public DragonBehaviourController {
 public:
  PoisonBehaviourController(BattleDragonController* dragon, std::string_view name, int timeBetweenDamage,
                            int duration, Fix64 damage);
  void Update(int deltaMillis) override;

 private:
  void OnAttach() override;

  int _timeBetweenDamage;
  int _currentTimeToDamage;
  Fix64 _damage;
};

/// Raises one of the dragon's speeds by a share in per cent, and takes that back at its end.
class RageBehaviourController : public DragonBehaviourController {
 public:
  RageBehaviourController(BattleDragonController* dragon, std::string_view name, int rageFactor,
                          int exitTime);
  int GetRageFactor() const { return _rageFactor; }
  void Update(int deltaMillis) final;

 protected:
  void OnAttach() override { AddRage(_rageFactor); }
  virtual void AddRage(int share) = 0;

 private:
  int _rageFactor;
};

/// Faster attacks.
class RageAttackBehaviourController final : public RageBehaviourController {
 public:
  using RageBehaviourController::RageBehaviourController;

 private:
  void AddRage(int share) override;
};

/// A faster walk.
class RageMovementBehaviourController final : public RageBehaviourController {
 public:
  RageMovementBehaviourController(BattleDragonController* dragon, std::string_view name, int rageFactor,
                                  int exitTime, bool showEffect);
  bool ShowEffect() const { return _showEffect; }

 private:
  void OnAttach() override;
  void AddRage(int share) override;

  bool _showEffect;
};

/// Walks the dragon back towards its own castle while it heals. A stone behind it stops it for good. A second
/// one only prolongs the first.
class RejuvenationBehaviourController final : public DragonBehaviourController {
 public:
  /// `distance` is covered in the whole duration; `healAmount` is healed in a second.
  RejuvenationBehaviourController(BattleDragonController* dragon, std::string_view name, int distance,
                                  int duration, int healAmount);
  void Update(int deltaMillis) override;

 private:
  void OnAttach() override;
  void UpdateBehav(int duration);
  BattleEntityController* FindMovementTarget() const;
  void CheckStonesBehind();

  int _healAmount;
  Fix64 _accumulatedHealAmount;
  Fix64 _movementSpeed;
  /// The dragon's own.
  Fix64 _lastSpeed;
};

}  // namespace Game::DeterministicBattle::Controller
