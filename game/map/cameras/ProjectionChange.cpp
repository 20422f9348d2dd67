#include "game/map/cameras/ProjectionChange.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/ui/DebugScreen.h"
#include "framework/map/camera/CameraBlend.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::Cameras {
namespace {

using Engine::Matrix;
using Engine::Projection;

float GetSlope(float fov) {
  return std::tan(fov / 2 * std::numbers::pi_v<float> / 180);
}

ENGINE_REGISTER([] {
  Engine::Register<CameraProjectionChange>("KT.BuildMap.Cameras.CameraProjectionChange");
  Engine::Register<CameraProjectionChangeDeux>("KT.BuildMap.Cameras.CameraProjectionChangeDeux");
});

}  // namespace

// ---- by matrices ----

Matrix CameraProjectionChange::MatrixLerp(const Matrix& from, const Matrix& to, float t) {
  Matrix mixed;
  std::ranges::transform(
      from.Values, to.Values, mixed.Values.begin(),
      [share = std::clamp(t, 0.f, 1.f)](float a, float b) { return Engine::Lerp(a, b, share); });
  return mixed;
}

void CameraProjectionChange::OnFrame() {
  if (std::exchange(ChangeProjection, false) && !_currentT) _currentT = 0;
}

void CameraProjectionChange::OnLateFrame() {
  if (!_currentT) return;
  Engine::Camera& camera = *Engine::Require(Get<Engine::Camera>());
  const Projection mode = camera.GetProjection();
  const bool isOrthographic = mode == Projection::Orthographic;
  camera.ResetProjectionMatrix();
  const Matrix from = camera.GetProjectionMatrix();
  camera.SetProjection(isOrthographic ? Projection::Perspective : Projection::Orthographic);

  const float t = ProjectionChangeTime > 0 ? * _currentT += GetFrameTime() / ProjectionChangeTime : 1;
  if (t >= 1) return _currentT.reset();
  const Matrix to = camera.GetProjectionMatrix();
  camera.SetProjection(mode);
  // A little perspective shows a lot, so the blend lingers near the orthographic end.
  camera.SetProjectionMatrix(MatrixLerp(from, to, isOrthographic ? t * t : std::sqrt(t)));
}

// ---- by moving ----

float CameraProjectionChangeDeux::GetFocusLength(float orthographicSize, float fov) {
  return orthographicSize / GetSlope(fov);
}

void CameraProjectionChangeDeux::CopyCameraProperties(const Engine::Camera& c) {
  Quarrow::TileMap::Camera::CameraSetup::Of(c).ApplyTo(*GetCamera());
  GetCamera()->SetProjection(c.GetProjection());
  Change = true;
}

float CameraProjectionChangeDeux::GetDepthOf(const Vector3& point) const {
  return Dot(point - GetTransform().GetPosition(), GetTransform().GetForward());
}

void CameraProjectionChangeDeux::OnFrame() {
  const bool isAsked = std::exchange(Change, false);
  if (!_changing) {
    if (isAsked) BeginChange();
  } else if (GetFrameTime() > 0) {
    Step(_fovSpeed * GetFrameTime());
  }
  if (Engine::DebugScreen::Get().ShowButton({10, 10, 100, 40}, "change!")) Change = !Change;
}

void CameraProjectionChangeDeux::BeginChange() {
  const Engine::Camera& camera = *GetCamera();
  const Engine::Ray axis{GetTransform().GetPosition(), GetTransform().GetForward()};
  const float depth = GetDepthOf(FocusPoint ? FocusPoint->GetTransform().GetPosition() : Vector3());
  _changing = true;
  _currentFocus = axis.At(depth);
  _originalFarClip = camera.GetFar();
  _farClipPoint = axis.At(_originalFarClip);

  const bool isPerspective = camera.GetProjection() == Projection::Perspective;
  if (isPerspective) _originalFov = camera.GetFieldOfView();
  _orthoSize = isPerspective ? std::abs(depth) * GetSlope(_originalFov) : camera.GetOrthographicSize();
  _currentFov = isPerspective ? _originalFov : 0;
  _fovSpeed = (isPerspective ? -_originalFov : _originalFov) / TimeToChange;
}

void CameraProjectionChangeDeux::Step(float degrees) {
  Engine::Camera& camera = *GetCamera();
  _currentFov += degrees;
  _changing = _currentFov > 0 && _currentFov < _originalFov;
  const float fov = _changing ? _currentFov : _originalFov;
  camera.SetFieldOfView(fov);
  camera.SetOrthographicSize(_orthoSize);
  camera.SetProjection(_currentFov > 0 ? Projection::Perspective : Projection::Orthographic);
  GetTransform().SetPosition(_currentFocus - GetTransform().GetForward() * GetFocusLength(_orthoSize, fov));
  // On the way, the far plane stays where it was in the world.
  camera.SetFar(_changing ? GetDepthOf(_farClipPoint) : _originalFarClip);
}

}  // namespace KT::BuildMap::Cameras
