/*
 * Keeps a list of the camera controllers in a scene, switches between them by name and blends from
 * one to another. Which controller is enabled, and which was before it, is held by the world and
 * not by a manager, so the static getters need no instance. A blend selects the transition camera
 * and OnFrame steps it; at its end the target is selected and then the callback runs. Changes of
 * the enabled controller go through SetEnabledCamera, which also raises the event.
 */
#include "framework/map/camera/CameraManager.h"

#include "engine/render/Surroundings.h"
#include "engine/scene/World.h"
#include "framework/core/Log.h"

namespace Quarrow::TileMap::Camera {
namespace {

using Engine::Ref;

// One instance serves the whole world, so all managers in it read and change the same enabled
// camera.
struct Shared {
  static Shared& Get() { return Engine::World::Get().GetPart<Shared>(); }
  explicit Shared(Engine::World&) {}

  Ref<ICameraController> Enabled;
  Ref<ICameraController> Previous;
  Engine::Event<ICameraController&, ICameraController&> Changed;
};

ENGINE_REGISTER([] {
  Engine::Register<CameraManager>("Quarrow.TileMap.Camera.CameraManager");
  Engine::Register<CameraTransition>("Quarrow.TileMap.Camera.CameraTransition");
});

}  // namespace

void CameraTransition::CreateTransition(Engine::Camera& from, Engine::Camera& to, float iTime, EaseType ease,
                                        Engine::Callback<void()> endTransitionCallback) {
  // Returns before anything is stored, so a blend that is already set up stays as it is and the
  // new callback is dropped.
  if (&from == &to)
    return LOG_E("Camera From and Camera To are the same, so there is no possible transition");
  _fromCamera = &from;
  _toCamera = &to;
  _endTransitionCallback = std::move(endTransitionCallback);
  GetObject()->SetIsActive(true);
  // Takes over the view of the source at once, so the transition camera doesn't show an old view
  // before its first step.
  CameraSetup::Of(from).ApplyTo(*Engine::Require(GetCamera()));
  // The mask is no part of a CameraSetup and isn't mixed: what the target shows is shown from the
  // start of the blend.
  GetCamera()->SetMask(to.GetMask());
  _blend.Start(iTime, ease);
}

bool CameraTransition::Lerp() {
  // If the source camera is gone midway, this gives false like a finished blend, so OnFrame goes
  // straight to the target and still calls back.
  return _fromCamera && _toCamera &&
         _blend.Step(*GetCamera(), CameraSetup::Of(*_fromCamera), CameraSetup::Of(*_toCamera));
}

// ---- the enabled camera ----

ICameraController* CameraManager::GetEnabledCamera() {
  return Shared::Get().Enabled.Get();
}

ICameraController* CameraManager::GetPreviousCamera() {
  return Shared::Get().Previous.Get();
}

Engine::Camera* CameraManager::GetCurrentCamera() {
  const ICameraController* enabled = GetEnabledCamera();
  Engine::Camera* camera = enabled ? enabled->GetCamera() : nullptr;
  // Also reached when a controller is enabled but has no camera.
  return camera ? camera : Engine::Camera::GetMain();
}

Engine::Event<ICameraController&, ICameraController&>& CameraManager::CameraChanged() {
  return Shared::Get().Changed;
}

void CameraManager::SetEnabledCamera(ICameraController& controller) {
  Shared& shared = Shared::Get();
  ICameraController* previous = shared.Enabled.Get();
  if (previous == &controller) return;
  // Skips the transition camera. In a blend from A to B, A is stored when the transition camera
  // takes over, and the later switch to B leaves it there.
  if (!previous || previous != _cameraTransition.Get()) shared.Previous = previous;
  shared.Enabled = &controller;
  // Raised after both fields are set, so a listener that asks for the enabled camera gets the new
  // one.
  if (previous) shared.Changed(*previous, controller);
}

// ---- the scene's cameras ----

void CameraManager::OnWake() {
  // The list has to be filled first, since both switching off and the lookup by name go through
  // it.
  RegisterCameraControllers();
  EnableAllCameraControllers(false);
  SelectEnabledCameraByName(_startCamera);
}

void CameraManager::RegisterCameraControllers() {
  _camControllers.clear();
  for (ICameraController* controller : Engine::FindAll<ICameraController>()) AddController(*controller);
  _cameraTransition = Engine::Find<CameraTransition>();
  if (!_cameraTransition) LOG_E("There is no Camera with CameraTransition Script");
}

ICameraController* CameraManager::GetCameraControllerByName(std::string_view name) const {
  for (const Ref<ICameraController>& controller : _camControllers) {
    if (controller && controller->GetControllerName() == name) return controller.Get();
  }
  return nullptr;
}

void CameraManager::AddController(ICameraController& camController) {
  const std::string& name = camController.GetControllerName();
  // The lookup returns the first match, so a second controller of the same name could never be
  // reached. It is refused, and the first one stays.
  if (GetCameraControllerByName(name))
    return LOG_E("CameraManager: Controller: " + name + " is already inserted");
  _camControllers.emplace_back(&camController);
}

void CameraManager::RemoveController(const ICameraController& camController) {
  const std::string& name = camController.GetControllerName();
  const Ref<ICameraController> listed = GetCameraControllerByName(name);
  if (!listed) return LOG_E("CameraManager: Controller: " + name + " was NOT inserted");
  std::erase(_camControllers, listed);
}

void CameraManager::EnableAllCameraControllers(bool enabled) {
  // Loops over a copy, so that a controller which is added or removed from within Enable can't
  // invalidate the iteration.
  for (const Ref<ICameraController>& controller : std::vector(_camControllers)) {
    if (controller) controller->Enable(enabled);
  }
}

void CameraManager::PauseAllCameras(bool paused) {
  for (const Ref<ICameraController>& controller : std::vector(_camControllers)) {
    if (controller) controller->Pause(paused);
  }
}

void CameraManager::SelectEnabledCameraByName(std::string_view name, bool forced) {
  const ICameraController* controller = GetCameraControllerByName(name);
  // Leaves before anything is switched off, so an unknown name keeps the present camera running.
  if (!controller || (controller == GetEnabledCamera() && !forced)) return;
  EnableAllCameraControllers(false);
  // `forced` has to be passed on: without it the call would return early for the camera that
  // counts as enabled, and that would stay off after the line above.
  EnableCameraControllerByName(name, true, forced);
}

void CameraManager::EnableCameraControllerByName(std::string_view name, bool enabled, bool force) {
  ICameraController* controller = GetCameraControllerByName(name);
  if (!controller || (controller == GetEnabledCamera() && !force)) return;
  controller->Enable(enabled);
  SetEnabledCamera(*controller);
}

void CameraManager::SelectDisabledCameraByName(std::string_view name) {
  // While no camera counts as enabled, any listed name is let through.
  if (!GetEnabledCamera() || GetEnabledCamera()->GetControllerName() == name) DisableCameraByName(name);
}

void CameraManager::DisableCameraByName(std::string_view name) {
  ICameraController* controller = GetCameraControllerByName(name);
  if (!controller) return;
  if (ICameraController* enabled = GetEnabledCamera()) {
    // The pause is lifted before switching off, so that it doesn't outlast this and hold the
    // camera when it is enabled again.
    enabled->Pause(false);
    enabled->Enable(false);
  }
  controller->Enable(false);
}

// ---- blends ----

void CameraManager::CreateTransition(std::string_view from, std::string_view to, float iTime,
                                     EaseType easeType, Engine::Callback<void()> callback) {
  const ICameraController* start = GetCameraControllerByName(from);
  ICameraController* target = GetCameraControllerByName(to);
  // Checked before the target is stored, so a refused request leaves a running blend and its
  // target alone. The callback of the refused one is never run.
  if (!_cameraTransition || !start || !target || start == target) return;
  _toCameraController = target;
  // The transition camera must be listed under this name. Otherwise the selection does nothing,
  // and OnFrame doesn't take the blend for a running one.
  SelectEnabledCameraByName(CAMERA_TRANSITION);
  _cameraTransition->CreateTransition(*Engine::Require(start->GetCamera()),
                                      *Engine::Require(target->GetCamera()), iTime, easeType,
                                      std::move(callback));
}

void CameraManager::CreateTransition(std::string_view to, float iTime, EaseType easeType,
                                     Engine::Callback<void()> callback) {
  // The name of the camera's object is used to look up a controller, so nothing starts unless a
  // listed controller has that same name.
  if (const Engine::Camera* current = GetCurrentCamera())
    CreateTransition(current->GetObject()->GetName(), to, iTime, easeType, std::move(callback));
}

void CameraManager::OnFrame() {
  // Becomes false as soon as another camera is selected, which is how a blend is abandoned.
  const bool isBlending = _toCameraController && GetEnabledCamera() == _cameraTransition.Get();
  if (isBlending && !_cameraTransition->Lerp()) {
    // Comes before the callback, which therefore finds the target enabled and may start the next
    // blend itself.
    SelectEnabledCameraByName(_toCameraController->GetControllerName());
    _cameraTransition->OnEndTransition();
  }
  UploadShaderParam();
}

void CameraManager::UploadShaderParam() {
  static const Engine::MaterialProperty property("_CamOrthographicSize");
  const Engine::Camera* camera = GetEnabledCamera() ? GetEnabledCamera()->GetCamera() : nullptr;
  // Sent in each frame, since the size can change during a blend. Without an enabled camera the
  // shaders get the default of 3.
  Engine::Surroundings::Get().SetFloat(property, camera ? camera->GetOrthographicSize() : kDefaultOrhoSize);
}

}  // namespace Quarrow::TileMap::Camera
