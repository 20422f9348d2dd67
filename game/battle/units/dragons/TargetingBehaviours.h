#pragma once

#include "game/battle/sim/BattleDragonController.h"

/// What changes whom a dragon fights.
namespace Game::DeterministicBattle::Controller {

/// Turns to the nearest enemy as soon as its target is dead or out of range.
class RetargetBehaviourController final : public DragonBehaviourController {
 public:
  using DragonBehaviourController::DragonBehaviourController;
  void Update(int deltaMillis) override;
};

/// Turns from the castle to any unit that comes into range.
class NotLockCastleBehaviourController final : public DragonBehaviourController {
 public:
  using DragonBehaviourController::DragonBehaviourController;
  void Update(int deltaMillis) override;
};

/// Follows a target that has got behind it.
class StalkerBehaviourController final : public DragonBehaviourController {
 public:
  using DragonBehaviourController::DragonBehaviourController;
  void Update(int deltaMillis) override;
  bool IsTargetValid(BattleEntityController* entity) const override;
  void DragonStateWillChangeTo(DragonState newState) override;
};

/// Fights obstacles only, and heads for the enemy castle.
class TargetCastleOnlyBehaviourController final : public DragonBehaviourController {
 public:
  TargetCastleOnlyBehaviourController(BattleDragonController* dragon, std::string_view name);

  /// Null until the dragon was sent there.
  TeamAttackPointController* GetCastleTarget() const { return _castleTarget; }
  void Update(int deltaMillis) override;
  bool IsTargetValid(BattleEntityController* entity) const override;

 private:
  TeamAttackPointController* _castleTarget = nullptr;
};

}  // namespace Game::DeterministicBattle::Controller
