#pragma once

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Tells the material of its object's renderer the bounds of the list that the model scrolls in. They hold
/// for everything that shares the material.
class ClippedModel final : public Component {
 public:
  /// Each is the largest value and then the smallest.
  void SetValues(const Vector2& x, const Vector2& y);
};

}  // namespace KT
