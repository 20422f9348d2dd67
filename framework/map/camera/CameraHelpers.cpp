/*
 * Three independent components, each driven by its own OnFrame. One shakes the enabled camera by
 * stepping through a few states, one turns the position of the first touch into pausing or
 * resuming a manager's cameras, and one places itself at an offset from a target after a short
 * delay.
 */
#include "framework/map/camera/CameraHelpers.h"

#include "engine/scene/World.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/map/tilemap/BuildingEvents.h"
#include "framework/map/touch/MultiTouchInput.h"

namespace Quarrow::TileMap::Camera {
namespace {

const Engine::Time& GetTime() {
  return Engine::World::Get().GetTime();
}

ENGINE_REGISTER([] {
  Engine::Register<CameraEffectsController>("Quarrow.TileMap.Camera.CameraEffectsController");
  Engine::Register<CameraPauseController>("Quarrow.TileMap.Camera.CameraPauseController");
  Engine::Register<CameraFollowTarget>("Quarrow.TileMap.Camera.CameraFollowTarget");
});

}  // namespace

void CameraEffectsController::OnStart() {
  if (!EventDispatcher) return;
  AddListener<BuildingSelectedEvent>(*EventDispatcher, {this, [this](const BuildingSelectedEvent& e) {
                                                          if (e.restoredPosition) Rumble();
                                                        }});
}

void CameraEffectsController::Rumble() {
  _rumbleStartTime = GetTime().GetSinceSceneLoad();
  // Each offset is added to this position and not to the last one, so the shifts don't pile up,
  // and the end of the shake can return to it exactly.
  _cameraOrPos = Engine::Require(CameraManager::GetEnabledCamera())->GetTransform().GetPosition();
  _state = State::RUMBLE_FORWARD;
}

void CameraEffectsController::OnFrame() {
  const ICameraController* camera = CameraManager::GetEnabledCamera();
  if (_state == State::IDLE || !camera) return;
  if (_state == State::RUMBLE_RESTORE) {
    _state = State::IDLE;
    return camera->GetTransform().SetPosition(_cameraOrPos);
  }
  const bool isForward = _state == State::RUMBLE_FORWARD;
  // Checked only before a forward step, so a back step is always carried out first. The camera
  // returns to its place one frame after this test succeeds.
  if (isForward && GetTime().GetSinceSceneLoad() - _rumbleStartTime > _rumbleDuration) {
    _state = State::RUMBLE_RESTORE;
    return;
  }
  const auto draw = [this] { return Utils::RandomUtils::Range(-_rumbleFactor, _rumbleFactor); };
  const Engine::Vector3 offset(draw(), draw(), 0);
  camera->GetTransform().SetPosition(_cameraOrPos + (isForward ? offset : -offset));
  _state = isForward ? State::RUMBLE_BACK : State::RUMBLE_FORWARD;
}

void CameraPauseController::OnFrame() {
  const auto& touches = Touches::MultiTouchInput::GetTouches();
  // Without touches this is false, so lifting the last finger resumes the cameras.
  const bool pause = !touches.empty() && TouchEnabled && !TouchEnabled(touches.front().position);
  // Stores the new answer and compares the old one, so the manager is called only when the answer
  // changes.
  if (std::exchange(_wasPaused, pause) == pause) return;
  if (!Manager) Manager = Get<CameraManager>();
  Manager->PauseAllCameras(pause);
}

void CameraFollowTarget::OnFrame() {
  constexpr float kDelay = 0.5f;
  // The frame that completes the delay doesn't move anything yet: with frames of 0.25 s, two fill
  // the wait and the third is the first to set the position.
  if (_waited < kDelay) {
    _waited += GetTime().GetDelta();
  } else if (Target) {
    GetTransform().SetPosition(Target->GetTransform().GetPosition() + Distance);
  }
}

}  // namespace Quarrow::TileMap::Camera
