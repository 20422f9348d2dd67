#pragma once

#include "engine/scene/World.h"

namespace KT {

/// The scaled seconds of this frame.
inline float GetFrameTime() {
  return Engine::World::Get().GetTime().GetDelta();
}

/// Scaled seconds since the start, and since the scene was loaded.
inline float GetGameTime() {
  return static_cast<float>(Engine::World::Get().GetTime().GetNow());
}
inline float GetSceneTime() {
  return static_cast<float>(Engine::World::Get().GetTime().GetSinceSceneLoad());
}

/// About an axis of the object's own.
inline void TurnThisFrame(Engine::SceneObject& object, const Engine::Vector3& axis, float degreesPerSecond) {
  Engine::Transform& place = object.GetTransform();
  const auto turn = Engine::Quaternion::AngleAxis(degreesPerSecond * GetFrameTime(), axis);
  place.SetLocalRotation((place.GetLocalRotation() * turn).Normalized());
}

}  // namespace KT
