#pragma once

#include "game/battle/view/dragons/BehaviourView.h"

/// Abilities that are at work only at times, and look so meanwhile.
namespace Game::DeterministicBattle::View {

/// Carries the row's special effect while the ability is at work, and shows its first hit when that ends.
/// An ability is at work until it leaves the dragon, unless its view knows better.
class PhaseView : public BehaviourView {
 protected:
  virtual bool IsAtWork() const { return !IsDetached(); }
  virtual void ShowFigure(bool /*isAtWork*/) {}

 private:
  void EngineUpdate() final;
  void Release() final { Switch(false); }
  void Switch(bool isAtWork);

  bool _isShownAtWork = false;
  Effect _effect;
};

/// A dragon that enemies can't find is only half there.
class GhostView : public PhaseView {
  void ShowFigure(bool isAtWork) final;
};

/// The same during each leap.
class ReaperBehaviourView final : public GhostView {
  bool IsAtWork() const override;
};

/// Ducks while it hides.
class TurtleBehaviourView final : public PhaseView {
  bool IsAtWork() const override;
  void ShowFigure(bool isAtWork) override;
};

}  // namespace Game::DeterministicBattle::View
