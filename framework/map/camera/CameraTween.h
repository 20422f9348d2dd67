#pragma once

#include "engine/core/Callback.h"
#include "framework/map/camera/CameraBlend.h"
#include "framework/map/camera/ICameraController.h"

namespace Quarrow::TileMap::Camera {

/// Base of cameras that move from one setup to another. A derived class starts a tween, and calls `Lerp` in
/// each frame until that reports the end.
class CameraTween : public ICameraController {
 public:
  /// Puts the camera at the start at once. Either both setups have a point to look at, or neither.
  void CreateTransition(const CameraSetup& from, const CameraSetup& to, float time, EaseType ease,
                        Engine::Callback<void()> endTransitionCallback = {}) {
    _from = from;
    _to = to;
    _endTransitionCallback = std::move(endTransitionCallback);
    _from.ApplyTo(*GetCamera());
    _blend.Start(time, ease);
  }

  // From where the camera is, changing nothing but its place and direction.
  void CreateTransition(const Engine::Vector3& toPosition, const Engine::Quaternion& toQuaternion, float time,
                        EaseType ease) {
    CameraSetup to = GetSetup();
    to.Position = toPosition;
    to.Rotation = toQuaternion;
    CreateTransition(GetSetup(), to, time, ease);
  }
  void CreateTransitionLookAt(const Engine::Vector3& fromLookAt, const Engine::Vector3& toPosition,
                              const Engine::Vector3& toLookAt, float time, EaseType ease) {
    const CameraSetup now = GetSetup();
    CreateTransition(Looking(now.Position, fromLookAt, now.FieldOfView),
                     Looking(toPosition, toLookAt, now.FieldOfView), time, ease);
  }

  /// False once the tween has ended.
  bool Lerp() { return _blend.Step(*GetCamera(), _from, _to); }
  /// Runs the end's callback, which `Lerp` leaves to the derived class.
  void OnEndTransition() const { _endTransitionCallback(); }

  void SetCameraParams(const Engine::Camera& cam) const { CameraSetup::Of(cam).ApplyTo(*GetCamera()); }
  CameraSetup GetSetup() const { return CameraSetup::Of(*Engine::Require(GetCamera())); }
  /// The present setup, with these three in place of its own.
  CameraSetup Looking(const Engine::Vector3& position, const Engine::Vector3& lookAt,
                      float fieldOfView) const {
    CameraSetup setup = GetSetup();
    setup.Position = position;
    setup.LookAt = lookAt;
    setup.FieldOfView = fieldOfView;
    return setup;
  }

 private:
  CameraSetup _from;
  CameraSetup _to;
  CameraBlend _blend;
  Engine::Callback<void()> _endTransitionCallback;
};

}  // namespace Quarrow::TileMap::Camera
