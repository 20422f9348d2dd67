#pragma once

#include "game/battle/sim/BattleDragonController.h"

/// Dragons that come as a surprise.
namespace Game::DeterministicBattle::Controller {

/// Stands still, and no enemy can choose it, until one comes within its range; it strikes that one at once.
class NinjaBehaviourController final : public DragonBehaviourController {
 public:
  NinjaBehaviourController(BattleDragonController* dragon, std::string_view name);

  bool IsTargetable() const override { return false; }
  void DragonStateWillChangeTo(DragonState newState) override;

 private:
  void StrikeAtOnce(bool byOwnClock);
};

/// Leaps in front of an enemy chosen by lot when an attack leaves it without a target.
class ReaperBehaviourController final : public DragonBehaviourController {
 public:
  /// `time` is that of a leap, in the middle of which the dragon changes its place.
  ReaperBehaviourController(BattleDragonController* dragon, std::string_view name, int distance, int time);

  void Update(int deltaMillis) override;
  bool IsLeaping() const { return _active; }

 private:
  void CheckShouldJump();
  void Jump();

  int _distance;
  int _time;
  int _jumpTimeRemaining = 0;
  bool _active = false;
  bool _didJump = false;
  BattleDragonController* _target = nullptr;
  BattleList<BattleDragonController*> _possibleTargets;
};

/// Knocks back whom it strikes.
class PushBackBehaviourController final : public DragonBehaviourController {
 public:
  PushBackBehaviourController(BattleDragonController* dragon, std::string_view name, Fix64 distancePushed,
                              int pushTime);

 private:
  void PunchEnemy();

  Fix64 _distancePushed;
  int _pushTime;
};

}  // namespace Game::DeterministicBattle::Controller
