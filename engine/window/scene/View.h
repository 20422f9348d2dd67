#pragma once

#include "engine/core/math/Bounds.h"
#include "engine/render/Camera.h"
#include "engine/window/Textures.h"

namespace Engine {

/// How a camera sees the world while it draws.
struct View {
  View(const Camera& camera, const DrawTarget& target);

  /// How many pixels one unit of the world covers in the middle of a box.
  float GetPixelsPerUnit(const Bounds& bounds) const;

  const Camera& From;
  Matrix ToTarget;
  /// Far behind the camera where it looks along parallel lines.
  Vector3 Position;
  Vector3 Right;
  Vector3 Up;
  Vector3 Forward;
  bool IsUpsideDown;
  int Width;  // of the part that it draws into, in pixels
  int Height;

 private:
  float _magnification;
};

}  // namespace Engine
