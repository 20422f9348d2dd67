#pragma once

#include "game/battle/sim/BehaviourControllers.h"

/// Short-lived effects on towers. Slows and stuns share one factor of the tower, which is 0 again as soon as
/// one of them ends.
namespace Game::DeterministicBattle::Controller {

/// A stronger slow replaces a weaker one, which is dropped.
class SlowAttackDefenseBehaviourController final : public DefenseBehaviourController {
 public:
  SlowAttackDefenseBehaviourController(DefenseController* defense, std::string_view name, int slowTime,
                                       int slowFactor);
  int GetTimeRemaining() const { return _timeRemaining; }
  void Update(int deltaMillis) override;

 private:
  void OnAttach() override;

  int _timeRemaining;
  int _slowFactor;
};

/// Puts that slow on every tower of a side.
void SlowDefenses(const TeamController& team, std::string_view name, int slowTime, int slowFactor);

class StunDefenseBehaviourController final : public DefenseBehaviourController {
 public:
  StunDefenseBehaviourController(DefenseController* defense, std::string_view name, int exitTime);
  void Update(int deltaMillis) override;

 private:
  void OnAttach() override;

  int _timeRemaining;
};

class RageAttackDefenseBehaviourController final : public DefenseBehaviourController {
 public:
  RageAttackDefenseBehaviourController(DefenseController* defense, std::string_view name, int rageFactor,
                                       int exitTime);
  void Update(int deltaMillis) override;

 private:
  int _timeRemaining;
  int _rageFactor;
};

/// Wounds the castle behind the tower; the tower only carries it.
class PoisonDefenseBehaviourController final : public DefenseBehaviourController {
 public:
  PoisonDefenseBehaviourController(DefenseController* defense, std::string_view name, TeamController* team,
                                   int timeBetweenDamage, int duration, Fix64 damage);
  void Update(int deltaMillis) override;

 private:
  TeamController* _team;
  int _timeRemaining;
  int _timeBetweenDamage;
  int _currentTimeToDamage;
  Fix64 _damage;
};

}  // namespace Game::DeterministicBattle::Controller
