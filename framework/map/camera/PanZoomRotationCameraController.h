#pragma once

#include <optional>

#include "engine/core/Callback.h"
#include "engine/core/math/Plane.h"
#include "framework/core/collections/CircularBuffer.h"
#include "framework/map/camera/ICameraController.h"
#include "framework/map/camera/PanZoomSettings.h"
#include "framework/map/touch/MultiTouchInput.h"

namespace Quarrow::TileMap::Camera {

/// Looks down on a map. One finger drags the ground; two drag, pinch and twist it, and the mouse wheel zooms.
/// After a gesture the camera coasts, and a zoom beyond its resting range springs back. While a finger is on
/// the HUD, it stands still.
class PanZoomRotationCameraController final : public ICameraController {
 public:
  enum class CameraState : int { PAUSE_TOUCHING, IDLE, ONE_TOUCH, TWO_TOUCHES, SMOOTHING };
  BOOST_DESCRIBE_NESTED_ENUM(CameraState, PAUSE_TOUCHING, IDLE, ONE_TOUCH, TWO_TOUCHES, SMOOTHING)

  PanZoomSettings Settings;
  /// Once in each gesture that moves the camera.
  Engine::Callback<void()> StartMovementCallback;
  /// How close a gesture may leave the camera to this place on the ground, where that is less than the
  /// settings allow: over the open sea, say.
  Engine::Callback<float(const Engine::Vector3&)> ClosestZoom;

  CameraState GetState() const { return _state; }
  /// Whether the gesture was a drag and no tap. It still holds in the frame in which the finger is lifted.
  bool HasMoved() const { return _hasMoved; }
  void SetHasMoved(bool hasMoved) { _hasMoved = hasMoved; }

  void Pause(bool pause) override;
  /// Also ends a pause.
  void ApplyPan(Engine::Vector2 deltaScreen) override;
  /// Around the middle of the screen, and whatever the limits.
  void ForceZoom(float accumZoomTarget);
  /// As far out as it woke. A place that was allowed closer to the ground may not be so any more.
  void ResetZoom();
  /// Forgets the recent moves.
  void ResetVariables();
  /// The same, for a camera that has been put at another height.
  void InitInertia();

  // ---- where it is ----

  /// 1 is the view that it woke with; smaller is closer.
  float GetAccumZoom() const;
  /// From 0 to 1 over the resting range.
  float GetNormalizedZoom() const { return NormalizeZoom(GetAccumZoom()); }
  /// From 0 to 1 over the rectangle of its bounds, in x and z.
  Engine::Vector2 GetNormalizedPosition() const;
  /// The nearest place at which the bounds let it stand, with so many degrees in view.
  Engine::Vector3 GetAllowedPosition(const Engine::Vector3& position, float fieldOfView) const {
    return Clamp(position, fieldOfView / _originalFieldOfView);
  }
  /// Where it coasts to.
  const std::optional<Engine::Vector3>& GetPanInertiaPosition() const { return _panInertiaPosition; }
  /// The factor of the last pinch; 0 while the fingers rest.
  float GetLastPinch() const { return _lastPinch; }
  bool IsTurning() const {
    return _state == CameraState::TWO_TOUCHES && _rotationSamples.GetMagnitude(1) > 0;
  }

  // ---- what it sees of the ground; a line of sight that misses the ground gives the origin ----

  Engine::Vector3 GetFocusPos() const { return OnGround(GetForwardRay()); }
  float GetFocusDist() const { return _groundPlane.Cast(GetForwardRay()).value_or(0); }
  Engine::Vector3 GetWorldPosFromScreenPos(Engine::Vector2 screenPos) const;
  /// From -1 to 1 between the edges of the screen.
  Engine::Vector3 GetWorldPosFromScreenNormalized(Engine::Vector2 screenPos) const;
  /// The width and depth of the ground in view.
  Engine::Vector2 CalculateCurrentCameraWidthAndHeight() const;
  Engine::Vector2 GetWorldUnitsPerScreenUnit() const;

  void OnWake() override;
  void OnFrame() override;

 private:
  using TouchPoint = Touches::TouchPoint;
  static constexpr int kSamples = 30;

  void Rest();
  void FollowWheel();
  void FollowTwoTouches(const TouchPoint& first, const TouchPoint& second);
  void Pan(Engine::Vector2 deltaScreen);
  void Pinch(const TouchPoint& first, const TouchPoint& second);
  float LimitPinch(float factor) const;
  void Twist(const TouchPoint& first, const TouchPoint& second);
  void CheckStartMovement();

  void BeginSmoothing();
  void Smooth(bool isTouched);
  // Each says whether it has moved the camera.
  bool SpringBack();
  bool TurnOn();
  bool Coast();

  /// The ground under the anchor stays where it is on the screen.
  void Zoom(float factor, Engine::Vector2 anchor);
  void Rotate(float degrees);
  /// As far as the bounds allow.
  void MoveTo(const Engine::Vector3& position);
  Engine::Vector3 Clamp(const Engine::Vector3& position, float zoom) const;
  Engine::Vector3 ClampToCone(const Engine::Vector3& position, float zoom) const;
  /// How far beyond its rectangle it may stand at this zoom.
  float GetMargin(float zoom) const;
  float NormalizeZoom(float zoom) const;

  /// The way on the ground that is seen as so many pixels.
  Engine::Vector3 ToGround(Engine::Vector2 pixels) const;
  Engine::Vector3 OnGround(const Engine::Ray& ray) const;
  Engine::Ray GetForwardRay() const { return {GetTransform().GetPosition(), GetTransform().GetForward()}; }
  void DrawGizmos() const;

  /// Twists turn around it, in place of the ground between the fingers.
  Engine::OptionalRef<Engine::SceneObject> _pivotRotation;
  /// The middle of the cone and the height of the ground, in place of the origin.
  Engine::OptionalRef<Engine::SceneObject> _boundsCenterTrans;
  bool _enableGizmos = false;

  // As it woke.
  Engine::Plane _groundPlane;
  float _distCamera = 0;
  float _camSinAngle = 1;
  float _originalOrthoSize = 1;
  float _originalFieldOfView = 1;

  CameraState _state = CameraState::IDLE;
  bool _hasMoved = false;
  bool _movementOnProgress = false;

  Utils::Vector3CircularBuffer _panSamples{kSamples};
  std::optional<Engine::Vector3> _panInertiaPosition;
  float _lastPinch = 0;
  Engine::Vector2 _zoomAnchor;
  /// The notches of the wheel that the zoom has yet to follow.
  float _wheelTurn = 0;
  Utils::FloatCircularBuffer _rotationSamples{kSamples};
  Engine::Vector3 _pivot;
  float _rotationAvgAngle = 0;
  float _rotationInertiaTime = 0;

  BOOST_DESCRIBE_CLASS(PanZoomRotationCameraController, (), (Settings), (),
                       (_pivotRotation, _boundsCenterTrans, _enableGizmos))
};

}  // namespace Quarrow::TileMap::Camera
