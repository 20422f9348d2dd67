#pragma once

#include <optional>

#include "engine/core/math/Quaternion.h"
#include "engine/core/math/Vector.h"
#include "framework/core/toolkit/EasingCurves.h"

namespace Engine {
class Camera;
}

namespace Quarrow::TileMap::Camera {

using Animation::EasingCurves::EaseType;

/// All that a blend changes of a camera.
struct CameraSetup {
  static CameraSetup Of(const Engine::Camera& camera);
  void ApplyTo(Engine::Camera& camera) const;

  Engine::Vector3 Position;
  Engine::Quaternion Rotation;
  /// A point to look at, which counts in place of the rotation.
  std::optional<Engine::Vector3> LookAt = {};
  Engine::Vector3 Scale = Engine::Vector3::One();
  float OrthographicSize = 0;
  float FieldOfView = 0;
  float NearClip = 0;
  float FarClip = 0;
};

/// The course of a blend over the time of the scene.
class CameraBlend {
 public:
  void Start(float seconds, EaseType ease);
  /// Puts the camera where it is now between the two, and never beyond them. False once it is at the end.
  bool Step(Engine::Camera& camera, const CameraSetup& from, const CameraSetup& to) const;

 private:
  double _start = 0;
  float _seconds = 1;
  EaseType _ease = EaseType::linear;
};

}  // namespace Quarrow::TileMap::Camera
