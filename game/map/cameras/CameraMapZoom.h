#pragma once

#include "framework/map/camera/CameraTween.h"
#include "game/map/Forward.h"

namespace KT::BuildMap::Cameras {

/// Moves out to an overview of the map, and back in. The overview has the field of view that it woke with. No
/// template uses it.
class CameraMapZoom final : public Quarrow::TileMap::Camera::CameraTween {
 public:
  /// Where it looks at the ground; the origin where it doesn't.
  static Vector3 GetLookAtY0(const Engine::Transform& pose);

  void ZoomOut(const Vector3& lookAtPosition) { ZoomOutFrom(*this, lookAtPosition); }
  /// From another camera's view, to which `ZoomIsland` leads back.
  void ZoomOut(ICameraController& prespectiveCamera, const Vector3& lookAtPosition);
  void ZoomIn(const Vector3& posCam, const Vector3& lookAtPosition);
  void ZoomIsland();
  bool IsZoomedOut() const { return _isZoomedOut; }

  void OnWake() override { _zoomOutFoV = GetCamera()->GetFieldOfView(); }
  void OnFrame() override { _isMoving = _isMoving && Lerp(); }

 private:
  using CameraSetup = Quarrow::TileMap::Camera::CameraSetup;

  CameraSetup GetViewOf(const ICameraController& camera) const;
  void ZoomOutFrom(const ICameraController& camera, const Vector3& lookAtPosition);
  void Start(const CameraSetup& from, const CameraSetup& to, bool isOut);

  // For screens near 4:3, and for wider ones.
  Vector3 _zoomOutPosition;
  Vector3 _zoomOutPanoramicPosition;
  Ref<ICameraController> _prespectiveCamera;
  float _zoomOutFoV = 0;
  bool _isZoomedOut = false;
  bool _isMoving = false;

  BOOST_DESCRIBE_CLASS(CameraMapZoom, (), (), (), (_zoomOutPosition, _zoomOutPanoramicPosition))
};

}  // namespace KT::BuildMap::Cameras
