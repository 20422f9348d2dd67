#pragma once

#include <optional>

#include "framework/map/camera/ICameraController.h"
#include "game/map/Forward.h"

/// Two ways from a perspective view to an orthographic one and back. Each begins in the frame in which its
/// flag is found set; a flag that is set during a change is dropped.
namespace KT::BuildMap::Cameras {

/// Blends the matrices of the two.
class CameraProjectionChange final : public Component {
 public:
  /// The share is limited to 0 to 1.
  static Engine::Matrix MatrixLerp(const Engine::Matrix& from, const Engine::Matrix& to, float t);

  float ProjectionChangeTime = 0.5f;
  bool ChangeProjection = false;

  void OnFrame() override;
  void OnLateFrame() override;

 private:
  /// While it changes.
  std::optional<float> _currentT;

  BOOST_DESCRIBE_CLASS(CameraProjectionChange, (), (ProjectionChangeTime, ChangeProjection), (), ())
};

/// Backs away while it narrows its view, so that what lies at the focus keeps its size. It shows a button to
/// try that.
class CameraProjectionChangeDeux final : public ICameraController {
 public:
  /// The distance at which a view of so many degrees is as high as an orthographic one.
  static float GetFocusLength(float orthographicSize, float fov);

  bool Change = false;
  float TimeToChange = 0.5f;
  /// Without one, the origin.
  OptionalRef<SceneObject> FocusPoint;

  /// Takes over another camera's view, and changes from there.
  void CopyCameraProperties(const Engine::Camera& c);

  void OnWake() override { _originalFov = GetCamera()->GetFieldOfView(); }
  void OnFrame() override;

 private:
  /// How far ahead of the camera a point lies.
  float GetDepthOf(const Vector3& point) const;
  void BeginChange();
  void Step(float degrees);

  bool _changing = false;
  Vector3 _currentFocus;
  Vector3 _farClipPoint;
  float _originalFov = 0;
  float _originalFarClip = 0;
  float _currentFov = 0;
  /// Degrees in a second; below 0 towards the orthographic view.
  float _fovSpeed = 0;
  float _orthoSize = 0;

  BOOST_DESCRIBE_CLASS(CameraProjectionChangeDeux, (), (Change, TimeToChange, FocusPoint), (), ())
};

}  // namespace KT::BuildMap::Cameras
