/*
 * Copies components through the fields that their classes list, and builds on that to insert one
 * in the middle of an object's order. Small helpers for positions and canvas rectangles stand
 * beside it.
 */
#include "framework/gui/animation/support/AnimationUtilities.h"

#include "engine/ui/canvas/Canvas.h"

namespace Quarrow::GUIAnimation {

using namespace Engine;

namespace {

// A copied field goes on pointing to the same object as its source.
struct SameReferences final : References {
  Watched* Follow(Watched* original) const override { return original; }
};

const TypeInfo& GetType(const Component& component) {
  return *Require(FindType(component));
}

Component* AddCopy(SceneObject& object, const Component& source) {
  return GameObjectUtility::GetCopyOf(*object.Add(GetType(source)), source);
}

}  // namespace

Component* GameObjectUtility::AddComponent(SceneObject& object, const TypeInfo& type, int offsetStartPos,
                                           int positionFromOffset) {
  const std::vector<Component*> present = object.GetComponents();
  if (offsetStartPos < 0 || positionFromOffset < 0 ||
      offsetStartPos + positionFromOffset > std::ssize(present))
    throw ArgumentError("The object has no such place for a component.");

  // Outside any scene, nothing wakes on it.
  SceneObject shelf("shelf");
  // With components A, B, C, D and both numbers 1, the shelf holds B, new, C, D, and the object
  // ends as A, B, new, C, D. Fields that a class doesn't list are lost on the way.
  std::vector<Component*> kept;
  for (Component* component : std::span(present).subspan(offsetStartPos)) {
    kept.push_back(AddCopy(shelf, *component));
    Destroy(component);
  }
  kept.insert(kept.begin() + positionFromOffset, shelf.Add(type));
  // Each entry is replaced by its copy on the object, so the result below isn't the one on the
  // shelf.
  for (Component*& component : kept) component = AddCopy(object, *component);
  return kept[positionFromOffset];
}

SceneObject& GameObjectUtility::CopyGameObject(SceneObject& target, const SceneObject& source) {
  for (const Component* component : source.GetComponents()) target.Add(GetType(*component));
  return target;
}

Component* GameObjectUtility::GetCopyOf(Component& dest, const Component& source) {
  if (typeid(dest) != typeid(source)) return nullptr;
  // The casts to `void*` give the start of the whole object, whichever base the reference names.
  CopyFields(GetType(source).Fields, dynamic_cast<void*>(&dest), dynamic_cast<const void*>(&source),
             SameReferences());
  return &dest;
}

// Rotation and scale are ignored: 10 below a parent at 5 with scale 2 gives 15, not 25.
Vector3 GameObjectUtility::GetAccumulatedLocalPosition(const SceneObject* object) {
  Vector3 sum;
  for (; object; object = object->GetParent()) sum += object->GetTransform().GetLocalPosition();
  return sum;
}

CanvasRect& AnimationTransformUtility::GetAddRectTransform(SceneObject& object) {
  return *object.GetOrAdd<CanvasRect>();
}

}  // namespace Quarrow::GUIAnimation
