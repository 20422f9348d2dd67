#include "game/ui/helpers/FrameTime.h"

#include "engine/scene/World.h"

namespace KT {

float GetFrameTime() {
  return Engine::World::Get().GetTime().GetDelta();
}

float GetGameTime() {
  return static_cast<float>(Engine::World::Get().GetTime().GetNow());
}

float GetSceneTime() {
  return static_cast<float>(Engine::World::Get().GetTime().GetSinceSceneLoad());
}

void TurnThisFrame(Engine::SceneObject& object, const Engine::Vector3& axis, float degreesPerSecond) {
  Engine::Transform& place = object.GetTransform();
  const auto turn = Engine::Quaternion::AngleAxis(degreesPerSecond * GetFrameTime(), axis);
  place.SetLocalRotation((place.GetLocalRotation() * turn).Normalized());
}

}  // namespace KT
