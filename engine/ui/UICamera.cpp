#include "engine/ui/UICamera.h"

#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<UICamera>("UICamera"); });

/// The widget that says how far in front an object lies: its own, or the foremost one below it.
const Widget* FindFace(const SceneObject& object) {
  if (const Widget* own = object.Get<Widget>()) return own;
  const Widget* foremost = nullptr;
  for (const Widget* widget : object.FindAllBelow<Widget>()) {
    if (!foremost || widget->GetDepth() >= foremost->GetDepth()) foremost = widget;
  }
  return foremost;
}

/// Whether all windows through which a panel is seen show this point.
bool IsInWindows(const Panel* panel, const Vector3& point) {
  while (panel) {
    if (panel->GetClipping() != Clipping::None &&
        !panel->GetRect().Contains(panel->GetTransform().ToLocal(point).Flat())) {
      return false;
    }
    const SceneObject* above = panel->GetObject()->GetParent();
    panel = above ? above->FindAbove<Panel>() : nullptr;
  }
  return true;
}

}  // namespace

void UICamera::OnEnable() {
  Pointer::Get();  // hands out touches from now on
}

std::vector<UICamera*> UICamera::GetAll() {
  std::vector<UICamera*> found;
  for (const Camera* camera : Camera::GetAll()) {
    UICamera* one = camera->Get<UICamera>();
    if (one && one->IsRunning()) found.push_back(one);
  }
  std::reverse(found.begin(), found.end());
  return found;
}

UICamera* UICamera::FindFor(const SceneObject& object) {
  for (UICamera* camera : GetAll()) {
    if (camera->GetCamera()->GetMask() & Layers::MaskOf(object.GetLayer())) return camera;
  }
  return nullptr;
}

Camera* UICamera::GetCamera() const {
  return Get<Camera>();
}

SceneObject* UICamera::Find(Vector2 screenPoint) const {
  const Camera* camera = GetCamera();
  if (!camera || !camera->GetPixels().Contains(screenPoint)) return nullptr;
  // Panels before anything else, then by depth; equal ones in the order in which they are drawn.
  using Order = std::tuple<bool, int, int, int, int>;
  Order best;
  SceneObject* found = nullptr;
  for (const RayHit& hit : Physics::CastAll(camera->GetScreenRay(screenPoint), kEndless, camera->GetMask())) {
    Order order{false, 0, 0, 0, 0};
    if (const Widget* face = FindFace(*hit.GetObject())) {
      const Panel* panel = face->GetPanel();
      if (!panel || face->GetShownAlpha() < Area::kFaintest || !IsInWindows(panel, hit.Point)) continue;
      order = {true, panel->GetDepth(), panel->GetObject()->GetId(), face->GetDepth(),
               face->GetObject()->GetId()};
    } else if (const Panel* panel = hit.GetObject()->FindAbove<Panel>()) {
      // A bare collider lies behind the widgets of its panel, and before those of the panels behind.
      if (panel->GetShownAlpha() < Area::kFaintest || !IsInWindows(panel, hit.Point)) continue;
      order = {true, panel->GetDepth(), panel->GetObject()->GetId(), std::numeric_limits<int>::min(), 0};
    }
    if (found && order <= best) continue;
    best = order;
    found = hit.GetObject();
  }
  return found;
}

}  // namespace Engine
