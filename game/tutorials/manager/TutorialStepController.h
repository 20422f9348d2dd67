#pragma once

#include "game/tutorials/model/TutorialSteps.h"

namespace KT::Common::Tutorials {

/// Carries out one step: it knows whether the step can be shown now, shows it, notices when the player has
/// done what it asks, and takes everything back.
///
/// Completing may end the whole tutorial within the call, so it is always a controller's last act.
class TutorialStepController : public Watched {
 public:
  enum class AvailabilityType : int { NotAvailable, Available };

  /// Null for a type that names no kind. Throws for a step that isn't of the class that its type names.
  static std::shared_ptr<TutorialStepController> Create(const Tutorial& tutorial, TutorialStep& step,
                                                        TutorialViewController& overlay,
                                                        EventDispatcher& dispatcher);

  Event<> StepCompleted;
  Event<> StepUnavailable;

  /// For texts that share a controller, the last of them.
  TutorialStep& GetTutorialStep() const { return *_tutorialStep; }
  /// As of the last `UpdateAvailability`.
  bool IsAvailable() const { return _availability == AvailabilityType::Available; }
  bool IsApplied() const { return _isApplied; }
  bool IsCompleted() const { return _isCompleted; }

  virtual bool CanBeAppliedMoreThanOnce() const { return false; }
  virtual void UpdateAvailability() { SetIsAvailable(true); }
  virtual void Apply() = 0;
  virtual void Unapply() = 0;

  /// Does nothing unless this is the manager's present step.
  void SetStepCompleted();
  void SetStepUnavailable();

  // For the conditions of the step that it was made with.
  void RegisterEvents();
  void UnregisterEvents();

 protected:
  TutorialStepController(TutorialStep& step, EventDispatcher& dispatcher)
      : _tutorialStep(&step), _dispatcher(dispatcher), _conditions(step.CompleteConditions) {}

  void SetIsAvailable(bool isAvailable) {
    _availability = isAvailable ? AvailabilityType::Available : AvailabilityType::NotAvailable;
  }

  TutorialStep* _tutorialStep;
  EventDispatcher& _dispatcher;
  bool _isApplied = false;

 private:
  Model::Game::EventConditions _conditions;
  AvailabilityType _availability = AvailabilityType::NotAvailable;
  bool _isCompleted = false;
  bool _isRegistered = false;
};

/// Tells analytics that a step of a tutorial is over.
void ReportStep(EventDispatcher& dispatcher, const Tutorial& tutorial, const TutorialStep& step,
                bool isAutocompleted = false);

}  // namespace KT::Common::Tutorials
