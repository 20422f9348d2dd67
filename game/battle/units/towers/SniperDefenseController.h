#pragma once

#include "game/battle/units/towers/DefenseController.h"

namespace Game::DeterministicBattle::Controller {

enum class SniperState : int { Deploying = 0, Idle = 1, Attacking = 2, End = 3 };

/// Charges on one target, then fires one shot, and goes on with the same target. A target that leaves the
/// range or dies takes the charge with it.
class SniperDefenseController final : public DefenseController {
 public:
  SniperDefenseController(MapController& map, DefenseModel* model, TeamController* team, int chargeTime);

  /// Raised in the step that decides a change, before it takes place.
  Engine::Event<SniperState> OnStateWillChange;
  Engine::Event<> OnShoot;

  void Update(int deltaMillis) override;
  bool IsTargetting() const { return _state == SniperState::Attacking && HasLivingTarget(); }
  void ResetTargetCharge() { _millisSinceLastAttack = 0; }

 private:
  void FindTarget() override;
  void DoDamage() override;
  void UpdateAttack(int deltaMillis) override;
  void UpdateState(int deltaMillis);
  void ChangeState();
  bool HasLivingTarget() const { return _target && _target->IsAlive(); }

  SniperState _state = SniperState::Deploying;
  SniperState _nextState = SniperState::Deploying;
  int _chargeTime;
};

}  // namespace Game::DeterministicBattle::Controller
