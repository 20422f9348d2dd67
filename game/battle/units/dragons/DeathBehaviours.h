#pragma once

#include "engine/core/Event.h"
#include "game/battle/sim/BattleDragonController.h"

/// What dragons still do when they die. None of it happens once the battle is over.
namespace Game::DeterministicBattle::Controller {

/// Runs on for a while after its death, and explodes. A dragon that dies with the enemy castle in range just
/// dies.
class SpecialDeathAnimationBehaviourController final : public DragonBehaviourController {
 public:
  /// The run covers `deathDistance` in the time of `deathDelayMillis`, which is above 0.
  SpecialDeathAnimationBehaviourController(BattleDragonController* dragon, std::string_view name,
                                           Fix64 damage, int radius, Fix64 deathDistance,
                                           int deathDelayMillis, bool adjacentLanes);

  /// From the death to the explosion.
  int GetDeathDelay() const { return _deathDelay; }
  /// The castle towards which the dragon ran when it died, or null.
  TeamAttackPointController* GetDeathMovementTarget() const { return _deathMovementTarget; }
  Engine::Event<> OnDeathStarts;
  Engine::Event<> OnExplode;

  void Update(int deltaMillis) override;
  void DragonStateWillChangeTo(DragonState newState) override;

 private:
  void Explode();
  void HitLane(BattleLaneController& lane, const Fix64Vector& centre);

  Fix64 _damage;
  int _radius;
  Fix64 _deathDistance;
  bool _adjacentLanes;
  int _deathDelay;
  int _deathDelayMillis;
  bool _isDead = false;
  /// In a second.
  Fix64 _movementSpeed;
  Fix64Vector _deathPosition;
  TeamAttackPointController* _deathMovementTarget = nullptr;
};

/// Leaves something behind that releases dragons after a delay.
class SpawnOnDeathBehaviourController final : public DragonBehaviourController {
 public:
  SpawnOnDeathBehaviourController(BattleDragonController* dragon, std::string_view name, int spawnedId,
                                  int spawnedAmount, int deathDelayMillis, bool adjacentLanes,
                                  bool spawnSameLane);

  void DragonStateWillChangeTo(DragonState newState) override;

 private:
  int _spawnedId;
  int _spawnedAmount;
  int _deathDelayMillis;
  bool _adjacentLanes;
  bool _spawnSameLane;
};

/// Sends a wave to the enemy castle that carries along whom it passes.
class WaveBehaviourController final : public DragonBehaviourController {
 public:
  WaveBehaviourController(BattleDragonController* dragon, std::string_view name, int speed)
      : DragonBehaviourController(dragon, name), _speed(speed) {}

  void DragonStateWillChangeTo(DragonState newState) override;

 private:
  int _speed;
};

}  // namespace Game::DeterministicBattle::Controller
