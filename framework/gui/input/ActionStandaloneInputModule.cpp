/*
 * Runs the pointers through twice in a frame and turns the second pass into events. If the last
 * event of the usual pass gets through the layer check, the raycaster is made to hit this object
 * and the pass is repeated with a separate pointer table. The handlers below then receive the
 * pointers and raise the dispatcher's events.
 */
#include "framework/gui/input/ActionStandaloneInputModule.h"

#include "framework/gui/input/Raycasters.h"

namespace Quarrow::EventSystems {

using namespace Engine;

ENGINE_REGISTER([] {
  Register<ActionStandaloneInputModule>("Quarrow.EventSystems.ActionStandaloneInputModule");
});

void ActionStandaloneInputModule::Activate() {
  _newActionRaycaster = GetObject()->GetOrAdd<ForcedGameObjectRaycaster>();
}

void ActionStandaloneInputModule::Process() {
  PointerInput::Process();
  // With several fingers, the last one decides for all.
  if (!_newActionRaycaster || !ValidateLastPointerEventData(_newActionRaycaster->GetLastEventData().get()))
    return;

  const std::shared_ptr<Table> defaultPointerData = GetPointers();
  // Target and table are swapped only around the second pass; left in place, they would carry over
  // into the next frame's first pass.
  _newActionRaycaster->SetRaycastResultGameObject(GetObject());
  SetPointers(_actionEventDispatcherPointerData);
  PointerInput::Process();
  SetPointers(defaultPointerData);
  if (_newActionRaycaster) _newActionRaycaster->SetRaycastResultGameObject(nullptr);
}

bool ActionStandaloneInputModule::ValidateLastPointerEventData(const PointerEvent* event) const {
  // A missing object gets through, so a pointer over nothing is handed on.
  return event && (ValidateLastEventMask(event->Pressed.Object.Get()) ||
                   ValidateLastEventMask(event->Current.Object.Get()));
}

bool ActionStandaloneInputModule::ValidateLastEventMask(const SceneObject* object) const {
  for (; object; object = object->GetParent()) {
    if (_ignoreDispatcherMask.Bits & Layers::MaskOf(object->GetLayer())) return false;
  }
  return true;
}

void ActionStandaloneInputModule::OnBeginDrag(PointerEvent& event) {
  // Its last drag may have ended in a frame without a second pass.
  std::erase(_pointerIds, event.Id);
  _pointerIds.push_back(event.Id);
  GetDispatcher().OnBeginDrag(event);
}

void ActionStandaloneInputModule::OnPointerDrag(PointerEvent& event) {
  // With drags 3 and 5 begun in that order, 3 is the main one, and 5 takes over when 3 ends.
  if (!_pointerIds.empty() && _pointerIds.front() == event.Id) OnDragMain(event);
  OnDrag(event);
}

void ActionStandaloneInputModule::OnEndDrag(PointerEvent& event) {
  std::erase(_pointerIds, event.Id);
  GetDispatcher().OnEndDrag(event);
}

void ActionStandaloneInputModule::OnPointerScroll(PointerEvent& event) {
  if (_hasFocus) OnScroll(event);
}

}  // namespace Quarrow::EventSystems
