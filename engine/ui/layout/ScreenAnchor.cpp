/*
 * Puts an object at a point of a camera's view, given as a side plus an offset in shares. The
 * setters, enabling and each change of the screen's size all end in `Place`, which works x and y
 * out from the fields, so repeated calls don't add up.
 */
#include "engine/ui/layout/ScreenAnchor.h"

#include "engine/render/Screen.h"
#include "engine/ui/UICamera.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<ScreenAnchor>("ScreenAnchor"); });

}  // namespace

void ScreenAnchor::SetSide(Pivot side) {
  _side = side;
  Place();
}

void ScreenAnchor::SetRelativeOffset(const Vector2& offset) {
  _relativeOffset = offset;
  Place();
}

void ScreenAnchor::SetOffset(const Vector2& offset) {
  _offset = offset;
  Place();
}

void ScreenAnchor::SetCamera(Camera* camera) {
  _camera = camera;
  Place();
}

void ScreenAnchor::OnEnable() {
  // Once, however often it is enabled.
  Screen::Resized().Remove({this, &ScreenAnchor::Place});
  Screen::Resized().Add({this, &ScreenAnchor::Place});
  Place();
}

void ScreenAnchor::Place() {
  // Until it runs, the setters only store their values; `OnEnable` places the object later.
  if (!IsRunning()) return;
  const Camera* camera = _camera.Get();
  if (!camera) {
    // Looked up anew each time and not stored in `_camera`, which holds only a camera that was
    // chosen.
    const UICamera* shows = UICamera::FindFor(*GetObject());
    camera = shows ? shows->GetCamera() : nullptr;
  }
  if (!camera) return;
  const Vector2 point = GetShares(_side) + _relativeOffset;
  Transform& transform = GetTransform();
  // Read first, because `SetPosition` overwrites it; the object keeps its depth.
  const float z = transform.GetLocalPosition().Z;
  transform.SetPosition(camera->ViewToWorld({point.X, point.Y, 0}));
  const Vector2 place = transform.GetLocalPosition().Flat() + _offset;
  transform.SetLocalPosition({place.X, place.Y, z});
}

}  // namespace Engine
