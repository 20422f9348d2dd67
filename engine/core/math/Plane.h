#pragma once

#include <optional>

#include "engine/core/math/Vector.h"

namespace Engine {

/// A plane without ends; the ground, unless it is given another normal or point.
struct Plane {
  Vector3 Normal = Vector3::Up();
  Vector3 Point = {};

  /// How far along a ray the plane lies. No value when the ray runs parallel to it or away from it.
  std::optional<float> Cast(const Ray& ray) const {
    const float approach = Dot(Normal, ray.Direction);
    if (std::abs(approach) < 1e-6f) return std::nullopt;
    const float distance = Dot(Normal, Point - ray.Origin) / approach;
    if (distance < 0) return std::nullopt;
    return distance;
  }
};

}  // namespace Engine
