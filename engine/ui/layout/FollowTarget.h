#pragma once

#include "engine/render/Camera.h"

namespace Engine {

/// Keeps its object, a name or a health bar, over a point of the 3D scene.
class FollowTarget : public Component {
 public:
  SceneObject* GetTarget() const { return _target.Get(); }
  void SetTarget(SceneObject* target) { _target = target; }
  /// Added to the target's place in the world, and to the object's own on the screen.
  void SetOffsets(const Vector3& inWorld, const Vector2& onScreen) { _offset = inWorld, _shift = onScreen; }

  void OnLateFrame() override;

 private:
  OptionalRef<SceneObject> _target;
  Vector3 _offset;
  Vector2 _shift;
  bool _hidesOutside = true;
  bool _isInView = true;

  BOOST_DESCRIBE_CLASS(FollowTarget, (), (), (), (_target, _offset, _shift, _hidesOutside))
};

/// Puts an object of the interface where a point of the 3D scene is seen. False when the point is out of
/// view, by more than a margin in shares of it; the object stays where it is when the point is behind the
/// scene's camera.
bool PlaceOver(SceneObject& object, const Vector3& point, const Camera& scene, const Camera& interface,
               const Vector2& margin = {});

}  // namespace Engine
