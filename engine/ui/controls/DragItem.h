#pragma once

#include <memory>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Pointer.h"

namespace Engine {

class DragScroll;

/// How a press becomes a drag.
enum class DragRestriction : int {
  None,
  /// Only by a move to the side; others scroll the list below.
  Horizontal,
  Vertical,
  /// By keeping still for a while.
  PressAndHold
};
BOOST_DESCRIBE_ENUM(DragRestriction, None, Horizontal, Vertical, PressAndHold)

/// Can be dragged with a finger and dropped into a container. Each step may be overridden; a class that does
/// so calls the step of this one, or leaves it out on purpose.
class DragItem : public Component {
 public:
  void SetRestriction(DragRestriction restriction) { _restriction = restriction; }
  /// The item stays, and a copy is dragged in its place.
  bool ClonesOnDrag() const { return _clonesOnDrag; }
  void SetClonesOnDrag(bool clones) { _clonesOnDrag = clones; }
  bool IsInteractable() const { return _isInteractable; }
  void SetIsInteractable(bool isInteractable) { _isInteractable = isInteractable; }
  bool IsDragging() const { return _isDragging; }

  // ---- the steps of a drag ----

  /// Chooses what the finger moves: this object.
  virtual void CacheTransform();
  /// When the item starts.
  virtual void RegisterCallbacks() {}
  /// A press has become a drag.
  virtual void StartDragging();
  /// The item leaves its place: it takes no touches any more, so that the finger meets what lies below.
  virtual void OnDragDropStart();
  /// By so much, in the coordinates of the moved object's parent.
  virtual void OnDragDropMove(const Vector3& move);
  /// Over this object, or nothing. The item takes touches again and moves into the container there, or back.
  virtual void OnDragDropRelease(SceneObject* surface);
  virtual void OnDragDropEnd() {}

  // ---- told by the pointer ----

  void OnPress(bool isPressed);
  void OnDragStart();
  void OnDrag();
  void OnDragEnd();

  /// Lets the item scroll its list again.
  void EnableDragScrollView();

  void OnBuilt(const GivenFields& given) override;
  void OnStart() override;
  void OnDisable() override;

 protected:
  /// What drives the drag. A drag in progress can be handed over: see `TakeOver`.
  const std::shared_ptr<Finger>& GetFinger() const { return _finger; }
  void SetIsDragging(bool isDragging) { _isDragging = isDragging; }
  void SetMoved(SceneObject* object) { _moved = object; }
  DragScroll* GetDragScroll() const;
  /// The collider takes touches or lets them through.
  void SetTakesTouches(bool takesTouches);
  /// Goes on with the drag of another item's finger, in its place.
  void TakeOver(DragItem& other);

 private:
  Routine Hold(std::shared_ptr<Finger> finger);

  DragRestriction _restriction = DragRestriction::None;
  bool _clonesOnDrag = false;
  bool _isInteractable = true;
  float _holdSeconds = 1;

  std::shared_ptr<Finger> _finger;
  Ref<SceneObject> _moved;
  bool _isClone = false;
  bool _isPressed = false;
  bool _isDragging = false;

  BOOST_DESCRIBE_CLASS(DragItem, (), (OnPress, OnDragStart, OnDrag, OnDragEnd, EnableDragScrollView), (),
                       (_restriction, _clonesOnDrag, _isInteractable, _holdSeconds))
};

/// Items can be dropped here.
class DropContainer : public Component {
 public:
  /// Where they go: another object, or this one.
  SceneObject* GetPlace() const { return _place ? _place.Get() : GetObject(); }

 private:
  OptionalRef<SceneObject> _place;

  BOOST_DESCRIBE_CLASS(DropContainer, (), (), (), (_place))
};

}  // namespace Engine
