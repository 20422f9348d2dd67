#include "engine/ui/Pointer.h"

#include "engine/core/Console.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "engine/ui/TapSeries.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/EventTrigger.h"
#include "engine/ui/controls/Toggle.h"
#include "engine/ui/layout/ScrollView.h"

namespace Engine {
namespace {

/// A finger is never quite still.
constexpr float kThresholdInches = 0.06f;

void Tell(const Ref<SceneObject>& object, std::string_view what, const Argument& argument = {}) {
  if (object) object->Send(what, argument);
}

Argument Refer(const Ref<SceneObject>& object) {
  return Ref<Watched>(object);
}

bool TakesDrags(const SceneObject* object) {
  return object && std::ranges::any_of(object->GetComponents(), [](const Component* component) {
           if (const auto* trigger = dynamic_cast<const EventTrigger*>(component))
             return trigger->HearsDrags();
           // NOLINTNEXTLINE(clang-analyzer-core.NonNullParamChecker): no component is null.
           const TypeInfo& type = *FindType(*component);
           return type.FindMethod("OnDragStart") || type.FindMethod("OnDrag");
         });
}

ScrollView* FindListAbove(const SceneObject* object) {
  ScrollView* list = object ? object->FindAbove<ScrollView>() : nullptr;
  return list && list->IsRunning() ? list : nullptr;
}

Vector3 PointOn(const Camera* camera, Vector2 screenPoint, const Transform& plane) {
  if (!camera) return {};
  const Ray ray = camera->GetScreenRay(screenPoint);
  const Matrix toLocal = plane.GetMatrix().Inverse();
  const Vector3 origin = toLocal.TransformPoint(ray.Origin);
  const Vector3 direction = toLocal.TransformDirection(ray.Direction);
  return direction.Z == 0 ? origin : origin + direction * (-origin.Z / direction.Z);
}

}  // namespace

Vector3 Finger::GetPointOn(const Transform& plane) const {
  return PointOn(From.Get(), State.Position, plane);
}

Vector3 Finger::GetMoveOn(const Transform& plane) const {
  return GetPointOn(plane) - PointOn(From.Get(), State.Position - State.Delta, plane);
}

Pointer& Pointer::Get() {
  return World::Get().GetPart<Pointer>();
}

Pointer::Pointer(World& world) : _taps(TapSeries::Get()) {
  Input::Get();  // reads the touches of a frame before they are handed out
  world.OnTouches.Add({this, &Pointer::HandOut});
}

float Pointer::GetDragThreshold() const {
  return _dragThreshold > 0 ? _dragThreshold : Screen::GetDotsPerInch() * kThresholdInches;
}

SceneObject* Pointer::Find(Vector2 screenPoint, Ref<Camera>* through) const {
  for (UICamera* camera : UICamera::GetAll()) {
    SceneObject* found = camera->Find(screenPoint);
    if (!found) continue;
    if (through) *through = camera->GetCamera();
    return found;
  }
  return nullptr;
}

void Pointer::HandOut() {
  const Input& input = Input::Get();
  const std::vector<Touch> touches = input.GetTouches();
  for (const Touch& touch : touches) Follow(touch);
  // Fingers rest on what they touch; a mouse hovers as well when it only moves.
  if (touches.empty() && (input.GetAxis("Mouse X") != 0 || input.GetAxis("Mouse Y") != 0)) {
    Hover(Find(input.GetPointer()));
  }
  if (const float turn = input.GetAxis("Mouse ScrollWheel"); turn != 0) {
    SceneObject* below = Find(input.GetPointer());
    ScrollView* list = FindListAbove(below);
    if (below && !below->Send("OnScroll", static_cast<double>(turn)) && list) list->Scroll(turn);
  }
}

void Pointer::Follow(const Touch& touch) {
  auto place = std::find_if(_fingers.begin(), _fingers.end(),
                            [&touch](const auto& finger) { return finger->State.Id == touch.Id; });
  if (place == _fingers.end()) {
    if (touch.Phase != TouchPhase::Began) return;
    place = _fingers.insert(place, Make<Finger>());
  }
  const std::shared_ptr<Finger> finger = *place;
  const Touch before = std::exchange(finger->State, touch);
  // The first way may have taken the frame in which the finger came down, and that may have been a long one.
  if (before.Phase == TouchPhase::Began)
    finger->State.DeltaTime = std::max(before.DeltaTime, touch.DeltaTime);
  finger->Last = finger->Current;
  Ref<Camera> through;
  finger->Current = Find(touch.Position, &through);
  if (through) finger->From = through;

  SetCurrent(finger);
  if (touch.Phase == TouchPhase::Began) Press(*finger);
  if (touch.Phase == TouchPhase::Moved || touch.Phase == TouchPhase::Ended) Move(*finger);
  if (!touch.IsDown()) {
    Release(*finger);
    std::erase(_fingers, finger);
  }
  SetCurrent(nullptr);
}

void Pointer::Press(Finger& finger) {
  Hover(finger.Current.Get());
  finger.Pressed = finger.Dragged = finger.Current;
  Select(finger.Current.Get());
  Tell(finger.Pressed, "OnPress", true);
  if (!TakesDrags(finger.Pressed.Get())) finger.Scrolled = FindListAbove(finger.Pressed.Get());
  if (finger.Scrolled) finger.Scrolled->Press(true);
}

void Pointer::Move(Finger& finger) {
  finger.Total += finger.State.Delta;
  if (!(finger.Current == finger.Pressed)) finger.HasLeft = true;
  if (!finger.IsDragging) {
    if (finger.Total.GetLength() <= GetDragThreshold()) return;
    finger.IsDragging = true;
    Tell(finger.Dragged, "OnDragStart");
    Tell(finger.Current, "OnDragOver", Refer(finger.Dragged));
  } else if (!(finger.Current == finger.Last)) {
    Tell(finger.Last, "OnDragOut", Refer(finger.Dragged));
    Tell(finger.Current, "OnDragOver", Refer(finger.Dragged));
  }
  if (finger.State.Delta == Vector2()) return;
  Tell(finger.Dragged, "OnDrag");
  if (finger.Scrolled) Guarded("scrolling", [&finger] { finger.Scrolled->Drag(); });
}

void Pointer::Release(Finger& finger) {
  const Ref<SceneObject> pressed = finger.Pressed;
  const bool isTaken = (finger.Scrolled && finger.Scrolled->IsDragging()) || TakesDrags(finger.Dragged.Get());
  const bool isTap =
      finger.State.Phase == TouchPhase::Ended && (!finger.IsDragging || (!isTaken && !finger.HasLeft));
  Tell(pressed, "OnPress", false);
  if (finger.Scrolled) Guarded("scrolling", [&finger] { finger.Scrolled->Press(false); });
  if (finger.IsDragging) {
    const Ref<SceneObject> dragged = finger.Dragged;
    Tell(dragged, "OnDragEnd");
    if (!(finger.Current == dragged)) Tell(finger.Current, "OnDrop", Refer(dragged));
  }
  _taps.Lift(finger.State.Position, finger.IsDragging && isTaken ? finger.Total : Vector2());
  if (isTap && pressed && pressed == finger.Current) Click(*pressed, finger.State.Position);
  if (!finger.State.IsMouse()) Hover(nullptr);
}

void Pointer::Click(SceneObject& object, Vector2 place) {
  const Ref<SceneObject> clicked(&object);
  const TapKind kind = _taps.Take(object, place);
  if (kind == TapKind::Unmeant) return;
  if (_current) _current->IsSecondClick = kind != TapKind::Click;
  const Button* button = clicked->Get<Button>();
  const bool isButton = button && button->IsRunning() && button->Clicked.HasListeners();
  const Ref<Toggle> toggle(clicked->Get<Toggle>());
  const bool wasOn = toggle && toggle->IsOn();
  Tell(clicked, "OnClick");
  if (isButton || (toggle && toggle->IsOn() != wasOn)) RaiseGuarded("the sound of a click", ButtonClicked);
  if (kind == TapKind::DoubleClick) Tell(clicked, "OnDoubleClick");
}

void Pointer::Hover(SceneObject* object) {
  if (_hovered.Get() == object) return;
  const Ref<SceneObject> before = std::exchange(_hovered, object);
  Tell(before, "OnHover", false);
  Tell(_hovered, "OnHover", true);
}

void Pointer::Select(SceneObject* object) {
  if (_selected.Get() == object) return;
  const Ref<SceneObject> before = std::exchange(_selected, object);
  Tell(before, "OnSelect", false);
  Tell(_selected, "OnSelect", true);
}

}  // namespace Engine
