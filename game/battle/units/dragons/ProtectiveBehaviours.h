#pragma once

#include "engine/core/Event.h"
#include "game/battle/sim/BattleDragonController.h"

/// What makes dragons hard to kill.
namespace Game::DeterministicBattle::Controller {

/// Each blow that hits the dragon hurts whoever struck it.
class ReturnDamageBackBehaviourController final : public DragonBehaviourController {
 public:
  ReturnDamageBackBehaviourController(BattleDragonController* dragon, std::string_view name,
                                      Fix64 returnedDamagePerHit);

  /// With the `InstanceID` of the dragon that struck.
  Engine::Event<int> OnHitReceived;
  void OnHit(const HitInfo& info) override;

 private:
  void ReturnDamage(BattleDragonController& attacker);

  Fix64 _returnedDamagePerHit;
};

/// Neither walks nor attacks while an enemy lives ahead of it in its lane, however far.
class TurtleBehaviourController final : public DragonBehaviourController {
 public:
  using DragonBehaviourController::DragonBehaviourController;
  void Update(int deltaMillis) override;
  bool IsHiding() const { return _shielded; }

 private:
  bool _shielded = false;
};

/// Each attack heals the dragon by a share of its damage.
class VampireBehaviourController final : public DragonBehaviourController {
 public:
  /// `multiplier` is the share in per cent.
  VampireBehaviourController(BattleDragonController* dragon, std::string_view name, int multiplier);

 private:
  void Shoot();

  int _multiplier;
};

}  // namespace Game::DeterministicBattle::Controller
