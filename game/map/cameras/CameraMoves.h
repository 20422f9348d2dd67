#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/core/toolkit/EasingCurves.h"
#include "game/map/Forward.h"

namespace Engine {
class Camera;
}

/// How the game itself moves the map's camera. These moves keep to its bounds, so that the next drag goes on
/// from where they end.
namespace KT::BuildMap::Cameras {

using Quarrow::Animation::EasingCurves::EaseType;

/// A glide to a place and a field of view, during which fingers don't move the camera. It stands on the
/// camera's object, and destroys itself at its end. A new one ends those that nobody waits for; others run
/// beside it.
class PanZoomRotationCameraTransition final : public Component {
 public:
  /// Not started yet; null without a camera. `finalZoomFactor` is a field of view in degrees.
  static PanZoomRotationCameraTransition* Create(const Vector3& targetPosition, float finalZoomFactor,
                                                 float duration,
                                                 PanZoomRotationCameraController* cameraController,
                                                 EaseType easeType, Callback<void()> endTransitionCallback);

  void StartTransition();
  /// Leaves the camera where it is, and calls nobody back.
  void CancelTransition();
  /// Ends the camera's pause, whoever began it.
  void EndTransition();

  void OnFrame() override;

 private:
  Ref<PanZoomRotationCameraController> _cameraController;
  Vector3 _startPosition;
  Vector3 _targetPosition;
  float _startZoomFactor = 0;
  float _finalZoomFactor = 0;
  float _duration = 0;
  float _elapsedTime = 0;
  EaseType _easeType = EaseType::linear;
  Callback<void()> _endTransitionCallback;
  bool _inTransition = false;
};

/// Keeps a moving object in view, while the camera's own controller rests.
class PanZoomRotationCameraFollow final : public Component {
 public:
  /// Not started yet. `zoomFactor` is a share of the camera's first view.
  static PanZoomRotationCameraFollow* Create(SceneObject& target, const Vector3& targetOffset,
                                             float zoomFactor,
                                             PanZoomRotationCameraController& cameraController);

  void StartFollowing();
  void StopFollowing();

  void OnFrame() override;

 private:
  Ref<PanZoomRotationCameraController> _cameraController;
  Ref<SceneObject> _target;
  Vector3 _targetOffset;
  float _zoomFactor = 1;
  bool _isFollowing = false;
};

inline namespace PanZoomRotationCameraTransitionTileMapExtension {

/// The field of view and the seconds of a glide to a building.
inline constexpr float kTransitionCameraBuildingZoom = 3;
inline constexpr float kTransitionCameraBuildingDuration = 1.5f;

/// Null while another camera is shown.
PanZoomRotationCameraController* GetMapCamera();
/// Where the camera, at its height and in its direction, looks straight at the point.
Vector3 GetFinalCameraPosition(const Vector3& targetPos, const Engine::Camera& camera);

// These start a glide; `zoom` is a field of view. Without the building or the map's camera they call back at
// once and give null.
PanZoomRotationCameraTransition* PanZoomToPointWithOffset(const Vector3& position, const Vector3& offset,
                                                          Callback<void()> endTransitionCallback, float zoom,
                                                          float duration);
PanZoomRotationCameraTransition* PanZoomToBuildingWithOffset(const BuildingController* buildingController,
                                                             const Vector3& offset,
                                                             Callback<void()> endTransitionCallback,
                                                             float zoom, float duration);
PanZoomRotationCameraTransition* PanZoomToBuilding(const BuildingController* buildingController,
                                                   Callback<void()> endTransitionCallback = {},
                                                   float zoom = kTransitionCameraBuildingZoom,
                                                   float duration = kTransitionCameraBuildingDuration);
/// Brings a building that stands low on the screen into its middle, away from the row of its buttons. Nothing
/// happens for others, nor while the camera is paused.
void LiftAboveButtons(const BuildingController& building);

// Here `zoom` is a share of the camera's first view.
void CenterCameraInBuilding(const BuildingController* buildingController, float zoom);
/// For the caller to start; null without the object or the map's camera.
PanZoomRotationCameraFollow* FollowGO(SceneObject* go, float zoom, const Vector3& offset);

void CenterCameraOnPosition(PanZoomRotationCameraController* controller, const Vector3& targetPosition);
void SetZoomByFov(PanZoomRotationCameraController& controller, float fov);

}  // namespace PanZoomRotationCameraTransitionTileMapExtension
}  // namespace KT::BuildMap::Cameras
