#pragma once

#include "engine/scene/SceneObject.h"

namespace KT {

/// The scaled seconds of this frame.
float GetFrameTime();

/// Scaled seconds since the start, and since the scene was loaded.
float GetGameTime();
float GetSceneTime();

/// About an axis of the object's own.
void TurnThisFrame(Engine::SceneObject& object, const Engine::Vector3& axis, float degreesPerSecond);

}  // namespace KT
