#pragma once

#include "game/tutorials/manager/TutorialStepController.h"

namespace KT::Common::Tutorials {

/// Raises a game event by its name, and is over at once. A name that tutorials can't raise does nothing.
class TutorialStepRaiseEventController final : public TutorialStepController {
 public:
  TutorialStepRaiseEventController(TutorialStepRaiseEvent& step, EventDispatcher& dispatcher)
      : TutorialStepController(step, dispatcher), _step(step) {}

  void Apply() override;
  void Unapply() override { _isApplied = false; }

 private:
  void RaiseEvent() const;

  const TutorialStepRaiseEvent& _step;
};

}  // namespace KT::Common::Tutorials
