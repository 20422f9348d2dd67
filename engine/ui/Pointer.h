#pragma once

#include <memory>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/input/Input.h"

namespace Engine {

class Camera;
class SceneObject;
class ScrollView;
class TapSeries;
class Transform;

/// A finger as the interface follows it, from the object on which it comes down to the one where it leaves.
/// Whoever takes over a drag, a copy of the dragged thing say, puts itself in the place of these objects.
class Finger final : public Watched {
 public:
  Touch State;
  /// Through which it touches.
  Ref<Camera> From;
  /// Below it now, and in the frame before.
  Ref<SceneObject> Current;
  Ref<SceneObject> Last;
  Ref<SceneObject> Pressed;
  /// Hears of its moves.
  Ref<SceneObject> Dragged;
  /// The list that it moves, since the pressed object has no use for drags.
  Ref<ScrollView> Scrolled;
  /// In pixels, since it came down.
  Vector2 Total;
  bool IsDragging = false;
  /// Whether it has been off the pressed object since.
  bool HasLeft = false;
  /// Whether its click follows another one in haste.
  bool IsSecondClick = false;

  /// Where it points on the plane of an object, in the object's coordinates.
  Vector3 GetPointOn(const Transform& plane) const;
  /// How far that point has moved in this frame.
  Vector3 GetMoveOn(const Transform& plane) const;
};

/// Hands the touches of a frame to the objects below them.
///
/// A touch belongs to the topmost collider at its point, by camera, panel and widget depth, and goes no
/// further. Its object hears of it through the methods that its components list:
///
///     OnPress(bool), OnClick(), OnDoubleClick(), OnHover(bool), OnSelect(bool),
///     OnDragStart(), OnDrag(), OnDragEnd(), OnDragOver(SceneObject*), OnDragOut(SceneObject*),
///     OnDrop(SceneObject*)   // what was dragged, for the object where it is left
///     OnScroll(float)        // the mouse wheel
///
/// Drags and wheel turns that the object doesn't take go to the scroll view above it. A click is cancelled
/// by a drag that somebody takes, and by leaving the object. Of two fingers that tap in the same moment only
/// one clicks. `TapSeries` says which taps of an impatient finger do.
class Pointer final : public Watched {
 public:
  static Pointer& Get();
  explicit Pointer(World& world);

  /// After a button has told somebody of its click, or a click has turned a toggle.
  Event<> ButtonClicked;

  /// The finger that is being told of, or null.
  const std::shared_ptr<Finger>& GetCurrent() const { return _current; }
  void SetCurrent(std::shared_ptr<Finger> finger) { _current = std::move(finger); }

  /// Whether the click that is being told of follows another one in haste, on the same object or at the same
  /// place. For a button that would undo or repeat what the first has done.
  bool IsSecondClick() const { return _current && _current->IsSecondClick; }

  /// The object that was touched last, a text input for one, until another one is, or nothing.
  SceneObject* GetSelected() const { return _selected.Get(); }
  void Select(SceneObject* object);

  /// How far a finger goes, in pixels, before a tap becomes a drag.
  float GetDragThreshold() const;
  /// 0 for the usual one, which grows with the density of the screen.
  void SetDragThreshold(float pixels) { _dragThreshold = pixels; }

  /// The object that a touch of this point belongs to, or null.
  SceneObject* Find(Vector2 screenPoint, Ref<Camera>* through = nullptr) const;
  /// A tap at a place of the object. Also for whoever has taken a touch that was meant for it.
  void Click(SceneObject& object, Vector2 place);

 private:
  void HandOut();
  void Follow(const Touch& touch);
  void Press(Finger& finger);
  void Move(Finger& finger);
  void Release(Finger& finger);
  void Hover(SceneObject* object);

  TapSeries& _taps;
  std::vector<std::shared_ptr<Finger>> _fingers;
  std::shared_ptr<Finger> _current;
  Ref<SceneObject> _hovered;
  Ref<SceneObject> _selected;
  float _dragThreshold = 0;
};

}  // namespace Engine
