#pragma once

#include "engine/ui/controls/BoundEvent.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {

/// Tells of everything that a finger does to its object.
class EventTrigger : public Component {
 public:
  BoundEvent Pressed;
  BoundEvent Released;
  BoundEvent Clicked;
  BoundEvent DoubleClicked;
  BoundEvent HoverBegan;
  BoundEvent HoverEnded;
  BoundEvent DragStarted;
  BoundEvent Dragged;
  BoundEvent DragEnded;
  BoundEvent Selected;
  BoundEvent Deselected;

  void OnPress(bool isPressed) { Tell(isPressed ? Pressed : Released); }
  void OnClick() { Tell(Clicked); }
  void OnDoubleClick() { Tell(DoubleClicked); }
  void OnHover(bool isHovered) { Tell(isHovered ? HoverBegan : HoverEnded); }
  void OnDragStart() { Tell(DragStarted); }
  void OnDrag() { Tell(Dragged); }
  void OnDragEnd() { Tell(DragEnded); }
  void OnSelect(bool isSelected) { Tell(isSelected ? Selected : Deselected); }

  /// Without anybody who hears of drags, they go to the list above.
  bool HearsDrags() const {
    return DragStarted.HasListeners() || Dragged.HasListeners() || DragEnded.HasListeners();
  }
  void OnBuilt(const GivenFields&) override { BringCollider(*this); }

 private:
  void Tell(const BoundEvent& event) {
    if (IsRunning()) event.Raise(*this);
  }

  BOOST_DESCRIBE_CLASS(EventTrigger, (),
                       (Pressed, Released, Clicked, DoubleClicked, HoverBegan, HoverEnded, DragStarted,
                        Dragged, DragEnded, Selected, Deselected, OnPress, OnClick, OnDoubleClick, OnHover,
                        OnDragStart, OnDrag, OnDragEnd, OnSelect),
                       (), ())
};

}  // namespace Engine
