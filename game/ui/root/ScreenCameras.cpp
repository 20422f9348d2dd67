#include "game/ui/root/ScreenCameras.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/scene/World.h"
#include "engine/ui/widgets/Widget.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT {

ENGINE_REGISTER([] {
  Engine::Register<CameraRenderingRect>("CameraRenderingRect");
  Engine::Register<BuildMap::Cameras::CloseUpCameraEffect>("KT.BuildMap.Cameras.CloseUpCameraEffect");
  Engine::Register<BuildMap::Cameras::RestitutionCamera>("KT.BuildMap.Cameras.RestitutionCamera");
});

void CameraRenderingRect::OnWake() {
  if (!_rectTarget) _rectTarget = Get<Widget>();
  const UICamerasController* cameras = UICamerasController::GetInstance();
  if (!cameras) return;
  _3dCam = cameras->GetCamera(_camType);
  _2dCam = cameras->GetCamera(UICamerasController::EUICameraType::UI_2D_BACK);
  _originalPos = _3dCam->GetTransform().GetPosition();
}

void CameraRenderingRect::UpdateRect() {
  if (!_3dCam || !_2dCam) return;
  const Engine::Corners corners = _rectTarget->GetWorldCorners();
  const Vector3 bottomLeft = _2dCam->WorldToView(corners[0]);
  const Vector3 size = _2dCam->WorldToView(corners[2]) - bottomLeft;
  _3dCam->SetViewport({bottomLeft.X, bottomLeft.Y, size.X, size.Y});

  const float depth = _originalPos.Z * (_enableZoom ? (size.X + size.Y) / 2 : 1);
  _3dCam->GetTransform().SetPosition(
      _repositionCamera ? Vector3(_rectTarget->GetTransform().GetPosition().Flat(), depth) : _originalPos);
  _3dCam->ResetAspect();
  if (_changeAspectRatio) _3dCam->SetAspect(_rectTarget->GetAspect());
}

Routine CameraRenderingRect::Follow(float seconds) {
  const Engine::Time& time = Engine::World::Get().GetTime();
  for (const double end = time.GetUnscaledNow() + seconds; time.GetUnscaledNow() < end;) {
    co_yield EndOfFrame{};
    if (IsEnabled()) UpdateRect();
  }
}

void CameraRenderingRect::Reset() {
  if (!_3dCam) return;
  _3dCam->SetViewport({0, 0, 1, 1});
  _3dCam->GetTransform().SetPosition(_originalPos);
  _3dCam->ResetAspect();
}

}  // namespace KT

namespace KT::BuildMap::Cameras {
namespace {

namespace EasingCurves = Quarrow::Animation::EasingCurves;
using Quarrow::Touches::TouchPhase;

/// From -1 to 1, which a push of `most` reaches.
float GiveWay(float push, float most, EasingCurves::EaseType ease) {
  return std::copysign(EasingCurves::applyEasingCurve(0, 1, std::min(std::abs(push) / most, 1.f), ease),
                       push);
}

}  // namespace

// ---- the close-up ----

void CloseUpCameraEffect::OnStart() {
  if (!_defaultFOV) _defaultFOV = Engine::Require(Get<Engine::Camera>())->GetFieldOfView();
}

void CloseUpCameraEffect::CloseUp(float fov, float duration, float transitionDuration, EaseType easeType) {
  OnStart();
  StopRoutines();
  Run(Hold(fov, duration, transitionDuration, easeType));
}

void CloseUpCameraEffect::CancelCloseUp(float cancelTransitionDuration, EaseType easeType) {
  if (!_onTransition) return;
  StopRoutines();
  Run(ChangeTo(*_defaultFOV, cancelTransitionDuration, easeType));
}

Routine CloseUpCameraEffect::Hold(float fov, float duration, float transitionDuration, EaseType easeType) {
  co_yield ChangeTo(fov, transitionDuration, easeType);
  co_yield Seconds{duration};
  co_yield ChangeTo(*_defaultFOV, transitionDuration, easeType);
}

Routine CloseUpCameraEffect::ChangeTo(float fov, float duration, EaseType easeType) {
  const Ref<Engine::Camera> camera = Get<Engine::Camera>();
  const float start = camera->GetFieldOfView();
  _onTransition = true;
  for (float elapsed = 0; elapsed < duration; elapsed += GetFrameTime()) {
    camera->SetFieldOfView(EasingCurves::applyEasingCurve(start, fov, elapsed / duration, easeType));
    co_yield NextFrame{};
  }
  camera->SetFieldOfView(fov);
  _onTransition = false;
}

// ---- the camera that gives way ----

void RestitutionCamera::OnEnable() {
  _basePosition = GetTransform().GetPosition();
  _baseFOV = Engine::Require(Get<Engine::Camera>())->GetFieldOfView();
}

std::vector<Vector2> RestitutionCamera::GetValidTouches() {
  constexpr float kRayLead = 10;
  std::vector<Vector2> places;
  for (const auto& touch : Quarrow::Touches::MultiTouchInput::GetTouches()) {
    if (_camera2D && touch.phase == TouchPhase::Began) {
      const Engine::Ray ray = _camera2D->GetScreenRay(touch.position);
      Engine::RayHit hit;
      if (!Engine::Physics::Cast({ray.At(-kRayLead), ray.Direction}, hit, Engine::kEndless,
                                 _swallowTouchesLayerMask.Bits))
        _validFingerIds.push_back(touch.fingerId);
    }
    if (!_camera2D || std::ranges::count(_validFingerIds, touch.fingerId) > 0)
      places.push_back(touch.position);
    if (touch.phase >= TouchPhase::Ended) std::erase(_validFingerIds, touch.fingerId);
  }
  return places;
}

void RestitutionCamera::OnFrame() {
  const std::vector<Vector2> touches = GetValidTouches();
  const bool isNewGesture = std::exchange(_previousTouchesCount, touches.size()) != touches.size();
  if (touches.empty() || touches.size() > 2) {
    _currentPanDisplacement *= _restitutionFactor;
    _currentZoomDisplacement *= _restitutionFactor;
    _initialZoomFingerDistance.reset();
    return Apply();
  }

  const Vector2 middle = (touches.front() + touches.back()) / 2;
  // A new gesture goes on from where the view is.
  if (isNewGesture) _initialPanPosition = _currentPanDisplacement + middle;
  _currentPanDisplacement = _initialPanPosition - middle;
  if (touches.size() == 2) {
    const Vector2 apart = touches.front() - touches.back();
    const float distance = std::abs(apart.X) + std::abs(apart.Y);
    if (!_initialZoomFingerDistance) _initialZoomFingerDistance = distance;
    _currentZoomDisplacement = *_initialZoomFingerDistance - distance;
  }
  Apply();
}

void RestitutionCamera::Apply() {
  using enum EasingCurves::EaseType;
  Engine::Transform& place = GetTransform();
  const float right =
      GiveWay(_currentPanDisplacement.X, _maximumTouchDelta, easeOutQuad) * _maximumPanDisplacement.X;
  const float up =
      GiveWay(_currentPanDisplacement.Y, _maximumTouchDelta, easeOutQuad) * _maximumPanDisplacement.Y;
  place.SetPosition(_basePosition + place.GetRight() * right + place.GetUp() * up);
  Get<Engine::Camera>()->SetFieldOfView(
      _baseFOV +
      GiveWay(_currentZoomDisplacement, 1.5f * _maximumTouchDelta, easeOutCubic) * _maximumZoomDisplacement);
}

}  // namespace KT::BuildMap::Cameras
