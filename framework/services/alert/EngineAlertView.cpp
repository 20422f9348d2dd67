/*
 * Shows an alert as a scene object copied from a template, and passes the pressed button to
 * whoever is waiting. `Show` makes the controller when there is none, fills it and queues the
 * callback; the controller's `Result` event leads to `OnResult`, which answers the callbacks and
 * hides the view. While shown, the controller's `Asker` owns the alert, so the caller needn't keep
 * it; `OnResult` and `Dispose` both end that ownership.
 */
#include "framework/services/alert/EngineAlertView.h"

#include "engine/core/Console.h"
#include "engine/resources/Assets.h"
#include "framework/gui/control/UIViewControllerFactory.h"
#include "framework/services/alert/EngineAlertViewController.h"

namespace Quarrow::Alert {

EngineAlertView::~EngineAlertView() {
  // A view that was only hidden has nobody left to show it again.
  if (_controller && _controller->GetState() == BaseEngineAlertViewController::ViewState::Hidden)
    Engine::Destroy(_controller->GetObject());
}

std::string EngineAlertView::GetInputText() const {
  return _controller ? _controller->GetInputText() : _answeredText;
}

void EngineAlertView::CreateController() {
  const Engine::SceneObject* prefab = Engine::Assets::Get().LoadTemplate(_prefab);
  // Checked on the template, before copying, so a failure leaves no stray object in the scene.
  if (!prefab || !prefab->Get<BaseEngineAlertViewController>()) {
    throw GUIControl::MissingComponentError(
        "Prefab does not have a BaseEngineAlertViewController component.");
  }
  Engine::SceneObject* view = Engine::Copy(*prefab);
  view->SetName(prefab->GetName());
  SetupDelegate(*view);
  _controller = view->Get<BaseEngineAlertViewController>();
  _controller->Result.Add({this, &EngineAlertView::OnResult});
}

void EngineAlertView::Show(ResultDelegate callback) {
  RequireButtons();
  if (!_controller) CreateController();
  try {
    _controller->SetMessageText(_content.Message);
    _controller->SetTitleText(_content.Title);
    _controller->SetSignature(_content.Signature);
    _controller->SetButtonTitles(_content.Buttons);
    _controller->SetInputEnabled(_content.HasInput);
  } catch (...) {
    // Left there, it would show itself in its first frame, with no way to close it.
    Engine::Destroy(_controller->GetObject());
    throw;
  }
  // Queued only after the content was set, so a `Show` that failed there leaves no callback
  // behind.
  _waiting.push_back(std::move(callback));
  _controller->Asker = shared_from_this();
  if (ShowDelegate) {
    ShowDelegate(*_controller->GetObject());
  } else {
    _controller->Show();
  }
}

void EngineAlertView::OnResult(int index) {
  // `Asker` may have been the last owner, so `self` keeps the alert alive until this method
  // returns.
  const auto self = std::exchange(_controller->Asker, nullptr);
  // Kept because a callback may dispose the alert, after which `GetInputText` has no controller to
  // ask.
  _answeredText = _controller->GetInputText();
  // The list is emptied first, so a callback that shows the alert again queues for the next answer
  // and not for this one.
  for (const ResultDelegate& callback : std::exchange(_waiting, {})) {
    Engine::Guarded("the answer to an alert", [&] { callback(index); });
  }
  // A callback may have disposed the alert, or shown it again.
  if (!_controller || !_waiting.empty()) return;
  if (HideDelegate) {
    HideDelegate(*_controller->GetObject());
  } else {
    _controller->Hide();
  }
}

void EngineAlertView::Dispose() {
  if (!_controller) return;
  const auto self = std::exchange(_controller->Asker, nullptr);
  // Whoever still waits is dropped without an answer.
  _waiting.clear();
  BaseEngineAlertViewController& controller = *std::exchange(_controller, nullptr).Get();
  if (controller.GetObject()->IsActiveInHierarchy()) {
    controller.Hide(true);
  } else {
    controller.HideImmediate(true);
  }
}

}  // namespace Quarrow::Alert
