#pragma once

#include <memory>

#include "engine/physics/Collider.h"
#include "engine/ui/canvas/EventSystem.h"

namespace Quarrow::EventSystems {

/// Finds one given object below every pointer, in front of all else.
class ForcedGameObjectRaycaster final : public Engine::PointerCaster {
 public:
  /// With null it finds nothing.
  Engine::SceneObject* GetRaycastResultGameObject() const { return _result.Get(); }
  void SetRaycastResultGameObject(Engine::SceneObject* object) { _result = object; }
  /// The pointer that it was last asked about, or null.
  const std::shared_ptr<Engine::PointerEvent>& GetLastEventData() const { return _lastEventData; }
  void SetLastEventData(std::shared_ptr<Engine::PointerEvent> event) { _lastEventData = std::move(event); }

  void Cast(Engine::PointerEvent& event, std::vector<Engine::PointerHit>& hits) override;

 private:
  Engine::Ref<Engine::SceneObject> _result;
  std::shared_ptr<Engine::PointerEvent> _lastEventData;
};

/// For a component beside a collider. The higher one is touched; without it an object has -1.
struct ITouchPrioritizable {
  virtual ~ITouchPrioritizable() = default;
  virtual int GetTouchPriority() const = 0;
};

/// Finds only the best of the colliders below a pointer.
class PhysicsRaycasterCustomSort final : public Engine::PhysicsCaster {
 public:
  enum class SortType : int {
    Priority = 0,
    /// Of the object's own position from the ray.
    DistanceToCenter = 1,
    Distance = 2
  };
  BOOST_DESCRIBE_NESTED_ENUM(SortType, Priority, DistanceToCenter, Distance)

  void SetSortType(SortType sortType) { _sortType = sortType; }
  void Cast(Engine::PointerEvent& event, std::vector<Engine::PointerHit>& hits) override;

  static int RaycastPriority(const Engine::RayHit& hit);
  static float RaycastDistance(const Engine::Ray& ray, const Engine::RayHit& hit);

 private:
  bool IsBetter(const Engine::Ray& ray, const Engine::RayHit& a, const Engine::RayHit& b) const;

  SortType _sortType = SortType::Priority;

  BOOST_DESCRIBE_CLASS(PhysicsRaycasterCustomSort, (Engine::PhysicsCaster), (), (), (_sortType))
};

}  // namespace Quarrow::EventSystems
