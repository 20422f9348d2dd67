#include "game/ui/root/ViewStack.h"

#include <algorithm>

#include "engine/scene/Park.h"

namespace KT::BuildMap::Services {

void ViewStack::RegisterViewController(BaseViewController& vc) {
  const std::shared_ptr<BaseViewController> shared = vc.shared_from_this();
  if (std::ranges::count(_visibleViewControllers, shared) > 0) return;
  if (IsAnyViewOpen()) _visibleViewControllers.back()->OnViewLoseFocus();
  _visibleViewControllers.push_back(shared);
}

void ViewStack::UnregisterViewController(BaseViewController& vc) {
  const auto found =
      std::ranges::find(_visibleViewControllers, &vc, &std::shared_ptr<BaseViewController>::get);
  if (found == _visibleViewControllers.end()) return;
  Engine::Park(*found);
  _visibleViewControllers.erase(found);
  if (IsAnyViewOpen()) _visibleViewControllers.back()->OnViewGetFocus();
}

bool ViewStack::IsAnyViewOpen() const {
  return !std::ranges::all_of(_visibleViewControllers, &BaseViewController::IsPersistentInScene);
}

BaseViewController* ViewStack::GetFrontScreen() const {
  const auto front = std::find_if(_visibleViewControllers.rbegin(), _visibleViewControllers.rend(),
                                  [](const auto& controller) { return controller->IsBlocking3dView(); });
  return front == _visibleViewControllers.rend() ? nullptr : front->get();
}

void ViewStack::ClearViews() {
  for (const auto& controller : std::exchange(_visibleViewControllers, {})) Engine::Park(controller);
}

SceneObject* ViewStack::FindViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) const {
  const auto controllers = _visibleViewControllers;
  for (auto top = controllers.rbegin(); top != controllers.rend(); ++top) {
    if (SceneObject* element = (*top)->GetViewElement(type, data)) return element;
    if ((*top)->IsBlocking3dView()) break;
  }
  return nullptr;
}

}  // namespace KT::BuildMap::Services
