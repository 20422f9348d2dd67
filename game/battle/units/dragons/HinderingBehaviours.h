#pragma once

#include "game/battle/sim/BattleDragonController.h"

/// What others put on a dragon to hinder it. Each effect adds its share to the dragon's slow factors and
/// takes exactly that back at its end.
namespace Game::DeterministicBattle::Controller {

/// Replaces all that slows a dragon's walk and attacks. The effects that still run have no share any more.
void ReplaceSlows(BattleDragonModel& model, int factor);

/// Neither walk nor attack.
class StunBehaviourController : public DragonBehaviourController {
 public:
  static constexpr int kEndless = -1;

  StunBehaviourController(BattleDragonController* dragon, std::string_view name, int stunTime,
                          bool showEffect);

  bool ShowEffect() const { return _showEffect; }
  /// Its share of both of the dragon's factors.
  int GetSlowFactor() const { return _slowFactor; }
  void SetSlowFactor(int value) { _slowFactor = value; }
  void Update(int deltaMillis) override;

 protected:
  void OnAttach() override;
  /// Hands its time over to a stun that is under way, or shows itself.
  virtual void UpdateBehav(int stunTime, bool showEffect);
  /// A running stun goes on for that time in place of this one.
  void HandOver(StunBehaviourController& running, int stunTime);

 private:
  bool _showEffect;
  int _slowFactor = kStunFactor;
};

/// No walk.
class RootBehaviourController final : public DragonBehaviourController {
 public:
  RootBehaviourController(BattleDragonController* dragon, std::string_view name, int rootTime);
  void Update(int deltaMillis) override;

 private:
  int _rootTimeRemaining;
};

class SlowAttackBehaviourController final : public DragonBehaviourController {
 public:
  /// Its share of the dragon's factor.
  int GetSlowFactor() const { return _slowFactor; }
  void SetSlowFactor(int value) { _slowFactor = value; }
  /// A second phase after the duration.
  int GetExitTime() const { return _exitTime; }
  void SetExitTime(int value) { _exitTime = value; }

  SlowAttackBehaviourController(BattleDragonController* dragon, std::string_view name, int slowTime,
                                int slowFactor, int exitTime);
  void Update(int deltaMillis) override;

 private:
  void OnAttach() override;

  int _requestedFactor;
  bool _updateExitTime = false;
  int _slowFactor = 0;
  int _exitTime = 0;
};

class SlowMovementBehaviourController final : public DragonBehaviourController {
 public:
  int GetSlowFactor() const { return _slowFactor; }
  void SetSlowFactor(int value) { _slowFactor = value; }

  SlowMovementBehaviourController(BattleDragonController* dragon, std::string_view name, int slowTime,
                                  int slowFactor, bool showEffect);
  void Update(int deltaMillis) override;

 private:
  void OnAttach() override;

  int _requestedFactor;
  bool _showEffect;
  int _slowFactor = 0;
};

/// Raises what the dragon takes from each hit.
class ReceivedDamageMultiplierBehaviourController final : public DragonBehaviourController {
 public:
  /// `factor` is the extra damage in per cent.
  ReceivedDamageMultiplierBehaviourController(BattleDragonController* dragon, std::string_view name, int time,
                                              int factor);
  void Update(int deltaMillis) override;
  void OnHit(const HitInfo& info) override;

 private:
  int _factorTimeRemaining;
  int _factor;
};

}  // namespace Game::DeterministicBattle::Controller
