#include "engine/ui/canvas/EventSystem.h"

#include "engine/core/Console.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "engine/ui/Pointer.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<PhysicsCaster>("PhysicsCaster");
  Register<PointerInput>("PointerInput");
  Register<EventSystem>("EventSystem");
});

/// Tells the nearest object, upwards from the one that was hit, that listens at all. Gives that object.
template <class Method>
SceneObject* Tell(const Ref<SceneObject>& object, PointerEvent& event, Method method) {
  const PointerListener* found = object ? object->FindAbove<PointerListener>() : nullptr;
  if (!found) return nullptr;
  SceneObject* receiver = dynamic_cast<const Component*>(found)->GetObject();
  for (Component* component : receiver->GetComponents()) {
    auto* listener = dynamic_cast<PointerListener*>(component);
    // One of those before it may have destroyed it.
    if (!listener || component->IsGone()) continue;
    Guarded(GetTypeName(*component), [&] { (listener->*method)(event); });
  }
  return receiver;
}

}  // namespace

unsigned PhysicsCaster::GetFinalMask() const {
  const Camera* camera = GetCamera();
  return camera ? camera->GetMask() & _mask : 0;
}

void PhysicsCaster::Cast(PointerEvent& event, std::vector<PointerHit>& hits) {
  const Camera* camera = GetCamera();
  if (!camera) return;
  const Ray ray = camera->GetScreenRay(event.Position);
  for (const RayHit& hit : Physics::CastAll(ray, camera->GetFar() - camera->GetNear(), GetFinalMask())) {
    hits.push_back({hit.GetObject(), this, hit.Distance, static_cast<int>(hits.size()), hit.Point, hit.Normal,
                    event.Position});
  }
}

std::vector<PointerHit> EventSystem::CastAll(PointerEvent& event) {
  std::vector<PointerHit> hits;
  for (PointerCaster* caster : FindAll<PointerCaster>()) {
    if (caster->IsRunning()) caster->Cast(event, hits);
  }
  std::stable_sort(hits.begin(), hits.end(),
                   [](const PointerHit& a, const PointerHit& b) { return a.Distance < b.Distance; });
  return hits;
}

void EventSystem::OnFrame() {
  PointerInput* input = Get<PointerInput>();
  if (!input || !input->IsRunning()) return;
  if (_active.Get() != input) {
    _active = input;
    input->Activate();
  }
  input->Process();
}

void PointerInput::Process() {
  for (const Touch& touch : Input::Get().GetTouches()) Follow(touch);
  const float wheel = Input::Get().GetAxis("Mouse ScrollWheel");
  if (wheel == 0) return;
  const auto held = std::make_shared<PointerEvent>();
  PointerEvent& event = *held;
  event.Id = kMouseTouch;
  event.Position = Input::Get().GetPointer();
  event.Scroll = wheel;
  const std::vector<PointerHit> hits = EventSystem::CastAll(event);
  if (!hits.empty()) event.Current = hits[0];
  Tell(event.Current.Object, event, &PointerListener::OnPointerScroll);
}

void PointerInput::Follow(const Touch& touch) {
  std::shared_ptr<PointerEvent>& kept = (*_pointers)[touch.Id];
  const bool isNew = !kept || touch.Phase == TouchPhase::Began;
  if (isNew) kept = std::make_shared<PointerEvent>();
  const std::shared_ptr<PointerEvent> held = kept;
  PointerEvent& event = *held;
  event.Id = touch.Id;
  event.Position = touch.Position;
  event.Delta = touch.Delta;

  const std::vector<PointerHit> hits = EventSystem::CastAll(event);
  const Ref<SceneObject> before = event.Current.Object;
  event.Current = hits.empty() ? PointerHit() : hits[0];
  if (!(before == event.Current.Object)) {
    Tell(before, event, &PointerListener::OnPointerExit);
    Tell(event.Current.Object, event, &PointerListener::OnPointerEnter);
  }
  if (isNew) {
    event.Pressed = event.Current;
    event.PressPosition = event.Position;
    event.Receiver = Tell(event.Current.Object, event, &PointerListener::OnPointerDown);
    event.Dragged = event.Receiver;
  }
  const Vector2 way = event.Position - event.PressPosition;
  if (!event.IsDragging && event.Dragged && way.GetLength() > Pointer::Get().GetDragThreshold()) {
    event.IsDragging = true;
    Tell(event.Dragged, event, &PointerListener::OnBeginDrag);
  }
  if (event.IsDragging && !(touch.Delta == Vector2()))
    Tell(event.Dragged, event, &PointerListener::OnPointerDrag);
  if (touch.IsDown()) return;
  Tell(event.Receiver, event, &PointerListener::OnPointerUp);
  if (event.IsDragging) {
    Tell(event.Dragged, event, &PointerListener::OnEndDrag);
  } else if (touch.Phase == TouchPhase::Ended && event.Receiver && event.Current.Object &&
             event.Current.Object->FindAbove<PointerListener>() == event.Receiver->Get<PointerListener>()) {
    Tell(event.Receiver, event, &PointerListener::OnPointerClick);
  }
  Tell(event.Current.Object, event, &PointerListener::OnPointerExit);
  _pointers->erase(touch.Id);
}

}  // namespace Engine
