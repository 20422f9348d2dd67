/*
 * Carries a point of the 3D scene over to the interface. Shares of the view link the two cameras:
 * the scene's camera turns the point into shares, and the interface's camera turns these into a
 * place. `FollowTarget` does this in each late frame and can hide its children while the point is
 * out of view.
 */
#include "engine/ui/layout/FollowTarget.h"

#include "engine/ui/UICamera.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<FollowTarget>("FollowTarget"); });

}  // namespace

bool PlaceOver(SceneObject& object, const Vector3& point, const Camera& scene, const Camera& interface,
               const Vector2& margin) {
  const Vector3 seen = scene.WorldToView(point);
  if (seen.Z <= 0) return false;
  Transform& transform = object.GetTransform();
  transform.SetPosition(interface.ViewToWorld({seen.X, seen.Y, 0}));
  const Vector3& local = transform.GetLocalPosition();
  // Puts the object back into its parent's plane, whatever depth the conversion gave.
  transform.SetLocalPosition({local.X, local.Y, 0});
  // A margin of 0.1 lets X run from -0.1 to 1.1.
  return seen.X > -margin.X && seen.X < 1 + margin.X && seen.Y > -margin.Y && seen.Y < 1 + margin.Y;
}

void FollowTarget::OnLateFrame() {
  const Camera* scene = Camera::GetMain();
  const UICamera* interface = UICamera::FindFor(*GetObject());
  if (!_target || !scene || !interface) return;
  const Vector3 point = _target->GetTransform().GetPosition() + _offset;
  _isInView = PlaceOver(*GetObject(), point, *scene, *interface->GetCamera());
  GetTransform().SetLocalPosition(GetTransform().GetLocalPosition() + Vector3(_shift));
  if (!_hidesOutside) return;
  for (SceneObject* child : GetObject()->GetChildren()) child->SetIsActive(_isInView);
}

}  // namespace Engine
