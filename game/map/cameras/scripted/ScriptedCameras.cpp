#include "engine/input/Input.h"
#include "engine/tween/Curve.h"
#include "framework/core/Log.h"
#include "framework/core/scene/GameObjectExtension.h"
#include "framework/core/scene/TransformExtension.h"
#include "framework/map/camera/CameraManager.h"
#include "game/map/cameras/scripted/CameraPanEffect.h"
#include "game/map/cameras/scripted/CameraPath.h"
#include "game/map/cameras/scripted/CameraRotateAround.h"
#include "game/map/cameras/scripted/CameraThirdPerson.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::Common::Cameras {
namespace {

using Engine::Quaternion;

double GetNow() {
  return Engine::World::Get().GetTime().GetNow();
}

/// How much of a time has passed, up to 1. No time at all has always passed.
float GetShare(double elapsed, float duration) {
  return elapsed < duration ? static_cast<float>(elapsed) / duration : 1;
}

float Eased(float share, EaseType ease) {
  return std::clamp(Quarrow::Animation::EasingCurves::applyEasingCurve(0, 1, share, ease), 0.f, 1.f);
}

Vector3 GetPlace(const SceneObject& object) {
  return object.GetTransform().GetPosition();
}

/// From the centre of a circle to the point that looks at it under this angle.
Vector3 GetBackwards(float angle, float distance) {
  return Quaternion::FromEuler({0, angle, 0}) * Vector3::Forward() * -distance;
}

class CameraLookAt final : public Component {
  void OnFrame() override { GetTransform().LookAt(GetPlace(*_target)); }

  Ref<SceneObject> _target;

  BOOST_DESCRIBE_CLASS(CameraLookAt, (), (), (), (_target))
};

/// Narrows the view to a third, faster and faster, and then turns to the target. No template uses it.
class CameraBattleTransition final : public Component {
  void OnStart() override { Run(Plunge()); }

  Routine Plunge() {
    static constexpr float kTransitionTime = 0.8f;
    const Ref<Engine::Camera> camera = Get<Engine::Camera>();
    const float wide = camera->GetFieldOfView();
    for (float time = 0; time < kTransitionTime; time += GetFrameTime()) {
      camera->SetFieldOfView(
          Engine::Lerp(wide, wide / 3, Eased(time / kTransitionTime, EaseType::easeInQuad)));
      co_yield NextFrame{};
    }
    GetTransform().LookAt(GetPlace(*_target));
  }

  Ref<SceneObject> _target;

  BOOST_DESCRIBE_CLASS(CameraBattleTransition, (), (), (), (_target))
};

ENGINE_REGISTER([] {
  Engine::Register<CameraPath>("KT.Common.Cameras.CameraPath");
  Engine::Register<CameraRotateAround>("KT.Common.Cameras.CameraRotateAround");
  Engine::Register<CameraLookAt>("KT.Common.Cameras.CameraLookAt");
  Engine::Register<CameraBattleTransition>("KT.Common.Cameras.CameraBattleTransition");
  Engine::Register<ThirdPerson::CameraThirdPerson>("KT.Common.Cameras.ThirdPerson.CameraThirdPerson");
  Engine::Register<CameraPanEffect>("KT.CameraPanEffect");
});

}  // namespace

// ---- along a path ----

void CameraPath::InitWithPath(std::vector<Vector3> spline) {
  _spline = std::move(spline);
  const SceneObject* target =
      Quarrow::Base::BreakIfNull(_target.Get(), "The camera on a path has no target.");
  if (_spline.empty())
    return Quarrow::Base::Log::e("A Spline has to be set up in order to move the camera along the path");
  GetTransform().SetPosition(Engine::PlaceOnPath(_spline, _currentProgress));
  if (target) GetTransform().LookAt(GetPlace(*target));
}

void CameraPath::MoveToPathPosition(float timeTransition, float finalProgress) {
  _movement = Movement{GetNow(), timeTransition, _currentProgress, finalProgress};
  StartMovement();
}

void CameraPath::MoveToPathPosition(float timeTransition, float finalProgress, EaseType easeType) {
  _easeType = easeType;
  MoveToPathPosition(timeTransition, finalProgress);
}

void CameraPath::ChangeTargetAnimated(SceneObject* newTarget, const Vector3& newTargetOffset,
                                      float transitionDuration, EaseType transitionEase) {
  _targetChange = TargetChange{GetNow(), transitionDuration, transitionEase, _target, _targetOffset};
  SetTarget(newTarget, newTargetOffset);
}

void CameraPath::OnLateFrame() {
  if (_spline.empty()) return;
  if (_isEditorMode) {
    GetTransform().SetPosition(Engine::PlaceOnPath(_spline, _progressEditor));
  } else if (_movement) {
    Move();
  }
  if (_target) Look();
}

void CameraPath::Move() {
  const float share = GetShare(GetNow() - _movement->Start, _movement->Duration);
  _currentProgress = Engine::Lerp(_movement->From, _movement->To, Eased(share, _easeType));
  GetTransform().SetPosition(Engine::PlaceOnPath(_spline, _currentProgress));
  if (share < 1) return;
  // A listener may start the next one.
  _movement.reset();
  EndMovement();
}

void CameraPath::Look() {
  Vector3 point = GetPlace(*_target) + _targetOffset;
  if (_targetChange && _targetChange->Previous) {
    const TargetChange& change = *_targetChange;
    const float share = GetShare(GetNow() - change.Start, change.Duration);
    point = Lerp(GetPlace(*change.Previous) + change.PreviousOffset, point, Eased(share, change.Ease));
    if (share >= 1) _targetChange.reset();
  }
  GetTransform().LookAt(point);
}

// ---- around a target ----

Vector3 CameraRotateAround::GetCentre() const {
  return GetPlace(*Target) + TargetOffset;
}

std::pair<float, float> CameraRotateAround::GetDistanceAndAngle() const {
  const Vector3 way = GetCentre() - GetTransform().GetPosition();
  return {std::hypot(way.X, way.Z), Quaternion::LookAlong(way).GetEuler().Y};
}

void CameraRotateAround::StartRotateAround(float angularSpeed) {
  _isRotatingAround = true;
  Run(Orbit(angularSpeed));
}

Routine CameraRotateAround::Orbit(float angularSpeed) {
  const float distance = GetDistanceAndAngle().first;
  const float height = GetTransform().GetPosition().Y + TargetOffset.Y;
  float angle = GetDistanceAndAngle().second;
  float speed = 0;
  while (_isRotatingAround) {
    speed = std::min(speed + angularSpeed * GetFrameTime(), angularSpeed);
    angle += speed * GetFrameTime();
    const Vector3 centre = GetCentre();
    GetTransform().SetPosition(Vector3(centre.X, height, centre.Z) + GetBackwards(angle, distance));
    GetTransform().LookAt(centre);
    co_yield NextFrame{};
  }
}

void CameraRotateAround::StartRotateAroundWithFinalRotation() {
  const Vector3 place = GetTransform().GetPosition();
  const Vector3 forward = GetTransform().GetForward();
  std::tie(_distance, _initialAngle) = GetDistanceAndAngle();
  _initialY = place.Y - TargetOffset.Y;
  // A level look never reaches the height of the centre.
  const bool isLevel = std::abs(forward.Y) < 1e-4f;
  _initialTarget = place + forward * (isLevel ? _distance : std::abs((place.Y - GetCentre().Y) / forward.Y));
  Run(Spiral());
}

Routine CameraRotateAround::Spiral() {
  co_yield NextFrame{};
  for (float time = 0; time < TransitionTime; time += GetFrameTime()) {
    Move(time / TransitionTime);
    co_yield NextFrame{};
  }
  Move(1);
  EndAnimationCallback();
}

void CameraRotateAround::Move(float progress) {
  const float share = Eased(std::min(progress, 1.f), EaseType);
  const float angle = Engine::Lerp(_initialAngle, Loops * 360 + FinalYRotation, share);
  const float height = Engine::Lerp(_initialY, FinalY - TargetOffset.Y, share);
  GetTransform().SetPosition(GetCentre() +
                             GetBackwards(angle, Engine::Lerp(_distance, FinalDistance, share)) +
                             Vector3::Up() * height);
  GetTransform().LookAt(Lerp(_initialTarget, GetCentre(), share));
}

// ---- behind a character ----

namespace ThirdPerson {

bool CameraThirdPersonEffect::UpdateThirdPersonTransform(Engine::Transform& camera,
                                                         const SceneObject& character) {
  const float step = GetShare(GetFrameTime(), _isLeaving ? TransitionOutDuration : TransitionInDuration);
  _share = std::clamp(_share + (_isLeaving ? -step : step), 0.f, 1.f);
  const float blend = Eased(_share, _isLeaving ? TransitionOutEaseType : TransitionInEaseType);
  const TransformData objective = UpdateTransform(character);
  camera.SetPosition(Lerp(camera.GetPosition(), objective.Position, blend));
  camera.SetRotation(Lerp(camera.GetRotation(), objective.Rotation, blend));
  return _isLeaving && _share == 0;
}

CameraThirdPersonEffect::TransformData ForcedOffsetCameraThirdPersonEffect::UpdateTransform(
    const SceneObject& character) const {
  return {GetPlace(character) + Offset, Quaternion::LookAlong(LookAtOffset - Offset)};
}

void CameraThirdPerson::Init() {
  if (!Player) return;
  CenterCamera();
  _zoom = MaxZoom == MinZoom ? 0 : std::clamp((1 - MinZoom) / (MaxZoom - MinZoom), 0.f, 1.f);
  _rotation = GetTransform().GetRotation();
}

void CameraThirdPerson::CenterCamera() {
  GetTransform().SetPosition(GetPlace(*Player) + Offset);
}

void CameraThirdPerson::UnApplyCameraEffect() {
  if (_effect) _effect->SetIsLeaving(true);
}

void CameraThirdPerson::OnLateFrame() {
  UpdateZoom();
  if (!Player) return;
  const Vector3 goal = GetPlace(*Player) + Offset * Engine::Lerp(MinZoom, MaxZoom, _zoom);
  GetTransform().SetPosition(Lerp(goal, GetTransform().GetPosition(), Elasticity));
  GetTransform().SetRotation(_rotation);
  if (_effect && _effect->UpdateThirdPersonTransform(GetTransform(), *Player)) _effect.reset();
}

void CameraThirdPerson::UpdateZoom() {
  static constexpr float kLeastPixels = 1;
  const auto& touches = Engine::Input::Get().GetTouches();
  if (touches.size() != 2 ||
      std::ranges::count(touches, Engine::TouchPhase::Moved, &Engine::Touch::Phase) == 0)
    return;
  const auto before = [](const Engine::Touch& touch) {
    return touch.Position - Quarrow::Base::NormalizedDeltaPosition(touch);
  };
  const float spread = (touches[0].Position - touches[1].Position).GetLength();
  const float spreadBefore = (before(touches[0]) - before(touches[1])).GetLength();
  if (spread == 0 || spreadBefore == 0 || std::abs(spread - spreadBefore) < kLeastPixels) return;
  const float strength = Engine::Lerp(ZoomMultiplierNear, ZoomMultiplierFar, _zoom);
  _zoom = std::clamp(_zoom + strength * (spreadBefore / spread - 1), 0.f, 1.f);
}

}  // namespace ThirdPerson
}  // namespace KT::Common::Cameras

// ---- dragging the map ----

namespace KT {

void CameraPanEffect::Begin(State state, const Vector3& targetPos) {
  _state = state;
  _targetPos = targetPos;
  _controller = Quarrow::TileMap::Camera::CameraManager::GetEnabledCamera();
  SetIsEnabled(true);
}

void CameraPanEffect::OnFrame() {
  static constexpr float kStandstillSquared = 0.001f;
  if (_state == State::IDLE || !_controller) return SetIsEnabled(false);
  const Engine::Camera& camera = *Engine::Require(_controller->GetCamera());
  const Vector2 fromMiddle = camera.WorldToScreen(_targetPos).Flat() - camera.GetPixels().GetCenter();
  _controller->ApplyPan(-fromMiddle * (_state == State::PANNING ? _smoothSpeed : 1));

  const Vector3 place = camera.GetTransform().GetPosition();
  const Vector3 moved = place - std::exchange(_camPrevPos, place);
  if (_state == State::TRANSLATE || Dot(moved, moved) < kStandstillSquared) _state = State::IDLE;
}

}  // namespace KT
