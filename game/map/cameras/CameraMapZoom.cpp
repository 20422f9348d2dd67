#include "game/map/cameras/CameraMapZoom.h"

#include "engine/core/math/Plane.h"
#include "game/ui/root/ScreenMetrics.h"

namespace KT::BuildMap::Cameras {

ENGINE_REGISTER([] { Engine::Register<CameraMapZoom>("KT.BuildMap.Cameras.CameraMapZoom"); });

Vector3 CameraMapZoom::GetLookAtY0(const Engine::Transform& pose) {
  const Engine::Ray sight{pose.GetPosition(), pose.GetForward()};
  const std::optional<float> distance = Engine::Plane().Cast(sight);
  return distance ? sight.At(*distance) : Vector3();
}

void CameraMapZoom::ZoomOut(ICameraController& prespectiveCamera, const Vector3& lookAtPosition) {
  _prespectiveCamera = &prespectiveCamera;
  ZoomOutFrom(prespectiveCamera, lookAtPosition);
}

void CameraMapZoom::ZoomOutFrom(const ICameraController& camera, const Vector3& lookAtPosition) {
  const bool isWide = Services::ScreenMetrics::GetAspectRatioRound() != 1;
  Start(GetViewOf(camera),
        Looking(isWide ? _zoomOutPanoramicPosition : _zoomOutPosition, lookAtPosition, _zoomOutFoV), true);
}

void CameraMapZoom::ZoomIn(const Vector3& posCam, const Vector3& lookAtPosition) {
  CameraSetup from = GetViewOf(*this);
  from.FieldOfView = _zoomOutFoV;
  Start(from, Looking(posCam, lookAtPosition, _zoomOutFoV), false);
}

void CameraMapZoom::ZoomIsland() {
  Start(GetViewOf(*this), GetViewOf(*_prespectiveCamera), false);
}

CameraMapZoom::CameraSetup CameraMapZoom::GetViewOf(const ICameraController& camera) const {
  const Engine::Transform& pose = camera.GetTransform();
  return Looking(pose.GetPosition(), GetLookAtY0(pose), camera.GetCamera()->GetFieldOfView());
}

void CameraMapZoom::Start(const CameraSetup& from, const CameraSetup& to, bool isOut) {
  constexpr float kSeconds = 0.4f;
  CreateTransition(from, to, kSeconds, Quarrow::TileMap::Camera::EaseType::easeOutQuad);
  _isZoomedOut = isOut;
  _isMoving = true;
}

}  // namespace KT::BuildMap::Cameras
