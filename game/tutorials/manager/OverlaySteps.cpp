#include "game/tutorials/manager/OverlaySteps.h"

#include "framework/map/camera/PanZoomRotationCameraController.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"
#include "game/map/cameras/CameraMoves.h"
#include "game/services/ServiceLocator.h"
#include "game/tutorials/manager/MapSteps.h"
#include "game/tutorials/model/Tutorial.h"
#include "game/tutorials/model/TutorialObjectives.h"
#include "game/tutorials/view/TutorialViewController.h"
#include "game/ui/root/GUIController.h"

namespace KT::Common::Tutorials {
namespace {

void AllowPanning(bool isAllowed) {
  if (auto* camera = BuildMap::Cameras::GetMapCamera()) camera->Settings.EnablePan = isAllowed;
}

}  // namespace

// ---- texts ----

void TutorialStepShowTextController::AddTextStep(TutorialStepShowText& step) {
  _texts.push_back(&step);
  _tutorialStep = &step;
}

void TutorialStepShowTextController::UpdateAvailability() {
  SetIsAvailable(true);
  if (_listening) LightWhatIsMeant();
}

void TutorialStepShowTextController::Apply() {
  _isApplied = true;
  _index = 0;
  _overlay.ApplyConfiguration(*_texts.front());
  LightWhatIsMeant();
  _listening = std::make_unique<Watched>();
  _overlay.ViewClicked.Add({_listening.get(), [this] { OnTutorialViewClicked(); }});
  StepCompleted.Add({_listening.get(), [this] { _listening.reset(); }});
  AllowPanning(false);
}

SceneObject* TutorialStepShowTextController::FindWhatIsMeant() const {
  // Only the last text lights the button that comes next. During the others a tap only turns to the next
  // text, and players would take a lit button for one that they can press.
  if (_index + 1 < _texts.size()) return nullptr;
  const auto& steps = _tutorial.TutorialObjective->Steps;
  auto next = std::ranges::find_if(steps, [this](const auto& step) { return step.get() == _texts.back(); });
  if (next == steps.end() || ++next == steps.end()) return nullptr;
  const auto* arrow = dynamic_cast<const TutorialStepUIArrow*>(next->get());
  const auto gui = ServiceLocator::GetGUIController();
  return arrow && arrow->Dims && gui ? gui->FindUIElement(arrow->UIElementType, arrow->Data.get()) : nullptr;
}

void TutorialStepShowTextController::LightWhatIsMeant() {
  SceneObject* meant = FindWhatIsMeant();
  if (meant && meant == _lit.Get()) return;
  _lit = meant;
  _overlay.Light(meant);
}

void TutorialStepShowTextController::OnTutorialViewClicked() {
  Services::ButtonClickedEvent click;
  click.SoundName = "TutorialClicked";
  Raise(click);

  if (++_index >= _texts.size()) return SetStepCompleted();
  ReportStep(_dispatcher, _tutorial, *_texts[_index - 1]);
  _overlay.ApplyConfiguration(*_texts[_index]);
  LightWhatIsMeant();
}

void TutorialStepShowTextController::Unapply() {
  _overlay.DestroyRemaining();
  _lit = nullptr;
  _isApplied = false;
  _listening.reset();
  _overlay.UnapplyConfiguration();
  AllowPanning(true);
}

// ---- arrows ----

void TutorialStepUIArrowController::FindTarget() {
  const auto gui = ServiceLocator::GetGUIController();
  _target = gui ? gui->FindUIElement(_step.UIElementType, _step.Data.get()) : nullptr;
  SetIsAvailable(static_cast<bool>(_target));
}

void TutorialStepUIArrowController::UpdateAvailability() {
  const Ref<SceneObject> before = _target;
  FindTarget();
  if (!_isApplied || !_step.ShowArrow) return;
  if (!_target) {
    // A popup may have come over it, whose own buttons must be within reach.
    _overlay.HideArrow();
    _overlay.DestroyRemaining();
  } else if (_target.Get() != before.Get()) {
    // A screen may make its button anew, and the copy of the old one would then be deaf.
    PointAtTarget();
  }
}

void TutorialStepUIArrowController::Apply() {
  // The last look may have been before the previous step closed or opened a screen.
  FindTarget();
  if (!IsAvailable()) return;
  _isApplied = true;
  if (!_step.ShowArrow) return;
  PointAtTarget();
  PauseMapCameras(true);
}

void TutorialStepUIArrowController::PointAtTarget() {
  _overlay.ShowArrow(*_target, {_step.ArrowOffset.X, _step.ArrowOffset.Y, 0}, _step.IsStablePositionNeeded,
                     _step.Rotation);
  _overlay.CopyButton(*_target, _step.Dims);
}

void TutorialStepUIArrowController::Unapply() {
  if (!std::exchange(_isApplied, false) || !_step.ShowArrow) return;
  _overlay.HideArrow();
  if (_target) _target->SetIsActive(true);
  PauseMapCameras(false);
  _overlay.DestroyRemaining();
}

// ---- waits ----

void TutorialStepWaitWithBlockController::Apply() {
  _isApplied = true;
  _overlay.ApplyBlockPanel();
}

void TutorialStepWaitWithBlockController::Unapply() {
  _isApplied = false;
  _overlay.DestroyRemaining();
}

}  // namespace KT::Common::Tutorials
