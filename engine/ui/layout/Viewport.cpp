#include "engine/ui/layout/Viewport.h"

#include "engine/render/Screen.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Viewport>("Viewport"); });

}  // namespace

void Viewport::Set(Camera* source, SceneObject* topLeft, SceneObject* bottomRight) {
  _source = source;
  _topLeft = topLeft;
  _bottomRight = bottomRight;
}

void Viewport::OnLateFrame() {
  Camera* camera = Get<Camera>();
  if (!camera || !_source || !_topLeft || !_bottomRight) return;
  const Vector3 topLeft = _source->WorldToScreen(_topLeft->GetTransform().GetPosition());
  const Vector3 bottomRight = _source->WorldToScreen(_bottomRight->GetTransform().GetPosition());
  const Vector2 screen = Screen::GetSize();
  camera->SetViewport({topLeft.X / screen.X, bottomRight.Y / screen.Y, (bottomRight.X - topLeft.X) / screen.X,
                       (topLeft.Y - bottomRight.Y) / screen.Y});
}

}  // namespace Engine
