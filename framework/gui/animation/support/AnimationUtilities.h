#pragma once

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/scene/SceneObject.h"

namespace Engine {
class CanvasRect;
}

namespace Quarrow::GUIAnimation {

namespace GameObjectUtility {

/// Puts a new component at a place in the object's order. Those from `offsetStartPos` on are replaced by
/// copies, so references to them end.
Engine::Component* AddComponent(Engine::SceneObject& object, const Engine::TypeInfo& type, int offsetStartPos,
                                int positionFromOffset);
template <class T>
T* AddComponent(Engine::SceneObject& object, int offsetStartPos, int positionFromOffset) {
  return dynamic_cast<T*>(AddComponent(object, Engine::TypeOf<T>(), offsetStartPos, positionFromOffset));
}
/// Gives `target` a new component for each of `source`, without their values.
Engine::SceneObject& CopyGameObject(Engine::SceneObject& target, const Engine::SceneObject& source);
/// Copies the fields that the class lists, and gives `dest`; null where the two are of different classes.
Engine::Component* GetCopyOf(Engine::Component& dest, const Engine::Component& source);
inline void SetLayerRecursively(Engine::SceneObject& object, int layer) {
  object.SetLayerBelow(layer);
}
/// Its local position plus those of all its ancestors.
Engine::Vector3 GetAccumulatedLocalPosition(const Engine::SceneObject* object);

}  // namespace GameObjectUtility

namespace AnimationMathUtility {

inline constexpr float kEpsilon = 0.0001f;

inline double Abs(double value) {
  return std::abs(value);
}
/// `t` isn't limited to 0 to 1.
template <class T>
T Lerp(const T& from, const T& to, float t) {
  return from * (1 - t) + to * t;
}
/// How far `t` is on the way between the two, from 0 to 1. It is a straight line.
inline float SmoothStep(float from, float to, float t) {
  return std::clamp((t - from) / (to - from), 0.f, 1.f);
}
inline bool IsZero(float value) {
  return value == 0;
}
inline bool IsEquals(float a, float b) {
  return std::abs(a - b) <= kEpsilon;
}

}  // namespace AnimationMathUtility

namespace AnimationTransformUtility {

/// Its rectangle for canvases, which is added where it has none.
Engine::CanvasRect& GetAddRectTransform(Engine::SceneObject& object);
inline Engine::CanvasRect& CreateRectTransform(std::string name) {
  return GetAddRectTransform(*Engine::Create(std::move(name)));
}

}  // namespace AnimationTransformUtility
}  // namespace Quarrow::GUIAnimation
