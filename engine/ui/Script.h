#pragma once

#include <string_view>

#include "engine/core/math/Vector.h"

namespace Engine {

class SceneObject;

// What a person does with a finger, for tests and scripts: `Press("Exit")`. The finger comes down in the next
// frame, or so many frames later, and meets whatever lies at its point then.

/// Taps the middle of an active object, given by name or by path from the top. Throws when there is none, or
/// the object is on no camera that takes touches.
void Press(std::string_view name, int framesLater = 0);
void Press(Vector2 screenPoint, int framesLater = 0);
/// Moves from one point to another in so many frames, and leaves.
void Drag(Vector2 from, Vector2 to, int frames = 5);
void Type(std::string_view text);

/// Where the middle of an object is seen, in pixels.
Vector2 FindOnScreen(const SceneObject& object);

}  // namespace Engine
