#pragma once

#include "framework/core/toolkit/EasingCurves.h"
#include "framework/map/camera/ICameraController.h"
#include "game/utils/EngineNames.h"

namespace KT::Common::Cameras {

using Quarrow::Animation::EasingCurves::EaseType;

/// Circles a target: without end, or in a spiral to a final pose. Angles are in degrees. No template uses it.
class CameraRotateAround final : public Quarrow::TileMap::Camera::ICameraController {
 public:
  OptionalRef<SceneObject> Target;
  Vector3 TargetOffset;
  /// In a second.
  float RotationCameraAngularSpeed = 30;

  // The final pose, and the way there.
  float FinalDistance = 0;
  float FinalY = 0;
  float FinalYRotation = 0;
  float Loops = 0;
  float TransitionTime = 3;
  Cameras::EaseType EaseType = Cameras::EaseType::easeInQuad;
  Callback<void()> EndAnimationCallback;

  /// It reaches its speed within a second.
  void StartRotateAround() { StartRotateAround(RotationCameraAngularSpeed); }
  void StartRotateAround(float angularSpeed);
  void StopRotatingAround() { _isRotatingAround = false; }
  void StartRotateAroundWithFinalRotation();
  /// Takes the pose that the way to the final one has at a share of its time.
  void Move(float progress);

 private:
  Vector3 GetCentre() const;
  /// How far the centre is on the level, and in which direction.
  std::pair<float, float> GetDistanceAndAngle() const;
  Routine Orbit(float angularSpeed);
  Routine Spiral();

  bool _isRotatingAround = false;
  // Where the way to the final pose began.
  float _distance = 0;
  float _initialY = 0;
  float _initialAngle = 0;
  Vector3 _initialTarget;

  BOOST_DESCRIBE_CLASS(CameraRotateAround, (),
                       (Target, TargetOffset, RotationCameraAngularSpeed, FinalDistance, FinalY,
                        FinalYRotation, Loops, TransitionTime, EaseType, StopRotatingAround,
                        StartRotateAroundWithFinalRotation),
                       (), ())
};

}  // namespace KT::Common::Cameras
