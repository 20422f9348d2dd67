#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {
class Camera;
struct Touch;
}  // namespace Engine

namespace Quarrow::Base {

using Engine::Transform;
using Engine::Vector3;

/// Places and turns of scene objects. Angles are in degrees.
inline namespace TransformExtension {

/// About the object's up axis, from -180 to 180, positive to its right.
float GetYAngleToDir(const Transform& transform, const Vector3& dir);
float GetYAngleToPoint(const Transform& transform, const Vector3& point);
/// Turns about the object's own up axis.
void RotateY(Transform& transform, float deltaAngle);
/// A share of the way there: 1 turns fully.
void RotateYToDir(Transform& transform, const Vector3& dir, float stepSize);
void RotateYToPoint(Transform& transform, const Vector3& point, float stepSize);

void ResetLocalTransform(Transform& transform, const Vector3& pos = {}, const Engine::Quaternion& rot = {});

void SetPositionX(Transform& transform, float value);
void SetPositionY(Transform& transform, float value);
void SetPositionZ(Transform& transform, float value);
void SetLocalPositionX(Transform& transform, float value);
void SetLocalPositionY(Transform& transform, float value);
void SetLocalPositionZ(Transform& transform, float value);
void SetLocalScaleX(Transform& transform, float value);
void SetLocalScaleY(Transform& transform, float value);
void SetLocalScaleZ(Transform& transform, float value);
void SetRotationX(Transform& transform, float value);
void SetRotationY(Transform& transform, float value);
void SetRotationZ(Transform& transform, float value);
void SetLocalRotationX(Transform& transform, float value);
void SetLocalRotationY(Transform& transform, float value);
void SetLocalRotationZ(Transform& transform, float value);

/// Whether an object belongs to a view template instead of a scene.
inline bool IsPrefab(const Engine::SceneObject& object) {
  return !object.GetScene();
}

}  // namespace TransformExtension

/// Where the view meets the ground, the plane at height 0; the origin where it doesn't.
inline namespace CameraExtension {

/// From a place on the screen, in pixels.
Vector3 WorldPosFromScreenPos(const Engine::Camera& camera, Engine::Vector2 screenPos);
/// From a place between -1 and 1 on each axis, 0 being the middle of the screen.
Vector3 WorldPosFromScreenNormalized(const Engine::Camera& camera, Engine::Vector2 screenPos);

}  // namespace CameraExtension

/// The movement of a finger since its last report, as for one frame.
inline namespace TouchExtension {
Engine::Vector2 NormalizedDeltaPosition(const Engine::Touch& touch);
}

}  // namespace Quarrow::Base

namespace Quarrow::Utils {

/// A layer that isn't the first one.
class EngineLayer {
 public:
  int GetLayerIndex() const { return LayerIndex; }
  /// Ignores numbers that are no layer, and 0.
  void Set(int layerIndex) {
    if (layerIndex >= 1 && layerIndex <= 31) LayerIndex = layerIndex;
  }
  std::int32_t GetMask() const { return static_cast<std::int32_t>(1u << (LayerIndex & 31)); }

 private:
  int LayerIndex = 0;
  BOOST_DESCRIBE_CLASS(EngineLayer, (), (), (), (LayerIndex))
};

}  // namespace Quarrow::Utils
