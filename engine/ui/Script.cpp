#include "engine/ui/Script.h"

#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {
namespace {

int NextFinger() {
  static int last = 1000;
  return ++last;
}

Vector2 FindOnScreen(const std::string& name) {
  const SceneObject* object = FindObject(name);
  if (!object) throw ArgumentError("There is no active object \"" + name + "\" to press");
  return Engine::FindOnScreen(*object);
}

/// Without a name, the point counts.
Routine Tap(std::string name, Vector2 point, int framesLater) {
  Pointer::Get();  // listens from now on
  for (int i = 0; i < framesLater; i++) co_yield NextFrame{};
  if (!name.empty() && framesLater > 0) point = FindOnScreen(name);
  const int finger = NextFinger();
  Input::Get().ReportTouch(finger, TouchPhase::Began, point);
  co_yield NextFrame{};
  Input::Get().ReportTouch(finger, TouchPhase::Ended, point);
}

Routine Move(Vector2 from, Vector2 to, int frames) {
  Pointer::Get();
  const int finger = NextFinger();
  Input::Get().ReportTouch(finger, TouchPhase::Began, from);
  for (int i = 1; i <= frames; i++) {
    co_yield NextFrame{};
    const Vector2 point = Lerp(from, to, static_cast<float>(i) / static_cast<float>(frames));
    Input::Get().ReportTouch(finger, TouchPhase::Moved, point);
  }
  co_yield NextFrame{};
  Input::Get().ReportTouch(finger, TouchPhase::Ended, to);
}

}  // namespace

Vector2 FindOnScreen(const SceneObject& object) {
  const UICamera* camera = UICamera::FindFor(object);
  if (!camera) throw ArgumentError("No camera that takes touches shows \"" + object.GetName() + "\"");
  Vector3 middle = object.GetTransform().GetPosition();
  if (const Widget* widget = object.Get<Widget>()) {
    const Corners corners = widget->GetWorldCorners();
    middle = (corners[0] + corners[2]) / 2;
  }
  return camera->GetCamera()->WorldToScreen(middle).Flat();
}

void Press(std::string_view name, int framesLater) {
  const std::string object(name);
  // At once, so that a wrong name is thrown to the caller.
  const Vector2 point = framesLater > 0 ? Vector2() : FindOnScreen(object);
  World::Get().GetRoutines().Start(Tap(object, point, framesLater));
}

void Press(Vector2 screenPoint, int framesLater) {
  World::Get().GetRoutines().Start(Tap("", screenPoint, framesLater));
}

void Drag(Vector2 from, Vector2 to, int frames) {
  World::Get().GetRoutines().Start(Move(from, to, std::max(1, frames)));
}

void Type(std::string_view text) {
  Input::Get().ReportTyped(text);
}

}  // namespace Engine
