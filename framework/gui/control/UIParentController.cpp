/*
 * Makes one view controller the parent of others by setting itself as their parent and subscribing
 * to their view events. CreateChild finds or makes a controller and hands it to AddChild, and
 * RemoveChild undoes both steps.
 */
#include "framework/gui/control/UIParentController.h"

#include <algorithm>

namespace Quarrow::GUIControl {

ENGINE_REGISTER([] { Engine::Register<UIParentController>("Quarrow.GUIControl.UIParentController"); });

UIViewController* UIParentController::CreateChild(const ControllerType& type, const std::string& path) {
  const auto present = GetObject()->FindAllBelow<UIViewController>(Engine::Search::Everything);
  // A controller that has a parent is passed over, so a second call for the same class adopts
  // another free one or makes a new one. The path counts only when the factory is used.
  const auto found = std::ranges::find_if(present, [&](const UIViewController* controller) {
    return controller != this && !controller->GetParentController() && type.Fits(controller);
  });
  UIViewController* child = found != present.end() ? *found : GetFactory().Create(type, path);
  child->SetLayersController(GetLayersController());
  AddChild(child);
  return child;
}

void UIParentController::AddChild(UIViewController* controller) {
  Load();
  RequireController(controller)->SetParentController(this);
  // A controller that found this parent by itself, above it in the scene, has yet to be listened to.
  controller->ViewEvent.Remove({this, &UIParentController::OnChildViewStateChanged});
  // Since the removal comes first, a child that is added twice is still heard once for each
  // change.
  controller->ViewEvent.Add({this, &UIParentController::OnChildViewStateChanged});
}

void UIParentController::RemoveChild(UIViewController* controller) {
  // A controller with another parent is refused before anything changes, so it keeps that parent.
  if (RequireController(controller)->GetParentController() != this)
    throw Engine::ArgumentError("Controller is not my child.");
  controller->SetParentController(nullptr);
  controller->ViewEvent.Remove({this, &UIParentController::OnChildViewStateChanged});
}

UIViewController* UIParentController::GetControllerOf(Engine::SceneObject* object) {
  UIViewController* controller = Engine::Require(object)->Get<UIViewController>();
  if (!controller) throw MissingComponentError("Could not find UIViewController component.");
  return controller;
}

UIViewController* UIParentController::RequireController(UIViewController* controller) {
  if (!controller) throw Engine::ArgumentError("Controller cannot be null.");
  return controller;
}

}  // namespace Quarrow::GUIControl
