#include "engine/ui/controls/DragItem.h"

#include "engine/physics/Collider.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/ScrollView.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<DragItem>("DragItem");
  Register<DropContainer>("DropContainer");
});

}  // namespace

void DragItem::OnBuilt(const GivenFields&) {
  BringCollider(*this);
  // The drags that it doesn't want are for its list.
  if (_restriction != DragRestriction::None) GetObject()->GetOrAdd<DragScroll>();
}

void DragItem::OnStart() {
  RegisterCallbacks();
}

void DragItem::OnDisable() {
  if (_isDragging) OnDragEnd();
  _isPressed = false;
  _finger = nullptr;
}

DragScroll* DragItem::GetDragScroll() const {
  return Get<DragScroll>();
}

void DragItem::SetTakesTouches(bool takesTouches) {
  if (Collider* collider = Get<Collider>()) collider->SetIsEnabled(takesTouches);
}

void DragItem::EnableDragScrollView() {
  if (DragScroll* scroll = GetDragScroll()) scroll->SetIsEnabled(true);
}

// ---- told by the pointer ----

void DragItem::OnPress(bool isPressed) {
  if (!isPressed) {
    _isPressed = false;
    return;
  }
  if (!_isInteractable || !IsRunning()) return;
  _finger = Pointer::Get().GetCurrent();
  _isPressed = true;
  if (_restriction == DragRestriction::PressAndHold) Run(Hold(_finger));
}

Routine DragItem::Hold(std::shared_ptr<Finger> finger) {
  co_yield RealSeconds{_holdSeconds};
  if (!_isPressed || _finger != finger || finger->IsDragging) co_return;
  finger->IsDragging = true;
  StartDragging();
}

void DragItem::OnDragStart() {
  if (!_isInteractable || !IsRunning() || !_finger || _finger != Pointer::Get().GetCurrent()) return;
  const Vector2 way = _finger->Total;
  if (_restriction == DragRestriction::PressAndHold) return;
  if (_restriction == DragRestriction::Horizontal && std::abs(way.X) < std::abs(way.Y)) return;
  if (_restriction == DragRestriction::Vertical && std::abs(way.Y) < std::abs(way.X)) return;
  StartDragging();
}

void DragItem::OnDrag() {
  if (!_isDragging || !_finger || _finger != Pointer::Get().GetCurrent() || !_moved) return;
  const SceneObject* parent = _moved->GetParent();
  OnDragDropMove(_finger->GetMoveOn(parent ? parent->GetTransform() : _moved->GetTransform()));
}

void DragItem::OnDragEnd() {
  if (!_isDragging) return;
  // Another finger, which rested on the item, has left.
  if (IsRunning() && _finger && _finger->State.IsDown()) return;
  _isDragging = false;
  const std::shared_ptr<Finger> finger = std::exchange(_finger, nullptr);
  const bool isDropped = finger && finger->State.Phase == TouchPhase::Ended;
  OnDragDropRelease(isDropped ? finger->Current.Get() : nullptr);
}

// ---- the steps of a drag ----

void DragItem::CacheTransform() {
  _moved = GetObject();
}

void DragItem::StartDragging() {
  if (!_isInteractable || _isDragging) return;
  if (!_clonesOnDrag) {
    _isDragging = true;
    OnDragDropStart();
    return;
  }
  SceneObject* copy = Copy(*GetObject(), GetObject()->GetParent());
  auto* clone = copy->Get<DragItem>();
  clone->_isClone = true;
  clone->_clonesOnDrag = false;
  clone->TakeOver(*this);
}

void DragItem::TakeOver(DragItem& other) {
  _finger = std::exchange(other._finger, nullptr);
  other._isPressed = false;
  if (!_finger) return;
  for (Ref<SceneObject>* object : {&_finger->Current, &_finger->Pressed, &_finger->Dragged, &_finger->Last}) {
    if (object->Get() == other.GetObject()) *object = GetObject();
  }
  _isPressed = _isDragging = true;
  OnDragDropStart();
  other.GetObject()->Send("OnPress", false);
  other.GetObject()->Send("OnHover", false);
}

void DragItem::OnDragDropStart() {
  CacheTransform();
  if (DragScroll* scroll = GetDragScroll()) scroll->SetIsEnabled(false);
  SetTakesTouches(false);
}

void DragItem::OnDragDropMove(const Vector3& move) {
  if (!_moved) return;
  Transform& transform = _moved->GetTransform();
  transform.SetLocalPosition(transform.GetLocalPosition() + Vector3(move.X, move.Y, 0));
}

void DragItem::OnDragDropRelease(SceneObject* surface) {
  const DropContainer* container = surface ? surface->FindAbove<DropContainer>() : nullptr;
  if (_isClone && !container) {
    OnDragDropEnd();
    Destroy(GetObject());
    return;
  }
  SetTakesTouches(true);
  SceneObject* home = GetObject()->GetParent();
  if (container) GetObject()->SetParent(container->GetPlace());
  if (home) LayOut(*home);
  if (container && container->GetPlace() != home) LayOut(*container->GetPlace());
  EnableDragScrollView();
  OnDragDropEnd();
}

}  // namespace Engine
