#include "game/map/cameras/CameraOrbit.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <ranges>

#include "engine/tween/Tween.h"
#include "framework/map/MapHost.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::Cameras {
namespace {

namespace MultiTouchInput = Quarrow::Touches::MultiTouchInput;
using Engine::Quaternion;

/// What stands for a frame's time.
constexpr float kStep = 0.02f;
/// Degrees for a pixel of a drag, at a speed of 1.
constexpr float kDragFactor = 0.003f;
/// How a card's model is turned at first.
constexpr float kFirstYaw = 125;

Quaternion Blend(const Quaternion& from, const Quaternion& to, float share) {
  return Engine::Lerp(from, to, std::clamp(share, 0.f, 1.f));
}

/// From the world's up axis; 90 for no direction.
float DegreesFromUp(const Vector3& direction) {
  return std::acos(std::clamp(direction.Normalized().Y, -1.f, 1.f)) * 180 / std::numbers::pi_v<float>;
}

ENGINE_REGISTER([] {
  Engine::Register<CameraOrbitSmooth>("KT.BuildMap.Cameras.CameraOrbitSmooth");
  Engine::Register<CameraOrbitSmoothFeed>("KT.BuildMap.Cameras.CameraOrbitSmoothFeed");
});

}  // namespace

float ClampAngle(float angle, float min, float max) {
  if (angle < -360) angle += 360;
  if (angle > 360) angle -= 360;
  return std::clamp(angle, min, max);
}

OrbitInput::Gesture OrbitInput::Read() {
  const auto& touches = MultiTouchInput::GetTouches();
  const Engine::Input& input = Engine::Input::Get();
  const std::optional<float> before = std::exchange(_distFingersLast, std::nullopt);
  Gesture gesture;
  if (touches.size() == 2) {
    _distFingersLast = (touches[0].position - touches[1].position).GetLength();
    gesture.Spread = before ? *_distFingersLast - *before : 0;
  } else if (input.IsDown(Engine::Key::MouseLeft) && input.IsDown(Engine::Key::LeftAlt)) {
    gesture.Pull = input.GetAxis("Mouse Y");
  } else if (touches.size() == 1) {
    gesture.Drag = touches[0].normalizedDeltaPosition;
  }
  gesture.Wheel = input.GetAxis(MultiTouchInput::kMouseWheelAxis);
  return gesture;
}

float OrbitInput::Gesture::GetApproach(float distance, int zoomRate) const {
  return (Spread.value_or(0) * 0.0002f + Pull.value_or(0) * kStep * 0.125f * std::abs(distance)) *
         static_cast<float>(zoomRate);
}

// ---- around a target ----

void CameraOrbitSmooth::Init() {
  if (!Target) {
    Target = Engine::Create("Cam Target");
    Target->GetTransform().SetPosition(GetTransform().GetPosition() +
                                       GetTransform().GetForward() * _distance);
  }
  SetDistance(_distance);
  RestoreDefaultRotation(false);
}

void CameraOrbitSmooth::RestoreDefaultRotation(bool animated, Callback<void()> callback) {
  if (!animated) {
    GetTransform().SetEuler(_defaultRotation);
    TakeRotation();
    _idleTimer = _autoRotate + 1;
    _idleSmooth = 1;
    OnLateFrame();
    return callback();
  }
  IgnoreInput = true;
  const float degrees = std::abs(DegreesFromUp(GetTransform().GetEuler()) - DegreesFromUp(_defaultRotation));
  const Callback<void()> end(this, [this, callback] {
    TakeRotation();
    IgnoreInput = false;
    callback();
  });
  Tween::Rotate(*GetObject(), Quaternion::FromEuler(_defaultRotation),
                {.Seconds = degrees / 180 * 1.5f, .Ease = Engine::Ease::InCubic, .Completed = end});
}

void CameraOrbitSmooth::TakeRotation() {
  const Vector3 angles = GetTransform().GetEuler();
  _xDeg = angles.Y;
  _yDeg = std::remainder(angles.X, 360.f);
}

void CameraOrbitSmooth::OnLateFrame() {
  if (!IgnoreInput) FollowInput();
  _desiredDistance = std::clamp(_desiredDistance, _minDistance, _maxDistance);
  _currentDistance = Engine::Lerp(_currentDistance, _desiredDistance, std::min(_zoomDampening * kStep, 1.f));
  if (!Target) return;
  GetTransform().SetPosition(Target->GetTransform().GetPosition() -
                             (GetTransform().GetForward() * _currentDistance + TargetOffset));
}

void CameraOrbitSmooth::FollowInput() {
  const OrbitInput::Gesture gesture = _input.Read();
  _desiredDistance +=
      gesture.Wheel * static_cast<float>(_zoomRate) - gesture.GetApproach(_desiredDistance, _zoomRate);
  if (gesture.Drag) {
    _xDeg += gesture.Drag->X * _xSpeed * kDragFactor;
    _yDeg -= gesture.Drag->Y * _ySpeed * kDragFactor;
    _idleTimer = _idleSmooth = 0;
  } else if (!gesture.IsIdle()) {
    return;
  } else if ((_idleTimer += kStep) > _autoRotate && _autoRotate > 0) {
    _idleSmooth = std::min(_idleSmooth + (_idleSmooth + kStep) * 0.005f, 1.f);
    _xDeg += _idleSmooth * _xSpeed * 0.001f;
  }
  _yDeg = ClampAngle(_yDeg, _yMinLimit, _yMaxLimit);
  GetTransform().SetRotation(Blend(GetTransform().GetRotation(), Quaternion::FromEuler({_yDeg, _xDeg, 0}),
                                   _zoomDampening * kStep * (gesture.Drag ? 1.f : 2.f)));
}

// ---- in front of a stage ----

void CameraOrbitSmoothFeed::Init(float xRotation) {
  SetDefaultDistancesToTarget();
  RotateCamera(xRotation);
}

void CameraOrbitSmoothFeed::ResetCameraPosition(SceneObject* targetNew, bool blockRotationTarget) {
  Target = targetNew;
  TargetHips = nullptr;
  _blockRotationTarget = blockRotationTarget;
  AddOffsetToCamera(0);
}

void CameraOrbitSmoothFeed::AddOffsetToCamera(float offset) {
  ConfigZovideVovedurir();
  Present.MaxDistance -= offset;
  Present.MinDistance -= offset;
  Init(kFirstYaw);
  _currentDistanceToTarget = _desiredDistanceToTarget;
}

void CameraOrbitSmoothFeed::AnimateTargetOffset(const Vector3& newOffset, float time) {
  Tween::StopAll(*this);
  Tween::Property(*this, &CameraOrbitSmoothFeed::GetTargetOffset, &CameraOrbitSmoothFeed::SetTargetOffset,
                  newOffset, {time});
}

void CameraOrbitSmoothFeed::SearchForBHips() {
  for (const char* bone : {"BHips", "ImpactFXDummy"}) {
    if (Target && !TargetHips) TargetHips = Target->FindBelow(bone);
  }
}

void CameraOrbitSmoothFeed::OnFrame() {
  if (!Target) return;
  if (!IgnoreInput) ReadInput();
  UpdateRotationAndPosition(std::min(_zoomDampening * kStep, 1.f), _lookAtBlendFactor);
}

bool CameraOrbitSmoothFeed::IsTouchedElsewhere() const {
  for (const auto& touch : MultiTouchInput::GetTouches() | std::views::take(2)) {
    if (!GetCamera()->GetPixels().Contains(touch.position)) return true;
    if (!IgnoreCollisionsWithHUD && Quarrow::TileMap::MapHost::Get().IsOverHud(touch.position)) return true;
  }
  return false;
}

void CameraOrbitSmoothFeed::ReadInput() {
  const OrbitInput::Gesture gesture = _input.Read();
  if (IsTouchedElsewhere()) return;
  _desiredDistanceToTarget += gesture.GetApproach(_desiredDistanceToTarget, _zoomRate);
  if (gesture.Drag) {
    _xDeg -= gesture.Drag->X * _xSpeed * kDragFactor;
    if (RotationYEnabled) _yDeg -= gesture.Drag->Y * _ySpeed * kDragFactor;
  } else if (gesture.IsIdle()) {
    const float back = _elasticZoomLerp * GetFrameTime();
    if (_currentDistanceToTarget > Present.MaxDistance) _desiredDistanceToTarget -= back;
    if (_currentDistanceToTarget < Present.MinDistance) _desiredDistanceToTarget += back;
  }
  _desiredDistanceToTarget += gesture.Wheel * static_cast<float>(_zoomRate);
}

void CameraOrbitSmoothFeed::UpdateRotationAndPosition(float smoothing, float aimSmoothing) {
  SearchForBHips();
  if (TargetHips) {
    Engine::Transform& place = GetTransform();
    const Vector3 goal = _targetOffset.Normalized() * -_currentDistanceToTarget +
                         Vector3::Up() * Present.CameraYOffset + TargetHipsOffset;
    place.SetPosition(Engine::Lerp(place.GetPosition(), goal, _lookAtBlendFactor));

    // It only pitches.
    const Vector3 aim = TargetHips->GetTransform().GetPosition() + TargetHipsOffset;
    const float pitch = DegreesFromUp(aim - place.GetPosition()) - 90;
    if (std::abs(std::remainder(pitch - GetObject()->GetTop()->GetTransform().GetEuler().X, 360.f)) >
        _minRotationAngle)
      place.SetRotation(Blend(place.GetRotation(), Quaternion::FromEuler({pitch, 0, 0}), aimSmoothing));
  }

  _desiredDistanceToTarget = std::clamp(_desiredDistanceToTarget, Present.MinDistance - _elasticZoomValue,
                                        Present.MaxDistance + _elasticZoomValue);
  _currentDistanceToTarget = Engine::Lerp(_currentDistanceToTarget, _desiredDistanceToTarget, smoothing);
  _targetOffset.Y = _yDeg = ClampAngle(_yDeg, _yMinLimit, _yMaxLimit);
  if (!Target || _blockRotationTarget) return;
  Engine::Transform& model = Target->GetTransform();
  model.SetLocalRotation(Blend(model.GetLocalRotation(), Quaternion::FromEuler({0, _xDeg, 0}), smoothing));
}

}  // namespace KT::BuildMap::Cameras
