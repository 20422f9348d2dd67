#pragma once

#include "engine/core/Event.h"
#include "game/battle/sim/BattleDragonController.h"

/// Moves a dragon against its will. Meanwhile it neither walks nor attacks.
namespace Game::DeterministicBattle::Controller {

/// A push along the lane. A stone in the way ends it, unless the direction is forced.
class JumpBackBehaviourController final : public DragonBehaviourController {
 public:
  /// Towards the dragon's own castle.
  JumpBackBehaviourController(BattleDragonController* dragon, std::string_view name, int time,
                              Fix64 distance);
  JumpBackBehaviourController(BattleDragonController* dragon, std::string_view name, int time, Fix64 distance,
                              Fix64 direction, bool pushingForward, bool forceDirection);

  Engine::Event<> OnStop;
  void Update(int deltaMillis) override;

 private:
  void OnAttach() override;
  void CleanUpPrevious();
  bool IsStoneInTheWay() const;
  void ResetBehaviour();

  /// In a millisecond.
  Fix64 _speed;
  /// What is left of it.
  Fix64 _distance;
  Fix64 _direction;
  int _originalWeight = 0;
  bool _pushingForward = false;
  bool _forceDirection = false;
};

/// Up into the air and down again.
class JumpUpBehaviourController final : public DragonBehaviourController {
 public:
  JumpUpBehaviourController(BattleDragonController* dragon, std::string_view name, int timeUp, int timeDown,
                            Fix64 distance);
  void Update(int deltaMillis) override;

 private:
  void OnAttach() override;
  void CleanUpPrevious();

  /// Of the fall.
  int _jumpTime;
  Fix64 _jumpDistance;
  int _phaseTimeRemaining;
  /// In a millisecond.
  Fix64 _speed;
  Fix64 _distance;
  bool _isGoingUp = true;
};

}  // namespace Game::DeterministicBattle::Controller
