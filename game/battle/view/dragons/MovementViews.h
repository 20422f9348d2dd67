#pragma once

#include "game/battle/view/dragons/BehaviourView.h"

/// Dragons that rush forwards, or are thrown back.
namespace Game::DeterministicBattle::View {

/// A run with a trail and a sound.
class DashView : public BehaviourView {
 protected:
  void EngineUpdate() override;
  void Release() override;
  void StartDash(const std::string& trail);
  /// Whether a dragon that takes this state has stopped running.
  static bool IsHalt(DragonState state);

  Effect _dashFX;
  KeptSound _chargeSound;
};

/// A run-up, and a hard first hit.
class BullBehaviourView final : public DashView {
  void InitView() override;
  void OnStateWillChange(DragonState newState) override;
  void OnChargeStarts();
  void OnChargeEnds();

  /// Only the first halt ends a run; later ones are left to the ability's own events.
  bool _hasHalted = false;
};

/// A rush that nothing can harm. An armadillo is rolled up meanwhile, and only its trail is seen.
class InvulnerableChargeMovementBehaviourView final : public DashView {
  void InitView() override;
  void OnStateWillChange(DragonState newState) override;
  void Release() override;
  void OnChargeStarts();
  void OnChargeEnds();
  void OnChargeEndsAndWalk();
  void OnChargeEndsAndIdle();
  void SetIsRolledUp(bool isRolledUp);
};

/// A plainer look for the same rush, with the row's `FXCharge` as its trail.
class ChargeMovementBehaviourView final : public BehaviourView {
  void InitView() override;
  void Release() override { _dashFX.Recycle(); }
  void OnChargeStarts();
  void OnChargeEnds();

  Effect _dashFX;
};

/// Spins the figure while it is pushed, and turns it back to its way afterwards.
class JumpBackBehaviourView final : public BehaviourView {
  void InitView() override;
  void EngineUpdate() override;
  void OnStateWillChange(DragonState newState) override;
  void Release() override;
};

}  // namespace Game::DeterministicBattle::View
