#include "game/map/sequences/Steps.h"

#include "engine/ui/text/Label.h"
#include "framework/core/text/Format.h"
#include "framework/map/camera/CameraManager.h"
#include "game/hud/CameraName.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/cameras/CameraMoves.h"
#include "game/services/ServiceLocator.h"

namespace KT::BuildMap::BuildmapAnimation::Animation {

using Quarrow::Utils::Format;

void AnimationWaiting::OnUpdate(float deltaTime) {
  _deltaTime += deltaTime;
  if (_deltaTime >= TimeWaiting) Complete();
}

void AnimationWaitFinishEvent::OnUpdate(float /*deltaTime*/) {
  if (!OnHaveFinishEvent()) return;
  FinishAnimation();
  CompleteIfAwaited();
}

void AnimationSingleAction::StartAnimation() {
  AnimationStep::StartAnimation();
  Complete();
}

void AnimationUpdateLabel::OnUpdate(float deltaTime) {
  _deltaTime += deltaTime;
  const bool isOver = _deltaTime > MaxTime;
  std::string number = Format("{0}", EndValue);
  if (!isOver) {
    const float value = std::lerp(StartValue, EndValue, MaxTime > 0 ? _deltaTime / MaxTime : 0);
    number = IsInteger ? std::to_string(static_cast<int>(std::floor(value))) : Format("{0:#.#}", value);
  }
  if (TextLabel) TextLabel->SetText(Format(TextValue, number, MaxValue));
  if (isOver) CompleteIfAwaited();
}

// ---- the camera ----

void AnimationFocusCamera::StartAnimation() {
  AnimationStep::StartAnimation();
  SetIsEnabled(true);
  if (FocusType != TypeFocus::ZOOM) return;
  const Callback<void()> arrived{this, &AnimationFocusCamera::FinishMovement};
  const auto buildings = ServiceLocator::GetBuildingManager();
  if (const auto* building = BuildingName.empty() ? nullptr : buildings->GetMapBuildingByName(BuildingName)) {
    Cameras::PanZoomToBuildingWithOffset(building, Offset, arrived, CameraZoom, TimeTransition);
  } else {
    Cameras::PanZoomToPointWithOffset(PositionTarget, Offset, arrived, CameraZoom, TimeTransition);
  }
}

void AnimationFocusCamera::FinishMovement() {
  if (NextEvent == TypeNextEvent::ANIMATION_DEPENDENCY_START_END) return Complete();
  FinishAnimationAfterCallback();
}

void AnimationFocusCamera::OnUpdate(float /*deltaTime*/) {
  if (FocusType != TypeFocus::FOLLOW_TARGET || !Target) return;
  const auto* controller =
      ServiceLocator::GetCameraManager()->GetCameraControllerByName(CameraName::CAMERA_PERSPECTIVE);
  Engine::Transform& camera = Engine::Require(controller)->GetTransform();
  // It slides in its own plane, and so keeps its distance.
  const Vector3 way = Target->GetTransform().GetPosition() + Offset - camera.GetPosition();
  const Vector3 slide =
      camera.GetRight() * Dot(way, camera.GetRight()) + camera.GetUp() * Dot(way, camera.GetUp());
  camera.SetPosition(camera.GetPosition() + slide * std::clamp(LerpFollow, 0.f, 1.f));
}

// ---- moves ----

void AnimationMove::AddParabolicMovement(const Vector3& start, const Vector3& end, float time, float height) {
  Use<ParabolicMovement>(start, end, time).Height = height;
}

void AnimationMove::AddCustomPathMovement(const Vector3& start, const Vector3& end, float time,
                                          std::vector<Ref<SceneObject>> path) {
  _waypointsLeft = path.size();
  const auto segments = static_cast<float>(path.size() + 1);
  Use<PathMovement>(start, end, time / segments).Path = std::move(path);
}

void AnimationMove::StartAnimation() {
  AnimationStep::StartAnimation();
  if (IsCameraFollow) {
    _follow = Make<AnimationFocusCamera>();
    _follow->FocusType = AnimationFocusCamera::TypeFocus::FOLLOW_TARGET;
    _follow->Target = Target;
    _follow->Offset = Offset;
    _follow->LerpFollow = LerpFollow;
    _follow->StartAnimation();
  }
  if (NextEvent == TypeNextEvent::ANIMATION_DEPENDENCY_START_BEGINNING) EnableDependencies(true);
}

void AnimationMove::OnUpdate(float deltaTime) {
  _deltaTime += deltaTime;
  if (CanMove()) {
    if (_follow) _follow->Update(deltaTime);
    _deltaTimeMovement += deltaTime;
    while (_waypointsLeft > 0 && _movement->NeedsResetTimeMovement(_deltaTimeMovement)) {
      _waypointsLeft--;
      _deltaTimeMovement -= _movement->TimeTransition;
      dynamic_cast<PathMovement&>(*_movement).IncrementPathId();
    }
    _movement->UpdateMovement(*Target, _deltaTimeMovement);
  }
  if (!IsOver()) return;
  CallbackFinishMovement();
  if (NextEvent != TypeNextEvent::ANIMATION_DEPENDENCY_START_BEGINNING) return CompleteIfAwaited();
  FinishAnimation();
  NextEvent = TypeNextEvent::NONE;
  SetIsEnabled(false);
}

void AnimationMoveUI::AddParabolicMovement(const Vector3& start, const Vector3& end, float time, float height,
                                           float scaleMax, const Vector3& scale) {
  auto& arc = Use<ParabolicMovementUI>(start, end, time);
  arc.Height = height;
  arc.ScaleMin = scale;
  arc.ScaleMax = scale * scaleMax;
}

void AnimationMoveUI::AddParabolicLateralMovement(const Vector3& start, const Vector3& end, float time,
                                                  float distance) {
  Use<ParabolicMovementLateralUI>(start, end, time).Distance = distance;
}

void AnimationMoveUI::OnUpdate(float deltaTime) {
  _deltaTime += deltaTime;
  if (CanMove()) _movement->UpdateMovement(*Target, _deltaTime);
  if (IsOver()) CompleteIfAwaited();
}

// ---- short ways ----

std::shared_ptr<AnimationStep> Steps::Wait(float seconds) {
  const auto step = Awaited<AnimationWaiting>();
  step->TimeWaiting = seconds;
  return step;
}

std::shared_ptr<AnimationStep> Steps::Do(Callback<void()> action) {
  const auto step = Awaited<AnimationSingleAction>();
  step->CallbackPrepare = std::move(action);
  return step;
}

std::shared_ptr<AnimationStep> Steps::DoAndWait(Callback<void()> action, float seconds) {
  const auto step = Do(std::move(action));
  step->NextEvent = AnimationStep::TypeNextEvent::TIME;
  step->TimeNextEvent = seconds;
  return step;
}

std::shared_ptr<AnimationStep> Steps::ZoomTo(const Vector3& position, const Vector3& offset, float zoom,
                                             float seconds) {
  const auto step = Awaited<AnimationFocusCamera>();
  step->FocusType = AnimationFocusCamera::TypeFocus::ZOOM;
  step->PositionTarget = position;
  step->Offset = offset;
  step->CameraZoom = zoom;
  step->TimeTransition = seconds;
  return step;
}

}  // namespace KT::BuildMap::BuildmapAnimation::Animation
