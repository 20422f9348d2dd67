#pragma once

#include <map>

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class PointerCaster;

/// Something below a pointer.
struct PointerHit {
  Ref<SceneObject> Object;
  /// Who found it.
  PointerCaster* By = nullptr;
  float Distance = 0;
  int Index = 0;
  Vector3 Point;
  Vector3 Normal;
  Vector2 Screen;
};

/// What one pointer is doing. A caster may hold on to one, to see what was found for it.
struct PointerEvent : std::enable_shared_from_this<PointerEvent> {
  int Id = 0;
  Vector2 Position;
  Vector2 PressPosition;
  Vector2 Delta;
  float Scroll = 0;
  /// Below it now, and where it came down.
  PointerHit Current;
  PointerHit Pressed;
  /// Who heard of its coming, and who hears of its drag.
  Ref<SceneObject> Receiver;
  Ref<SceneObject> Dragged;
  bool IsDragging = false;
};

/// Hears of pointers on its object and below. Everything may be left out.
class PointerListener {
 public:
  virtual ~PointerListener() = default;
  virtual void OnBeginDrag(PointerEvent&) {}
  virtual void OnPointerDrag(PointerEvent&) {}
  virtual void OnEndDrag(PointerEvent&) {}
  virtual void OnPointerScroll(PointerEvent&) {}
  virtual void OnPointerEnter(PointerEvent&) {}
  virtual void OnPointerExit(PointerEvent&) {}
  virtual void OnPointerDown(PointerEvent&) {}
  virtual void OnPointerUp(PointerEvent&) {}
  virtual void OnPointerClick(PointerEvent&) {}
};

/// Finds what is below a pointer.
class PointerCaster : public Component {
 public:
  virtual void Cast(PointerEvent& event, std::vector<PointerHit>& hits) = 0;
  /// Null where none is needed.
  virtual Camera* GetCamera() const { return nullptr; }
};

/// Finds the colliders that the camera on its object sees.
class PhysicsCaster : public PointerCaster {
 public:
  void Cast(PointerEvent& event, std::vector<PointerHit>& hits) override;
  Camera* GetCamera() const override { return Get<Camera>(); }
  /// The layers of its own mask that the camera shows.
  unsigned GetFinalMask() const;
  void SetMask(unsigned mask) { _mask = mask; }

 private:
  unsigned _mask = ~0u;
  BOOST_DESCRIBE_CLASS(PhysicsCaster, (), (), (), (_mask))
};

/// Hands out what fingers and mouse do. It stands on the object of an event system.
class PointerInput : public Component {
 public:
  using Table = std::map<int, std::shared_ptr<PointerEvent>>;

  /// Once, when the event system begins to use it.
  virtual void Activate() {}
  /// In each frame.
  virtual void Process();

  /// The states of all pointers. Another table begins anew with every pointer, or goes on where it was left.
  const std::shared_ptr<Table>& GetPointers() const { return _pointers; }
  void SetPointers(std::shared_ptr<Table> pointers) { _pointers = std::move(pointers); }

 private:
  void Follow(const Touch& touch);

  std::shared_ptr<Table> _pointers = std::make_shared<Table>();
};

class EventSystem final : public Component {
 public:
  /// What all casters find, the nearest first.
  static std::vector<PointerHit> CastAll(PointerEvent& event);

  void OnFrame() override;

 private:
  Ref<PointerInput> _active;
};

}  // namespace Engine
