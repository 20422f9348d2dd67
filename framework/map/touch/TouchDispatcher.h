#pragma once

#include <set>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"
#include "engine/physics/Collider.h"
#include "framework/map/touch/MultiTouchInput.h"

namespace Engine {
class Camera;
}

namespace Quarrow::Touches {

/// Marks an object whose colliders, and those below it, take touches.
class ITouchable {
 public:
  virtual ~ITouchable() = default;
};

/// Hears the touches of all touchable objects below it.
class ITouchAware {
 public:
  virtual ~ITouchAware() = default;
  virtual void OnTouchUp(const TouchPoint& touch, Engine::SceneObject* touched) = 0;
  virtual void OnTouchMove(const TouchPoint& touch, Engine::SceneObject* touched) = 0;
  virtual void OnTouchDown(const TouchPoint& touch, Engine::SceneObject* touched) = 0;
};

/// The ground of a map.
class Floor final : public Engine::Component, public ITouchable {};

/// Hands each touch to whoever is responsible for the nearest touchable object under it.
class TouchDispatcher {
 public:
  struct Target {
    ITouchAware* Receiver = nullptr;
    Engine::SceneObject* Touched = nullptr;
  };

  TouchDispatcher(float rayCastRange, unsigned layerMask)
      : _rayCastRange(rayCastRange), _layerMask(layerMask) {}

  /// If set, it is asked first for each touch's position; false refuses the touch. A finger that is refused
  /// as it comes down stays so: the button under it may be gone by the time that it is lifted.
  Engine::Callback<bool(Engine::Vector2)> TouchEnabled;

  /// The main camera, unless another one is set.
  Engine::Camera* GetCamera() const;
  void SetCamera(Engine::Camera* camera);

  /// Polls the input and hands out the touches; once in each frame.
  void Update();
  /// Empty where nothing takes a touch. What takes none doesn't hide what lies behind it.
  Target GetNearestHit(Engine::Vector2 position);
  /// Of the last ray, nearest first.
  const std::vector<Engine::RayHit>& GetHits() const { return _hits; }

 private:
  bool IsRefused(Engine::Vector2 position) const { return TouchEnabled && !TouchEnabled(position); }

  std::set<int> _refusedFingers;
  float _rayCastRange;
  unsigned _layerMask;
  Engine::Ref<Engine::Camera> _camera;
  std::vector<Engine::RayHit> _hits;
};

}  // namespace Quarrow::Touches
