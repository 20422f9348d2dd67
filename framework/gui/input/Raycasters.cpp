/*
 * Two casters that append to a shared list of pointer hits. One reports a preset object without
 * testing the position, the other casts a ray from its camera and reports a single collider,
 * picked by the sort type. Both use the list's size before the push as the index of their hit.
 */
#include "framework/gui/input/Raycasters.h"

#include <algorithm>

#include "engine/render/Camera.h"

namespace Quarrow::EventSystems {

using namespace Engine;

ENGINE_REGISTER([] {
  Register<ForcedGameObjectRaycaster>("Quarrow.EventSystems.ForcedGameObjectRaycaster");
  Register<PhysicsRaycasterCustomSort>("Quarrow.EventSystems.PhysicsRaycasterCustomSort");
});

void ForcedGameObjectRaycaster::Cast(PointerEvent& event, std::vector<PointerHit>& hits) {
  // Gives null for an event that no shared_ptr owns, where shared_from_this would throw.
  _lastEventData = event.weak_from_this().lock();
  if (_result) hits.push_back({.Object = _result, .By = this, .Index = static_cast<int>(hits.size())});
}

void PhysicsRaycasterCustomSort::Cast(PointerEvent& event, std::vector<PointerHit>& hits) {
  const Camera* camera = GetCamera();
  if (!camera) return;
  const Ray ray = camera->GetScreenRay(event.Position);
  const std::vector<RayHit> all = Physics::CastAll(ray, camera->GetFar() - camera->GetNear(), GetFinalMask());
  if (all.empty()) return;
  // The minimum of an empty list is undefined, hence the return above. Among equals the first in
  // the list wins.
  const RayHit best =
      std::ranges::min(all, [&](const RayHit& a, const RayHit& b) { return IsBetter(ray, a, b); });
  hits.push_back({best.GetObject(), this, best.Distance, static_cast<int>(hits.size()), best.Point,
                  best.Normal, event.Position});
}

bool PhysicsRaycasterCustomSort::IsBetter(const Ray& ray, const RayHit& a, const RayHit& b) const {
  switch (_sortType) {
    case SortType::Priority:
      // Turned round because the minimum is taken: 5 goes before 2, and both before -1.
      return RaycastPriority(a) > RaycastPriority(b);
    case SortType::DistanceToCenter:
      return RaycastDistance(ray, a) < RaycastDistance(ray, b);
    default:
      return a.Distance < b.Distance;
  }
}

int PhysicsRaycasterCustomSort::RaycastPriority(const RayHit& hit) {
  const auto* prioritized = hit.GetObject()->Get<ITouchPrioritizable>();
  return prioritized ? prioritized->GetTouchPriority() : -1;
}

float PhysicsRaycasterCustomSort::RaycastDistance(const Ray& ray, const RayHit& hit) {
  // For a direction of length 1 this is the distance from the line: direction (0, 0, 1) and an
  // offset of (3, 4, 10) give (-4, 3, 0), so 5.
  return Cross(ray.Direction, hit.GetObject()->GetTransform().GetPosition() - ray.Origin).GetLength();
}

}  // namespace Quarrow::EventSystems
