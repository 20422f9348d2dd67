#include "game/tutorials/manager/TutorialStepController.h"

#include "framework/events/EventDispatcher.h"
#include "game/events/TutorialEvents.h"
#include "game/services/ServiceLocator.h"
#include "game/tutorials/manager/MapSteps.h"
#include "game/tutorials/manager/OverlaySteps.h"
#include "game/tutorials/manager/TutorialManager.h"
#include "game/tutorials/manager/TutorialStepRaiseEventController.h"

namespace KT::Common::Tutorials {
namespace {

/// Listens only from its turn on. Otherwise one event would pass a whole row of equal waits, such as those
/// for the cards of a training battle.
class TutorialStepWaitController final : public TutorialStepController {
 public:
  TutorialStepWaitController(TutorialStepWait& step, EventDispatcher& dispatcher)
      : TutorialStepController(step, dispatcher) {}

  void Apply() override {
    _isApplied = true;
    RegisterEvents();
  }
  void Unapply() override { _isApplied = false; }
};

template <class Controller, class Step, class... Rest>
std::shared_ptr<TutorialStepController> MakeListening(TutorialStep& step, Rest&... rest) {
  const auto controller = Make<Controller>(dynamic_cast<Step&>(step), rest...);
  controller->RegisterEvents();
  return controller;
}

}  // namespace

std::shared_ptr<TutorialStepController> TutorialStepController::Create(const Tutorial& tutorial,
                                                                       TutorialStep& step,
                                                                       TutorialViewController& overlay,
                                                                       EventDispatcher& dispatcher) {
  switch (step.Type) {
    case TutorialStepType::ShowText:
      return MakeListening<TutorialStepShowTextController, TutorialStepShowText>(step, overlay, dispatcher,
                                                                                 tutorial);
    case TutorialStepType::SelectBuilding:
      return MakeListening<TutorialStepSelectBuildingController, TutorialStepSelectBuilding>(step,
                                                                                             dispatcher);
    case TutorialStepType::UIArrow:
      return MakeListening<TutorialStepUIArrowController, TutorialStepUIArrow>(step, overlay, dispatcher);
    case TutorialStepType::CameraTransition:
      return MakeListening<TutorialStepCameraTransitionController, TutorialStepCameraTransition>(
          step, overlay, dispatcher);
    case TutorialStepType::RaiseEvent:
      return MakeListening<TutorialStepRaiseEventController, TutorialStepRaiseEvent>(step, dispatcher);
    case TutorialStepType::QuestElementArrow:
      return MakeListening<TutorialStepQuestElementArrowController, TutorialStepQuestElementArrow>(
          step, dispatcher);
    case TutorialStepType::Wait:
      return Make<TutorialStepWaitController>(dynamic_cast<TutorialStepWait&>(step), dispatcher);
    case TutorialStepType::WaitWithBlock:
      return MakeListening<TutorialStepWaitWithBlockController, TutorialStepWaitWithBlock>(step, overlay,
                                                                                           dispatcher);
  }
  return nullptr;
}

void TutorialStepController::SetStepCompleted() {
  const auto manager = ServiceLocator::GetTutorialManager();
  if (!manager || manager->GetCurrentStep() != this) return;
  _isCompleted = true;
  StepCompleted();
}

void TutorialStepController::SetStepUnavailable() {
  SetIsAvailable(false);
  StepUnavailable();
}

void TutorialStepController::RegisterEvents() {
  if (std::exchange(_isRegistered, true)) return;
  for (const auto& condition : _conditions) {
    condition->EventConditionComplete.Add({this, &TutorialStepController::SetStepCompleted});
    condition->RegisterEventCondition(_dispatcher);
  }
}

void TutorialStepController::UnregisterEvents() {
  if (!std::exchange(_isRegistered, false)) return;
  for (const auto& condition : _conditions) {
    condition->EventConditionComplete.Remove({this, &TutorialStepController::SetStepCompleted});
    condition->UnregisterEventCondition(_dispatcher);
  }
}

void ReportStep(EventDispatcher& dispatcher, const Tutorial& tutorial, const TutorialStep& step,
                bool isAutocompleted) {
  Events::StepCompletedEvent event;
  event.Step = step.Id;
  event.Type = step.GetAnalyticsType();
  event.Autocompleted = isAutocompleted;
  event.TutorialAnalyticsId = tutorial.AnalyticsId;
  event.TutorialOrder = tutorial.AnalyticsOrder;
  dispatcher.Raise(event);
}

}  // namespace KT::Common::Tutorials
