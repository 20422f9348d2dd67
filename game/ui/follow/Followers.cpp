/*
 * Keeps interface objects over things in the world, and models of the world at places in the
 * interface. Followers share one path: a world camera turns the target's position into a point of
 * the view, that point decides whether they show, and PlaceAt turns it into a position through the
 * interface camera. The map's follower adds scaling by zoom and can let go of its target, while
 * the battle's has a ceiling and whole coordinates. UI3dElement goes from a flat camera to a deep
 * one instead.
 */
#include "engine/scene/World.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/widgets/Area.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/follow/UI3dElement.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/motion/Curves.h"
#include "game/ui/root/GUIController.h"

namespace KT {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<UIFollowTarget>("KT.UIFollowTarget");
  Engine::Register<UIFollowTargetRadaZEzora>("KT.UIFollowTargetRadaZEzora");
  Engine::Register<Utils::UI3dElement>("KT.Utils.UI3dElement");
});

/// How high the battle's followers go, as a share of the screen. Large flyers reach further in the last lane.
constexpr float kBelowCastleBars = 0.86f;

Engine::Camera* FindInterfaceCamera() {
  // The GUI controller's camera comes first; otherwise the first UICamera found serves, and null
  // means there is neither.
  if (const auto gui = ServiceLocator::GetGUIController(); gui && gui->GetCamera2D())
    return gui->GetCamera2D();
  const auto* first = Engine::Find<Engine::UICamera>();
  return first ? first->GetCamera() : nullptr;
}

}  // namespace

void WorldFollower::OnEnable() {
  UpdatePosition();
  // Somebody else may have switched the children on.
  if (_disableIfInvisible) SetVisible(_isVisible);
}

// Switches the children and not the object itself, which must go on getting frames to notice when
// its target returns.
void WorldFollower::SetVisible(bool val) {
  _isVisible = val;
  for (SceneObject* child : GetObject()->GetChildren()) child->SetIsActive(val);
  if (auto* area = Get<Engine::Area>()) area->SetAlpha(val ? 1 : 0);
}

// Acts only on a change, so children that others have switched stay so until OnEnable or the next
// change.
void WorldFollower::ShowOnlyIf(bool isVisible) {
  if (_disableIfInvisible && isVisible != _isVisible) SetVisible(isVisible);
}

Vector3 WorldFollower::Project(const Engine::Camera& camera) const {
  return camera.WorldToView(_target->GetTransform().GetPosition() + _offset);
}

// The view runs from 0 to 1 with its middle at 0.5, and Z above 0 lies in front of the camera. The
// size widens the edges: with 0.1, X may lie between -0.1 and 1.1.
bool WorldFollower::IsOnScreen(const Vector3& viewPoint) const {
  return viewPoint.Z > 0 && std::abs(viewPoint.X - 0.5f) < 0.5f + _size.X &&
         std::abs(viewPoint.Y - 0.5f) < 0.5f + _size.Y;
}

bool WorldFollower::PlaceAt(const Vector3& viewPoint, float offsetFactor) {
  if (!_camera2D) _camera2D = FindInterfaceCamera();
  if (!_camera2D) return false;
  Engine::Transform& place = GetTransform();
  place.SetPosition(_camera2D->ViewToWorld(viewPoint.Flat()));
  // The flat offset is added in local units after the projection: 40 with a factor of 0.5 moves
  // the object by 20.
  place.SetLocalPosition((place.GetLocalPosition() + _offset2D * offsetFactor).Flat());
  return true;
}

// ---- on the map ----

void UIFollowTarget::OnLateFrame() {
  // The size comes first because UpdatePosition scales the flat offset by the factor set there.
  UpdateSize();
  UpdatePosition();
}

void UIFollowTarget::UpdatePosition() {
  const Service<IMapCameras> cameras;
  const Engine::Camera* camera = cameras ? cameras->GetCurrentCamera() : Engine::Camera::GetMain();
  if (!_target || !camera) return;
  const Vector3 point = Project(*camera);
  ShowOnlyIf(IsOnScreen(point));
  // Off the screen the object keeps its last place and doesn't count as placed.
  if (!IsOnScreen(point) || !PlaceAt(point, _sizeFactor)) return;
  _hasBeenPlaced = true;
  // A postponed release happens here, after the first placement. Without a target later calls
  // return early, and the object stays put.
  if (std::exchange(_letsGo, false)) _target = nullptr;
}

// If it has been placed, the target goes at once; if not, it is kept until UpdatePosition has
// placed the object once.
void UIFollowTarget::RemoveTargetAfterVisible() {
  _letsGo = !_hasBeenPlaced;
  if (_hasBeenPlaced) _target = nullptr;
}

void UIFollowTarget::UpdateSize() {
  const Service<IMapCameras> cameras;
  if (!_adaptSizeToCameraZoom || !cameras) return;
  const std::optional<float> zoom = cameras->GetZoomShare();
  if (!zoom) return GetTransform().SetLocalScale({});
  // A share of 0 gives the factor for maximum zoom, 1 that for minimum. The curve does most of its
  // change early: halfway it has reached about 0.97, so between factors 1 and 0.5 the result is
  // already near 0.52.
  _sizeFactor = LerpClamped(_maxZoomSizeFactor, _minZoomSizeFactor,
                            EasingCurves::applyEasingCurve(0, 1, *zoom, EasingCurves::EaseType::easeOutExpo));
  GetTransform().SetLocalScale(Vector3::One() * _sizeFactor);
}

// ---- in battle ----

void UIFollowTargetRadaZEzora::OnEnable() {
  WorldFollower::OnEnable();
  // The base class restores the children only when hiding is on, so here they are switched on for
  // the other case.
  if (!_disableIfInvisible) SetVisible(true);
}

void UIFollowTargetRadaZEzora::UpdatePosition() {
  if (!_targetCamera || !_targetCamera->IsRunning()) _targetCamera = Engine::Camera::GetMain();
  if (!_target || !_targetCamera) return ShowOnlyIf(false);
  Vector3 point = Project(*_targetCamera);
  // Tested before the height is capped. Afterwards a target at 1.5, far above the screen, would
  // have become 0.86 and passed as visible.
  ShowOnlyIf(IsOnScreen(point) && _target->IsActive());
  point.Y = std::min(point.Y, kBelowCastleBars);
  if (!PlaceAt(point, 1)) return;
  const Vector3& position = GetTransform().GetLocalPosition();
  // Rounded last, since the projection and the offset can both leave fractions: 10.6 becomes 11.
  GetTransform().SetLocalPosition({std::nearbyint(position.X), std::nearbyint(position.Y), 0});
}

// ---- models in the interface ----

Engine::Camera* Utils::UI3dElement::GetCameraByCullingMask(unsigned cullingMask) {
  const std::vector<Engine::Camera*> cameras = Engine::Camera::GetAll();
  // The whole mask must be equal; a camera that shares only some of the layers isn't taken.
  const auto found = std::ranges::find(cameras, cullingMask, &Engine::Camera::GetMask);
  return found == cameras.end() ? nullptr : *found;
}

Vector3 Utils::UI3dElement::GetDefaultLocalScale() {
  // Cancels the scale of the interface's root, read from X alone: a root at 0.0025 gives 400 on
  // each axis.
  return Vector3::One() / Engine::Require(Engine::Find<Engine::UIRoot>())->GetTransform().GetLocalScale().X;
}

// Moves only the first child, and only its position, so the model keeps its own rotation and
// scale.
void Utils::UI3dElement::OnLateFrame() {
  SceneObject* model = GetObject()->GetFirstChild();
  const UICamerasController* cameras = UICamerasController::GetInstance();
  if (!model || !cameras) return;
  const Engine::Camera& flat = *Engine::Require(cameras->GetCamera(_camera2dLayer));
  const Engine::Camera& deep = *Engine::Require(cameras->GetCamera(_camera3dLayer));
  const Vector3 point = flat.WorldToView(GetTransform().GetPosition());
  const Engine::Rect& from = flat.GetViewport();
  const Engine::Rect& to = deep.GetViewport();
  model->GetTransform().SetPosition(deep.ViewToWorld(
      {point.X * from.Width / to.Width - to.X, point.Y * from.Height / to.Height - to.Y, _desiredZ}));
}

}  // namespace KT
