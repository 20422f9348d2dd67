#include "game/map/cameras/CameraMoves.h"

#include <algorithm>

#include "engine/render/Screen.h"
#include "framework/map/camera/CameraManager.h"
#include "framework/map/camera/PanZoomRotationCameraController.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingPresenter.h"
#include "game/map/cameras/CameraIntro.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::Cameras {
namespace {

/// The share of the remaining way that a follow takes in each frame.
constexpr float kFollowStep = 0.05f;

/// A building that is seen below this height would be covered, as a share of the screen's.
constexpr float kTopOfButtons = 0.42f;
constexpr float kLiftSeconds = 0.3f;

const BuildingPresenter* FindView(const BuildingController* building) {
  return building ? building->GetBuildingPresenter() : nullptr;
}

ENGINE_REGISTER([] { Engine::Register<CameraIntro>("KT.BuildMap.Cameras.CameraIntro"); });

}  // namespace

// ---- glides ----

PanZoomRotationCameraTransition* PanZoomRotationCameraTransition::Create(
    const Vector3& targetPosition, float finalZoomFactor, float duration,
    PanZoomRotationCameraController* cameraController, EaseType easeType,
    Callback<void()> endTransitionCallback) {
  if (!cameraController) return nullptr;
  auto* glide = cameraController->GetObject()->Add<PanZoomRotationCameraTransition>();
  glide->_cameraController = cameraController;
  glide->_finalZoomFactor = std::max(finalZoomFactor, cameraController->Settings.GetMaxZoom());
  glide->_targetPosition = cameraController->GetAllowedPosition(targetPosition, glide->_finalZoomFactor);
  glide->_duration = duration;
  glide->_easeType = easeType;
  glide->_endTransitionCallback = std::move(endTransitionCallback);
  return glide;
}

void PanZoomRotationCameraTransition::StartTransition() {
  for (auto* other : GetObject()->GetAll<PanZoomRotationCameraTransition>()) {
    if (other != this && other->_inTransition && !other->_endTransitionCallback) Engine::Destroy(other);
  }
  _cameraController->Pause(true);
  _inTransition = true;
  _elapsedTime = 0;
  _startPosition = GetTransform().GetPosition();
  _startZoomFactor = _cameraController->GetCamera()->GetFieldOfView();
}

void PanZoomRotationCameraTransition::OnFrame() {
  if (!_inTransition) return;
  _elapsedTime = std::min(_elapsedTime + GetFrameTime(), _duration);
  const float share = _duration > 0 ? Quarrow::Animation::EasingCurves::applyEasingCurve(
                                          0, 1, _elapsedTime / _duration, _easeType)
                                    : 1;
  GetTransform().SetPosition(Engine::Lerp(_startPosition, _targetPosition, std::clamp(share, 0.f, 1.f)));
  SetZoomByFov(*_cameraController, Engine::Lerp(_startZoomFactor, _finalZoomFactor, share));
  if (_elapsedTime >= _duration) EndTransition();
}

void PanZoomRotationCameraTransition::CancelTransition() {
  if (std::exchange(_inTransition, false)) _cameraController->Pause(false);
}

void PanZoomRotationCameraTransition::EndTransition() {
  _inTransition = false;
  _cameraController->Pause(false);
  std::exchange(_endTransitionCallback, {})();
  Engine::Destroy(this);
}

// ---- following ----

PanZoomRotationCameraFollow* PanZoomRotationCameraFollow::Create(
    SceneObject& target, const Vector3& targetOffset, float zoomFactor,
    PanZoomRotationCameraController& cameraController) {
  auto* follow = cameraController.GetObject()->Add<PanZoomRotationCameraFollow>();
  follow->_cameraController = &cameraController;
  follow->_target = &target;
  follow->_targetOffset = targetOffset;
  follow->_zoomFactor = zoomFactor;
  return follow;
}

void PanZoomRotationCameraFollow::StartFollowing() {
  _cameraController->SetIsEnabled(false);
  _isFollowing = true;
}

void PanZoomRotationCameraFollow::StopFollowing() {
  if (std::exchange(_isFollowing, false)) _cameraController->SetIsEnabled(true);
}

void PanZoomRotationCameraFollow::OnFrame() {
  if (!_isFollowing || !_target) return;
  _cameraController->ForceZoom(Engine::Lerp(_cameraController->GetAccumZoom(), _zoomFactor, kFollowStep));
  const Vector3 goal =
      _cameraController->GetAllowedPosition(_target->GetTransform().GetPosition() + _targetOffset,
                                            _cameraController->GetCamera()->GetFieldOfView());
  GetTransform().SetPosition(Engine::Lerp(GetTransform().GetPosition(), goal, kFollowStep));
}

inline namespace PanZoomRotationCameraTransitionTileMapExtension {

PanZoomRotationCameraController* GetMapCamera() {
  const Engine::Camera* camera = CameraManager::GetCurrentCamera();
  return camera ? camera->Get<PanZoomRotationCameraController>() : nullptr;
}

Vector3 GetFinalCameraPosition(const Vector3& targetPos, const Engine::Camera& camera) {
  const Engine::Ray back{targetPos, -camera.GetTransform().GetForward()};
  const std::optional<float> distance =
      Engine::Plane{.Point = camera.GetTransform().GetPosition()}.Cast(back);
  return distance ? back.At(*distance) : Vector3();
}

PanZoomRotationCameraTransition* PanZoomToPointWithOffset(const Vector3& position, const Vector3& offset,
                                                          Callback<void()> endTransitionCallback, float zoom,
                                                          float duration) {
  PanZoomRotationCameraController* controller = GetMapCamera();
  if (!controller) {
    endTransitionCallback();
    return nullptr;
  }
  auto* glide = PanZoomRotationCameraTransition::Create(
      GetFinalCameraPosition(position, *controller->GetCamera()) + offset, zoom, duration, controller,
      EaseType::easeInOutQuad, std::move(endTransitionCallback));
  glide->StartTransition();
  return glide;
}

PanZoomRotationCameraTransition* PanZoomToBuildingWithOffset(const BuildingController* buildingController,
                                                             const Vector3& offset,
                                                             Callback<void()> endTransitionCallback,
                                                             float zoom, float duration) {
  const BuildingPresenter* view = FindView(buildingController);
  if (!view) {
    endTransitionCallback();
    return nullptr;
  }
  return PanZoomToPointWithOffset(view->GetTransform().GetPosition(), offset,
                                  std::move(endTransitionCallback), zoom, duration);
}

PanZoomRotationCameraTransition* PanZoomToBuilding(const BuildingController* buildingController,
                                                   Callback<void()> endTransitionCallback, float zoom,
                                                   float duration) {
  return PanZoomToBuildingWithOffset(buildingController, {}, std::move(endTransitionCallback), zoom,
                                     duration);
}

void LiftAboveButtons(const BuildingController& building) {
  using enum PanZoomRotationCameraController::CameraState;
  const BuildingPresenter* view = FindView(&building);
  PanZoomRotationCameraController* controller = GetMapCamera();
  if (!view || !controller || controller->GetState() == PAUSE_TOUCHING) return;
  const Engine::Camera& camera = *controller->GetCamera();
  const Vector3 seen = camera.WorldToScreen(view->GetTransform().GetPosition());
  const float height = Engine::Screen::GetSize().Y;
  if (seen.Y >= kTopOfButtons * height) return;
  const Vector3 move = controller->GetWorldPosFromScreenPos({seen.X, seen.Y}) -
                       controller->GetWorldPosFromScreenPos({seen.X, height / 2});
  PanZoomRotationCameraTransition::Create(controller->GetTransform().GetPosition() + move,
                                          camera.GetFieldOfView(), kLiftSeconds, controller,
                                          EaseType::easeInOutQuad, {})
      ->StartTransition();
}

void CenterCameraInBuilding(const BuildingController* buildingController, float zoom) {
  const BuildingPresenter* view = FindView(buildingController);
  PanZoomRotationCameraController* controller = GetMapCamera();
  if (!view || !controller) return;
  CenterCameraOnPosition(controller,
                         GetFinalCameraPosition(view->GetColliderCenterPosition(), *controller->GetCamera()));
  controller->ForceZoom(zoom);
}

PanZoomRotationCameraFollow* FollowGO(SceneObject* go, float zoom, const Vector3& offset) {
  PanZoomRotationCameraController* controller = GetMapCamera();
  if (!go || !controller) return nullptr;
  const Vector3 place = go->GetTransform().GetPosition();
  return PanZoomRotationCameraFollow::Create(
      *go, GetFinalCameraPosition(place, *controller->GetCamera()) - place + offset, zoom, *controller);
}

void CenterCameraOnPosition(PanZoomRotationCameraController* controller, const Vector3& targetPosition) {
  if (controller) controller->GetTransform().SetPosition(targetPosition);
}

void SetZoomByFov(PanZoomRotationCameraController& controller, float fov) {
  controller.GetCamera()->SetFieldOfView(fov);
}

}  // namespace PanZoomRotationCameraTransitionTileMapExtension
}  // namespace KT::BuildMap::Cameras
