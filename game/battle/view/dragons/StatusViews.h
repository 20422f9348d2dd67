#pragma once

#include "game/battle/view/dragons/BehaviourView.h"
#include "game/battle/view/effects/Frost.h"

/// What others have put on a dragon. These views end with what they show.
namespace Game::DeterministicBattle::View {

/// A spell's effect on each dragon that it works on. One that a tornado pulls also pulses.
class EffectOnDragonBehaviorView final : public BehaviourView {
  void InitView() override;
  void EngineUpdate() override;
  void Release() override;

  Effect _particleSpell;
  std::shared_ptr<Engine::Tween> _pulse;
};

/// Ice on a dragon that is slowed or frozen.
class FreezerBehaviourView final : public BehaviourView {
  void InitView() override;
  void EngineUpdate() override;

  Frost _frost;
};

}  // namespace Game::DeterministicBattle::View
