#pragma once

#include "game/tutorials/manager/TutorialStepController.h"

// The steps that the overlay shows.
namespace KT::Common::Tutorials {

/// A run of texts, which the player taps through.
class TutorialStepShowTextController final : public TutorialStepController {
 public:
  TutorialStepShowTextController(TutorialStepShowText& step, TutorialViewController& overlay,
                                 EventDispatcher& dispatcher, const Tutorial& tutorial)
      : TutorialStepController(step, dispatcher), _overlay(overlay), _tutorial(tutorial), _texts{&step} {}

  void AddTextStep(TutorialStepShowText& step);

  void UpdateAvailability() override;
  void Apply() override;
  void Unapply() override;

 private:
  void OnTutorialViewClicked();
  /// What the next step points at, once the last text speaks of it; null where it can't be seen.
  SceneObject* FindWhatIsMeant() const;
  void LightWhatIsMeant();

  TutorialViewController& _overlay;
  const Tutorial& _tutorial;
  std::vector<const TutorialStepShowText*> _texts;
  std::size_t _index = 0;
  Ref<SceneObject> _lit;
  /// Guards the listener to taps. A text that is kept on the screen is never unapplied, and must still fall
  /// silent.
  std::unique_ptr<Watched> _listening;
};

/// Points at an element of the interface, which is then the only one that can be pressed.
class TutorialStepUIArrowController final : public TutorialStepController {
 public:
  TutorialStepUIArrowController(TutorialStepUIArrow& step, TutorialViewController& overlay,
                                EventDispatcher& dispatcher)
      : TutorialStepController(step, dispatcher), _step(step), _overlay(overlay) {}

  bool CanBeAppliedMoreThanOnce() const override { return _step.CanBeRepeated; }
  void UpdateAvailability() override;
  void Apply() override;
  void Unapply() override;

 private:
  void FindTarget();
  void PointAtTarget();

  const TutorialStepUIArrow& _step;
  TutorialViewController& _overlay;
  Ref<SceneObject> _target;
};

class TutorialStepWaitWithBlockController final : public TutorialStepController {
 public:
  TutorialStepWaitWithBlockController(TutorialStepWaitWithBlock& step, TutorialViewController& overlay,
                                      EventDispatcher& dispatcher)
      : TutorialStepController(step, dispatcher), _overlay(overlay) {}

  void Apply() override;
  void Unapply() override;

 private:
  TutorialViewController& _overlay;
};

}  // namespace KT::Common::Tutorials
