/*
 * Shares out a fixed pool of cameras among the screens. Adding or removing a screen, or displaying
 * another scene, runs RefreshCameras, which starts again at the bottom of the pool and walks the
 * screens in order, moving on to another camera only when one is needed. A placement remembers
 * which cameras its screen last got, as pointers into the pool, so the pool must not change once
 * screens are placed. Screens hidden by a change of scene are left out of the walk until they are
 * brought back.
 */
#include "framework/gui/control/UILayersController.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/render/Screen.h"
#include "engine/render/Surroundings.h"
#include "engine/scene/Layers.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/gui/control/UIViewController.h"

namespace Quarrow::GUIControl {

using namespace Engine;
using enum UILayersController::UICameraData::CameraType;

ENGINE_REGISTER([] {
  Register<UILayersController>("Quarrow.GUIControl.UILayersController");
  Register<UI3DContainer>("Quarrow.GUIControl.UI3DContainer");
  Register<UI3DCamera>("UI3DCamera");
});

namespace {

bool IsInWorld(const Canvas* canvas) {
  return canvas->GetMode() == CanvasMode::World;
}

void SetActive(const UILayersController::UICameraData& camera, bool isActive) {
  if (camera.Camera) camera.Camera->SetIsActive(isActive);
}

}  // namespace

void UI3DCamera::OnWake() {
  Camera& camera = *Require(Get<Camera>());
  camera.Drawing.Add({this, &UI3DCamera::OnPreRender});
  camera.Drawn.Add({this, &UI3DCamera::OnPostRender});
}

// The old setting is saved, so a world without fog gets none afterwards. There is room for one
// saved value, so each call must be followed by OnPostRender before the next.
void UI3DCamera::OnPreRender(Camera&) {
  _revertFogState = std::exchange(Surroundings::Get().HasFog, false);
}

void UI3DCamera::OnPostRender(Camera&) {
  Surroundings::Get().HasFog = _revertFogState;
}

// ---- the pool

void UILayersController::OnWake() {
  for (UICameraData& data : _cameras) {
    SetActive(data, false);
    data.Layer = Layers::Find(data.LayerName);
    if (data.Layer < 0) throw ArgumentError("There is no layer " + data.LayerName);
    Camera& camera = *Require(data.Camera->Get<Camera>());
    // Each camera sees its own layer alone and clears only the depth, so it draws over the picture
    // that cameras of lower depth have left, without being hidden by their geometry.
    camera.SetMask(Layers::MaskOf(data.Layer));
    camera.SetDepth(static_cast<float>(data.Depth));
    camera.SetClearMode(ClearMode::Depth);
    if (data.Type == GUI3D) data.Camera->GetOrAdd<UI3DCamera>();
  }
  RefreshCameras();
}

const UILayersController::UICameraData* UILayersController::GetCameraDataByLayer(int layer) const {
  const auto found = std::ranges::find(_cameras, layer, &UICameraData::Layer);
  return found == _cameras.end() ? nullptr : &*found;
}

void UILayersController::ResetCameras() {
  while (_usedCameras > 0) SetActive(_cameras[--_usedCameras], false);
  ActivateNextUILayer(GUI2D);
}

// A camera of another type is passed over: it counts as used but isn't switched on. With the pool
// 2D, 3D, 2D and one in use, asking for 2D skips the second, switches on the third and leaves the
// count at 3. If none of the type is left, the count ends at the pool's size, which makes the last
// camera the current one.
void UILayersController::ActivateNextUILayer(UICameraData::CameraType type) {
  while (_usedCameras < _cameras.size()) {
    const UICameraData& next = _cameras[_usedCameras++];
    if (next.Type == type) return SetActive(next, true);
  }
}

// After a reset the count is zero only for an empty pool, as ResetCameras takes at least one
// camera from any other.
const UILayersController::UICameraData& UILayersController::GetCurrentCamera() const {
  if (_usedCameras == 0) throw InvalidOperationError("The layers controller has no camera.");
  return _cameras[_usedCameras - 1];
}

// ---- screens

void UILayersController::Add(UIViewController& controller) {
  _controllers.push_back(&controller);
  RefreshCameras();
}

void UILayersController::Remove(UIViewController& controller) {
  std::erase(_controllers, Ref(&controller));
  // The containers go with the placement, so a screen that is added again has to bring them again.
  _placements.erase(&controller);
  RefreshCameras();
}

void UILayersController::Add3DContainer(UIViewController& controller, SceneObject& container) {
  Placement& placement = _placements[&controller];
  if (std::ranges::count(placement.Containers, Ref(&container)) == 0)
    placement.Containers.push_back(&container);
  // A screen that has a 3D camera passes it on without a refresh. Otherwise the first container
  // calls for one, since it may take a further camera and so move later screens up the pool.
  if (placement.Camera3D) return AssignCameraTo3DContainer(container, *placement.Camera3D);
  if (placement.Containers.size() == 1) RefreshCameras();
}

void UILayersController::Remove3DContainer(UIViewController& controller, SceneObject& container) {
  const auto found = _placements.find(&controller);
  if (found == _placements.end()) return;
  Placement& placement = found->second;
  if (std::erase(placement.Containers, Ref(&container)) == 0 || !placement.Containers.empty()) return;
  // Without this, the next container would go straight onto the old camera, which the refresh may
  // give to another screen.
  placement.Camera3D = nullptr;
  RefreshCameras();
}

// With the pool 2D, 3D, 2D, a first screen that has a container and no canvas in the world takes
// cameras 1 and 2. The second screen finds a 3D camera current and moves on to camera 3. Without
// the container both would share camera 1, and the canvas order alone would stack them.
void UILayersController::RefreshCameras() {
  ResetCameras();
  int order = 0;
  for (const Ref<UIViewController>& controller : _controllers) {
    if (!controller) continue;
    Placement& placement = _placements[controller.Get()];
    if (placement.WaitsForScene) continue;

    if (GetCurrentCamera().Type == GUI3D) ActivateNextUILayer(GUI2D);
    if (const UICameraData* camera = &GetCurrentCamera(); std::exchange(placement.UICamera, camera) != camera)
      AssignCameraToUICanvas(*controller->GetObject(), *camera, controller->IsWorldSpaceFullScreen());
    const std::vector<Canvas*> canvases = GetCanvasFromElement(*controller->GetObject());
    for (Canvas* canvas : canvases) canvas->SetOrder(order++);
    // A canvas in the world shares its camera with no later screen.
    if (std::ranges::any_of(canvases, IsInWorld)) ActivateNextUILayer(GUI2D);
    if (!placement.Containers.empty()) AssignCameraToContainers(*controller, placement);
  }
}

void UILayersController::AssignCameraToUICanvas(SceneObject& object, const UICameraData& camera,
                                                bool fillsView) {
  // While a scene ends, the cameras may go before the screens.
  if (!camera.Camera) return;
  for (Canvas* canvas : GetCanvasFromElement(object)) {
    if (fillsView && IsInWorld(canvas)) PlaceElementFullScreen(object, camera);
    canvas->SetCamera(camera.Camera->Get<Camera>());
    // The camera's mask holds only this layer, so the canvas must be on it to be drawn.
    canvas->GetObject()->SetLayer(camera.Layer);
  }
}

void UILayersController::AssignCameraToContainers(const UIViewController& controller, Placement& placement) {
  const std::vector<Canvas*> canvases = GetCanvasFromElement(*controller.GetObject());
  const bool sharesCamera = !canvases.empty() && IsInWorld(canvases[0]);
  if (!sharesCamera) ActivateNextUILayer(GUI3D);
  const UICameraData* camera = sharesCamera ? placement.UICamera : &GetCurrentCamera();
  // Containers added since the camera was given got their layer in Add3DContainer, so an unchanged
  // 3D camera leaves nothing to do. A camera shared with the canvases is assigned afresh each
  // time.
  if (std::exchange(placement.Camera3D, camera) == camera && !sharesCamera) return;
  for (const Ref<SceneObject>& container : placement.Containers) {
    if (container) AssignCameraTo3DContainer(*container, *camera);
  }
}

// ---- scenes

void UILayersController::DisplayScene(SceneObject* scene) {
  const int id = scene ? scene->GetId() : kBaseScene;
  if (id == _lastDisplayedScene) return;
  for (const Ref<UIViewController>& controller : _controllers) {
    if (!controller || _placements[controller.Get()].WaitsForScene) continue;
    _placements[controller.Get()].WaitsForScene = _lastDisplayedScene;
    SetCanvasEnabled(*controller, false);
  }
  RemoveOverlap(id);
  _lastDisplayedScene = id;
  RefreshCameras();
}

void UILayersController::RemoveOverlap(int scene) {
  for (const Ref<UIViewController>& controller : _controllers) {
    // An empty optional is unequal to any number, so visible screens are passed over as well.
    if (!controller || _placements[controller.Get()].WaitsForScene != scene) continue;
    _placements[controller.Get()].WaitsForScene.reset();
    SetCanvasEnabled(*controller, true);
  }
}

// ---- canvases

std::vector<Canvas*> UILayersController::GetCanvasFromElement(const SceneObject& object) {
  // The search stops at the first canvas of a branch, so one nested in another gets no camera or
  // order from here.
  if (Canvas* own = object.Get<Canvas>()) return {own};
  std::vector<Canvas*> canvases;
  for (const SceneObject* child : object.GetChildren())
    std::ranges::copy(GetCanvasFromElement(*child), std::back_inserter(canvases));
  return canvases;
}

Vector2 UILayersController::GetCanvasSize(const Canvas& canvas) {
  const CanvasRect* rect = canvas.Get<CanvasRect>();
  return rect ? rect->GetSize() : Screen::GetSize();
}

// A canvas 960 units wide on a screen of 1920 pixels gives 0.5. One without a CanvasRect counts as
// large as the screen and gives 1.
Vector2 UILayersController::GetCanvasScale(const Canvas& canvas) {
  const Vector2 size = GetCanvasSize(canvas);
  return {size.X / Screen::GetSize().X, size.Y / Screen::GetSize().Y};
}

void UILayersController::SetCanvasEnabled(const UIViewController& controller, bool isEnabled) {
  for (Canvas* canvas : GetCanvasFromElement(*controller.GetObject())) canvas->SetIsEnabled(isEnabled);
}

void UILayersController::PlaceElementFullScreen(SceneObject& object, const UICameraData& data) {
  const Camera& camera = *Require(data.Camera->Get<Camera>());
  const auto depth = static_cast<float>(data.Depth);
  // In perspective this is half the height of the view.
  const float height = camera.GetProjection() == Projection::Orthographic
                           ? 2 * camera.GetOrthographicSize()
                           : depth * std::tan(camera.GetFieldOfView() / 2 * std::numbers::pi_v<float> / 180);
  const float width = height * Screen::GetSize().X / Screen::GetSize().Y;

  Transform& transform = object.GetTransform();
  const Vector2 size = Require(object.Get<CanvasRect>())->GetSize();
  const Vector3 scale = transform.GetLocalScale();
  transform.SetPosition({0, 0, depth});
  // With an orthographic size of 5 on a 1920 by 1080 screen, the height is 10 and the width about
  // 17.78, so a canvas of 1920 by 1080 units gets about 0.00926 in X and Y. Z changes by the same
  // factor as X. The canvas size and the old X scale are divisors and must not be zero.
  transform.SetLocalScale({width / size.X, height / size.Y, scale.Z * width / (scale.X * size.X)});
}

// An inactive child is skipped with all that lies below it, but the object passed in gets the
// layer in either case.
void UILayersController::SetLayerRecursively(SceneObject& object, int layer) {
  object.SetLayer(layer);
  for (SceneObject* child : object.GetChildren()) {
    if (child->IsActive()) SetLayerRecursively(*child, layer);
  }
}

}  // namespace Quarrow::GUIControl
