#pragma once

#include <string>
#include <vector>

#include "engine/core/math/Vector.h"

namespace Engine {
class World;
}

/// A finger that taps by itself at a certain frame: at a point of the picture, from its top left, or on an
/// object. It is a touch like any other, so what lies in front of the object takes it.
struct Act {
  int Frame = 0;
  Engine::Vector2 Point;
  std::string Object;

  /// From "30:640,360" or, with an object, "30:PlayButton". Throws an `std::invalid_argument`.
  static Act ParseTouch(const std::string& text);
  static Act ParsePress(const std::string& text);
};

/// Does what is to be done before this frame.
void Perform(Engine::World& world, const std::vector<Act>& acts, int frame);
