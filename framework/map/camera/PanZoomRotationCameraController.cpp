#include "framework/map/camera/PanZoomRotationCameraController.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/render/Screen.h"
#include "engine/ui/DebugScreen.h"
#include "framework/map/MapHost.h"

namespace Quarrow::TileMap::Camera {
namespace {

using Engine::Vector2;
using Engine::Vector3;
using Touches::TouchPhase;

// Below these, coasting and turning end, and a zoom counts as within its limits.
constexpr float kEpsilon = 0.01f;
constexpr float kRotationEpsilon = 0.01f;
constexpr float kZoomEpsilon = 0.0001f;
constexpr float kRadianToDegree = 180 / std::numbers::pi_v<float>;
/// Whether a gesture ends in a throw goes by so many of its last frames.
constexpr int kThrowSamples = 3;
/// The settings of a throw speak of such frames.
constexpr float kUsualFrame = 1 / 60.f;

constexpr float kZoomOfWheelNotch = 0.87f;
/// Shares of the remaining turn in a second.
constexpr float kWheelSpeed = 14;

float GetFrameTime() {
  return Engine::World::Get().GetTime().GetDelta();
}

/// From 0 at `low` to 1 at `high`, and level beyond them.
float ShareOf(float value, float low, float high) {
  return value <= low ? 0 : value >= high ? 1 : (value - low) / (high - low);
}

/// The lower limit wins where the two have crossed.
float Limit(float value, float low, float high) {
  return std::max(low, std::min(value, high));
}

Vector3 Level(const Vector3& direction) {
  return Vector3(direction.X, 0, direction.Z).Normalized();
}

/// Its last frame says nothing of the throw.
bool IsLiftedInPlace(const Touches::TouchPoint& touch) {
  return touch.phase == TouchPhase::Ended && touch.deltaPosition == Vector2();
}

bool Moves(const Touches::TouchPoint& first, const Touches::TouchPoint& second) {
  return first.phase == TouchPhase::Moved || second.phase == TouchPhase::Moved;
}

ENGINE_REGISTER([] {
  Engine::Register<PanZoomRotationCameraController>("Quarrow.TileMap.Camera.PanZoomRotationCameraController");
});

}  // namespace

void PanZoomRotationCameraController::OnWake() {
  const Engine::Camera& camera = *Engine::Require(GetCamera());
  _camSinAngle = std::sin(GetTransform().GetEuler().X / kRadianToDegree);
  _originalOrthoSize = camera.GetOrthographicSize();
  _originalFieldOfView = camera.GetFieldOfView();
  if (_boundsCenterTrans) _groundPlane.Point = _boundsCenterTrans->GetTransform().GetPosition();
  InitInertia();
}

void PanZoomRotationCameraController::Pause(bool pause) {
  ResetVariables();
  if (pause) {
    _state = CameraState::PAUSE_TOUCHING;
  } else {
    Rest();
  }
}

void PanZoomRotationCameraController::Rest() {
  _state = CameraState::IDLE;
  _movementOnProgress = false;
}

void PanZoomRotationCameraController::ApplyPan(Vector2 deltaScreen) {
  Pan(deltaScreen);
  _state = CameraState::IDLE;
}

void PanZoomRotationCameraController::ForceZoom(float accumZoomTarget) {
  Zoom(accumZoomTarget / GetAccumZoom(), Engine::Screen::GetSize() / 2);
}

void PanZoomRotationCameraController::ResetZoom() {
  GetCamera()->SetFieldOfView(_originalFieldOfView);
  MoveTo(GetTransform().GetPosition());
}

void PanZoomRotationCameraController::ResetVariables() {
  _panSamples.Reset();
  _panInertiaPosition.reset();
  _rotationSamples.Reset();
  _rotationAvgAngle = 0;
  _wheelTurn = 0;
}

void PanZoomRotationCameraController::InitInertia() {
  ResetVariables();
  _distCamera = GetFocusDist();
}

// ---- gestures ----

void PanZoomRotationCameraController::OnFrame() {
  if (_enableGizmos) DrawGizmos();
  const auto& touches = Touches::MultiTouchInput::GetTouches();
  for (const TouchPoint& touch : touches) {
    if (MapHost::Get().IsOverHud(touch.position)) return;
  }

  switch (_state) {
    case CameraState::PAUSE_TOUCHING:
      return;
    case CameraState::IDLE:
      _hasMoved = false;
      if (touches.empty()) return FollowWheel();
      ResetVariables();
      _state = touches.size() == 1 ? CameraState::ONE_TOUCH : CameraState::TWO_TOUCHES;
      return;
    case CameraState::ONE_TOUCH:
      _zoomAnchor = Engine::Screen::GetSize() / 2;
      if (touches.size() != 1 || IsLiftedInPlace(touches[0])) {
        BeginSmoothing();
        return Smooth(touches.size() > 1);
      }
      if (Settings.EnablePan) Pan(touches[0].normalizedDeltaPosition);
      return;
    case CameraState::TWO_TOUCHES:
      if (touches.size() < 2) return BeginSmoothing();
      return FollowTwoTouches(touches[0], touches[1]);
    case CameraState::SMOOTHING:
      Smooth(!touches.empty());
      if (touches.empty()) FollowWheel();
      return;
  }
}

void PanZoomRotationCameraController::FollowWheel() {
  const Engine::Input& input = Engine::Input::Get();
  const float turn = input.GetAxis(Touches::MultiTouchInput::kMouseWheelAxis);
  if (turn != 0 && Settings.EnableZoom && !MapHost::Get().IsOverHud(input.GetPointer())) {
    _wheelTurn += turn;
    _zoomAnchor = input.GetPointer();
    _panInertiaPosition.reset();
  }
  if (std::abs(_wheelTurn) < kEpsilon) return;
  const float step = _wheelTurn * std::min(kWheelSpeed * GetFrameTime(), 1.f);
  _wheelTurn -= step;
  const float zoom = GetAccumZoom();
  Zoom(Limit(zoom * std::pow(kZoomOfWheelNotch, step), Settings.MinStaticZoom, Settings.MaxStaticZoom) / zoom,
       _zoomAnchor);
  _state = CameraState::SMOOTHING;
}

void PanZoomRotationCameraController::FollowTwoTouches(const TouchPoint& first, const TouchPoint& second) {
  if (Settings.EnablePan2Touches) Pan((first.normalizedDeltaPosition + second.normalizedDeltaPosition) / 2);
  if (Settings.EnableZoom) Pinch(first, second);
  if (Settings.EnableRotation) Twist(first, second);
  if (Settings.EnablePan2Touches || Settings.EnableZoom || Settings.EnableRotation) CheckStartMovement();
}

void PanZoomRotationCameraController::CheckStartMovement() {
  if (!std::exchange(_movementOnProgress, true)) StartMovementCallback();
}

void PanZoomRotationCameraController::Pan(Vector2 deltaScreen) {
  const Vector3 move = -ToGround(deltaScreen);
  _panSamples.Add(move);
  if (_panSamples.GetMagnitude() < GetAccumZoom() * Settings.PanThreshold) return;
  CheckStartMovement();
  _hasMoved = true;
  MoveTo(GetTransform().GetPosition() + move);
}

void PanZoomRotationCameraController::Pinch(const TouchPoint& first, const TouchPoint& second) {
  if (!Moves(first, second)) {
    _lastPinch = 0;
    return;
  }
  const float now = (first.position - second.position).GetLength();
  const float before = (first.GetPreviousPosition() - second.GetPreviousPosition()).GetLength();
  if (before == 0 || std::abs(now - before) < Settings.ZoomThreshold) return;
  _lastPinch = LimitPinch(before / now);
  _zoomAnchor = (first.position + second.position) / 2;
  Zoom(_lastPinch, _zoomAnchor);
}

float PanZoomRotationCameraController::LimitPinch(float factor) const {
  const float zoom = GetAccumZoom();
  if (factor > 1 && zoom * factor > Settings.GetMaxZoom() + kZoomEpsilon)
    factor = Settings.GetMaxZoom() / zoom;
  if (factor < 1 && zoom * factor < Settings.GetMinZoom() - kZoomEpsilon)
    factor = Settings.GetMinZoom() / zoom;
  if (!Settings.EnableScaleExtraStaticZoom) return factor;

  const float depth = factor > 1 ? ShareOf(zoom, Settings.MaxStaticZoom, Settings.GetMaxZoom())
                                 : ShareOf(-zoom, -Settings.MinStaticZoom, -Settings.GetMinZoom());
  const float resistance = std::clamp(1 - std::pow(1 - depth, Settings.ZoomElasticityForce), 0.f, 1.f);
  return Engine::Lerp(factor, 1, resistance);
}

void PanZoomRotationCameraController::Twist(const TouchPoint& first, const TouchPoint& second) {
  const Vector2 before = first.GetPreviousPosition() - second.GetPreviousPosition();
  const Vector2 now = first.position - second.position;
  const float radians = std::atan2(before.X * now.Y - before.Y * now.X, before.X * now.X + before.Y * now.Y);
  const float angle = radians * kRadianToDegree * Settings.RotationFactor;
  if (!Moves(first, second) || before == Vector2() || std::abs(angle) < Settings.RotationThreshold)
    return _rotationSamples.Add(0);

  _rotationSamples.Add(angle);
  _pivot = _pivotRotation ? _pivotRotation->GetTransform().GetPosition()
                          : GetWorldPosFromScreenPos((first.position + second.position) / 2);
  Rotate(angle);
}

// ---- after a gesture ----

void PanZoomRotationCameraController::BeginSmoothing() {
  _state = CameraState::SMOOTHING;
  _panInertiaPosition.reset();
  if (_panSamples.GetMagnitude() >= Settings.PanThreshold &&
      _panSamples.GetAverageMagnitude(kThrowSamples) >= Settings.PanSmoothingThreshold) {
    const float frame = Engine::World::Get().GetTime().GetSmoothDelta();
    _panInertiaPosition =
        GetTransform().GetPosition() + _panSamples.GetAverage(Settings.NumPanInertiaSamples) *
                                           Settings.PanInertiaFactor * (frame > 0 ? kUsualFrame / frame : 1);
  }
  const bool isSpun =
      _rotationSamples.GetAverageMagnitude(kThrowSamples) >= Settings.RotationSmoothingThreshold;
  _rotationAvgAngle = isSpun ? _rotationSamples.GetAverage(Settings.NumRotationInertiaSamples) : 0;
  _rotationInertiaTime = 0;
}

void PanZoomRotationCameraController::Smooth(bool isTouched) {
  const bool hasZoomed = Settings.EnableElasticZoom && SpringBack();
  const bool hasTurned = Settings.EnableRotationInertia && TurnOn();
  const bool hasCoasted = Settings.EnablePanInertia && Coast();
  const bool ignoresTouches = hasTurned && _rotationInertiaTime < Settings.MinTimeInRotationInertia;
  if (!(hasZoomed || hasTurned || hasCoasted) || (isTouched && !ignoresTouches)) Rest();
}

bool PanZoomRotationCameraController::SpringBack() {
  const float zoom = GetAccumZoom();
  const float closest = std::max(Settings.MinStaticZoom, ClosestZoom(GetFocusPos()));
  const float limit = Limit(zoom, closest, Settings.MaxStaticZoom);
  if (std::abs(limit - zoom) < kZoomEpsilon) return false;
  const float share = std::min(Settings.ZoomElasticityRecoverSpeed * GetFrameTime(), 1.f);
  Zoom(Engine::Lerp(zoom, limit, share) / zoom, _zoomAnchor);
  return true;
}

bool PanZoomRotationCameraController::TurnOn() {
  _rotationInertiaTime += GetFrameTime();
  _rotationAvgAngle *= Settings.RotationInertiaFactor;
  if (std::abs(_rotationAvgAngle) < kRotationEpsilon) return false;
  Rotate(_rotationAvgAngle);
  _panInertiaPosition.reset();
  return true;
}

bool PanZoomRotationCameraController::Coast() {
  const Vector3 position = GetTransform().GetPosition();
  if (!_panInertiaPosition || (*_panInertiaPosition - position).GetLength() < kEpsilon) return false;
  const float left = std::pow(Settings.PanSmoothness, GetFrameTime() / kUsualFrame);
  MoveTo(Engine::Lerp(position, *_panInertiaPosition, 1 - left));
  // A throw beyond the bounds never arrives: it ends where they hold the camera.
  return GetTransform().GetPosition() != position;
}

// ---- moving the camera ----

void PanZoomRotationCameraController::Zoom(float factor, Vector2 anchor) {
  const Vector3 move = ToGround(anchor - Engine::Screen::GetSize() / 2) * (1 - factor);
  Engine::Camera& camera = *GetCamera();
  camera.SetOrthographicSize(camera.GetOrthographicSize() * factor);
  camera.SetFieldOfView(camera.GetFieldOfView() * factor);
  MoveTo(GetTransform().GetPosition() + move);
}

void PanZoomRotationCameraController::Rotate(float degrees) {
  const auto turn = Engine::Quaternion::AngleAxis(degrees, Vector3::Up());
  Engine::Transform& place = GetTransform();
  place.SetPosition(_pivot + turn * (place.GetPosition() - _pivot));
  place.SetRotation(turn * place.GetRotation());
}

void PanZoomRotationCameraController::MoveTo(const Vector3& position) {
  GetTransform().SetPosition(Clamp(position, GetAccumZoom()));
}

Vector3 PanZoomRotationCameraController::Clamp(const Vector3& position, float zoom) const {
  if (Settings.TypeBounds == TypeBounds::CONICAL) return ClampToCone(position, zoom);
  const float margin = GetMargin(zoom);
  return {Limit(position.X, Settings.MinXZPosition.X - margin, Settings.MaxXZPosition.X + margin), position.Y,
          Limit(position.Z, Settings.MinXZPosition.Y - margin, Settings.MaxXZPosition.Y + margin)};
}

float PanZoomRotationCameraController::GetMargin(float zoom) const {
  const float range = Settings.MaxStaticZoom - Settings.MinStaticZoom;
  return range > 0 ? (Settings.MaxStaticZoom - zoom) / range * Settings.DifferenceZoomFactor : 0;
}

Vector3 PanZoomRotationCameraController::ClampToCone(const Vector3& position, float zoom) const {
  const Vector3 center = _groundPlane.Point - GetTransform().GetForward() * _distCamera;
  const Vector3 away = position - center;
  const float widest = Engine::Lerp(Settings.BoundsRadiusNear, Settings.BoundsRadiusFar, NormalizeZoom(zoom));
  const float heading = std::atan2(away.X, away.Z);
  return center + Vector3(std::sin(heading), 0, std::cos(heading)) * Limit(away.GetLength(), 0, widest);
}

// ---- where it is, and what it sees ----

float PanZoomRotationCameraController::GetAccumZoom() const {
  const Engine::Camera& camera = *GetCamera();
  return camera.GetProjection() == Engine::Projection::Orthographic
             ? camera.GetOrthographicSize() / _originalOrthoSize
             : camera.GetFieldOfView() / _originalFieldOfView;
}

float PanZoomRotationCameraController::NormalizeZoom(float zoom) const {
  return ShareOf(zoom, Settings.MinStaticZoom, Settings.MaxStaticZoom);
}

Vector2 PanZoomRotationCameraController::GetNormalizedPosition() const {
  const Vector3 position = GetTransform().GetPosition();
  const float margin = GetMargin(GetAccumZoom());
  return {ShareOf(position.X, Settings.MinXZPosition.X - margin, Settings.MaxXZPosition.X + margin),
          ShareOf(position.Z, Settings.MinXZPosition.Y - margin, Settings.MaxXZPosition.Y + margin)};
}

Vector3 PanZoomRotationCameraController::OnGround(const Engine::Ray& ray) const {
  const std::optional<float> distance = _groundPlane.Cast(ray);
  return distance ? ray.At(*distance) : Vector3();
}

Vector3 PanZoomRotationCameraController::GetWorldPosFromScreenPos(Vector2 screenPos) const {
  return OnGround(GetCamera()->GetScreenRay(screenPos));
}

Vector3 PanZoomRotationCameraController::GetWorldPosFromScreenNormalized(Vector2 screenPos) const {
  const Engine::Transform& place = GetTransform();
  const Vector2 screen = Engine::Screen::GetSize();
  const float slope = std::tan(GetCamera()->GetFieldOfView() / kRadianToDegree / 2);
  const Vector3 direction = place.GetForward() +
                            place.GetRight() * (slope * screen.X / screen.Y * screenPos.X) +
                            place.GetUp() * (slope * screenPos.Y);
  return OnGround({place.GetPosition(), direction.Normalized()});
}

Vector2 PanZoomRotationCameraController::CalculateCurrentCameraWidthAndHeight() const {
  if (GetCamera()->GetProjection() == Engine::Projection::Orthographic) {
    const Vector2 screen = Engine::Screen::GetSize();
    return Vector2{screen.X / screen.Y, 1 / _camSinAngle} * (2 * GetCamera()->GetOrthographicSize());
  }
  const auto across = [this](Vector2 edge) {
    return (GetWorldPosFromScreenNormalized(edge) - GetWorldPosFromScreenNormalized(-edge)).GetLength();
  };
  return {across({1, 0}), across({0, 1})};
}

Vector2 PanZoomRotationCameraController::GetWorldUnitsPerScreenUnit() const {
  const Vector2 seen = CalculateCurrentCameraWidthAndHeight();
  const Vector2 screen = Engine::Screen::GetSize();
  return {seen.X / screen.X, seen.Y / screen.Y};
}

Vector3 PanZoomRotationCameraController::ToGround(Vector2 pixels) const {
  const Vector2 units = GetWorldUnitsPerScreenUnit();
  return Level(GetTransform().GetRight()) * (pixels.X * units.X) +
         Level(GetTransform().GetForward()) * (pixels.Y * units.Y);
}

/// Marks the ground at the middle of each edge of the screen.
void PanZoomRotationCameraController::DrawGizmos() const {
  for (const Vector2 edge : {Vector2{0, -1}, Vector2{0, 1}, Vector2{-1, 0}, Vector2{1, 0}}) {
    const Vector3 point = GetWorldPosFromScreenNormalized(edge);
    for (const Vector3& axis : {Vector3::Right(), Vector3::Up(), Vector3::Forward()})
      Engine::DebugScreen::Get().DrawLine(point - axis / 2, point + axis / 2, {0.5f, 0.5f, 0.5f, 1});
  }
}

}  // namespace Quarrow::TileMap::Camera
