#pragma once

#include <optional>

#include "framework/map/camera/ICameraController.h"
#include "framework/map/touch/MultiTouchInput.h"
#include "game/map/Forward.h"

/// Cameras that show one model from near by, and let a finger turn it. They move by fixed amounts in each
/// frame.
namespace KT::BuildMap::Cameras {

/// Brings an angle of up to two turns back within one, and then within the limits.
float ClampAngle(float angle, float min, float max);

/// What fingers and mouse ask of an orbit camera in one frame.
class OrbitInput {
 public:
  /// One of the first three at the most.
  struct Gesture {
    /// Pixels by which two fingers have moved apart.
    std::optional<float> Spread;
    /// How far the mouse has moved up, with its button and the left Alt key held.
    std::optional<float> Pull;
    std::optional<Vector2> Drag;
    float Wheel = 0;

    bool IsIdle() const { return !Spread && !Pull && !Drag; }
    /// By how much it brings a camera at that distance nearer, apart from the wheel.
    float GetApproach(float distance, int zoomRate) const;
  };

  Gesture Read();

 private:
  std::optional<float> _distFingersLast;
};

/// Circles its target: a finger turns it, a pinch brings it nearer, and left alone it drifts around.
class CameraOrbitSmooth final : public ICameraController {
 public:
  /// Without one, it circles the point that it looks at when it starts.
  OptionalRef<SceneObject> Target;
  /// Taken off the camera's position.
  Vector3 TargetOffset;
  bool IgnoreInput = false;

  void Init();
  /// At once.
  void SetDistance(float dist) { _currentDistance = _desiredDistance = _distance = dist; }
  float GetDistance() const { return _currentDistance; }
  /// Animated, it takes no input meanwhile.
  void RestoreDefaultRotation(bool animated, Callback<void()> callback = {});

  void OnEnable() override { Init(); }
  void OnLateFrame() override;

 private:
  void FollowInput();
  void TakeRotation();

  float _distance = 5;
  float _maxDistance = 50;
  float _minDistance = 0.6f;
  float _xSpeed = 200;
  float _ySpeed = 200;
  float _yMinLimit = -80;
  float _yMaxLimit = 80;
  int _zoomRate = 40;
  float _zoomDampening = 5;
  /// How long it is left alone before it drifts, where 1 is 50 frames; at 0 it never does.
  float _autoRotate = 1;
  Vector3 _defaultRotation;

  OrbitInput _input;
  float _xDeg = 0;
  float _yDeg = 0;
  float _currentDistance = 0;
  float _desiredDistance = 0;
  float _idleTimer = 0;
  float _idleSmooth = 0;

  BOOST_DESCRIBE_CLASS(CameraOrbitSmooth, (), (Target, TargetOffset, IgnoreInput), (),
                       (_distance, _maxDistance, _minDistance, _xSpeed, _ySpeed, _yMinLimit, _yMaxLimit,
                        _zoomRate, _zoomDampening, _autoRotate, _defaultRotation))
};

/// The camera of a card's stage, which stands at the world's origin. It stays in front and aims at the
/// model's hips, while a finger turns the model. A pinch may go a little beyond its limits, and springs back.
///
/// Its distances are negative: the camera stands so far along `TargetOffset`, and the larger one is the
/// nearer.
class CameraOrbitSmoothFeed final : public ICameraController {
 public:
  /// The model's root. Without it the camera rests.
  OptionalRef<SceneObject> Target;
  /// What it aims at; looked for below the target while it is empty.
  OptionalRef<SceneObject> TargetHips;
  /// Added to the aim and to the camera's place.
  Vector3 TargetHipsOffset;
  bool IgnoreInput = false;
  bool IgnoreCollisionsWithHUD = true;
  bool RotationYEnabled = false;

  struct Framing {
    float MaxDistance = 0;
    float MinDistance = 0;
    float CameraYOffset = 0;

    BOOST_DESCRIBE_CLASS(Framing, (), (MaxDistance, MinDistance, CameraYOffset), (), ())
  };
  /// What holds now, and what `ConfigZovideVovedurir` and the resets put in its place.
  Framing Present{-3, -7, 0};
  Framing Usual{-7.5f, -9, 3.58f};

  /// Turns the model to so many degrees, and lets the zoom spring back from too near.
  void Init(float xRotation);
  void RotateCamera(float xRotation) { SetXRotation(xRotation).SetYRotation(0); }
  CameraOrbitSmoothFeed& SetXRotation(float xDeg) { return _xDeg = xDeg, *this; }
  CameraOrbitSmoothFeed& SetYRotation(float yDeg) { return _yDeg = yDeg, *this; }
  float GetXRotation() const { return _xDeg; }

  float GetDistance() const { return _currentDistanceToTarget; }
  void SetDefaultDistancesToTarget() { _desiredDistanceToTarget = Present.MaxDistance + _elasticZoomValue; }
  void SetAverageDistance() { _desiredDistanceToTarget = (Present.MinDistance + Present.MaxDistance) / 2; }
  void ConfigZovideVovedurir() { Present = Usual; }
  /// For a new model, which a finger can't turn if it is blocked.
  void ResetCameraPosition(SceneObject* targetNew, bool blockRotationTarget);
  /// Stands back by so much from the usual framing.
  void AddOffsetToCamera(float offset);

  /// The direction from the model to the camera. Its y is the camera's own, and is set in each frame.
  Vector3 GetTargetOffset() const { return _targetOffset; }
  void SetTargetOffset(Vector3 offset) { _targetOffset = offset; }
  void AnimateTargetOffset(const Vector3& newOffset, float time);

  void SearchForBHips();
  /// A frame's step in which distance, aim and model arrive at once.
  void MoveToStablePosition() { UpdateRotationAndPosition(1, 1); }

  void OnFrame() override;

 private:
  void ReadInput();
  /// Of the first two fingers, one is outside the camera's view, or on the HUD where that counts.
  bool IsTouchedElsewhere() const;
  void UpdateRotationAndPosition(float smoothing, float aimSmoothing);

  Vector3 _targetOffset;
  float _xSpeed = 50;
  float _ySpeed = 0.1f;
  float _yMinLimit = 0.05f;
  float _yMaxLimit = 0.1f;
  int _zoomRate = 35;
  float _zoomDampening = 25;
  /// How far beyond its limits the zoom may go, and how many units it returns in a second.
  float _elasticZoomValue = 2;
  float _elasticZoomLerp = 0.9f;
  float _lookAtBlendFactor = 0.2f;
  /// Degrees by which the aim may be off.
  float _minRotationAngle = 0.1f;

  OrbitInput _input;
  float _xDeg = 0;
  float _yDeg = 0;
  float _currentDistanceToTarget = 0;
  float _desiredDistanceToTarget = 0;
  bool _blockRotationTarget = false;

  BOOST_DESCRIBE_CLASS(CameraOrbitSmoothFeed, (),
                       (Target, TargetHips, TargetHipsOffset, IgnoreInput, IgnoreCollisionsWithHUD,
                        RotationYEnabled, Present, Usual),
                       (),
                       (_targetOffset, _xSpeed, _ySpeed, _yMinLimit, _yMaxLimit, _zoomRate, _zoomDampening,
                        _elasticZoomValue, _elasticZoomLerp, _lookAtBlendFactor, _minRotationAngle))
};

}  // namespace KT::BuildMap::Cameras
