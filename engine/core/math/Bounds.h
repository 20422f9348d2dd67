#pragma once

#include <algorithm>
#include <limits>

#include "engine/core/math/Matrix.h"

namespace Engine {

/// An upright box around things; empty until something is in it.
struct Bounds {
  static constexpr float kFar = std::numeric_limits<float>::max();
  Vector3 Least{kFar, kFar, kFar};
  Vector3 Most{-kFar, -kFar, -kFar};

  bool IsEmpty() const { return Least.X > Most.X; }
  /// Zero while it is empty.
  Vector3 GetCenter() const { return IsEmpty() ? Vector3() : (Least + Most) / 2; }
  Vector3 GetSize() const { return IsEmpty() ? Vector3() : Most - Least; }

  bool Contains(const Bounds& other) const {
    return other.Least.X >= Least.X && other.Least.Y >= Least.Y && other.Least.Z >= Least.Z &&
           other.Most.X <= Most.X && other.Most.Y <= Most.Y && other.Most.Z <= Most.Z;
  }

  void Add(const Vector3& point) {
    Least = {std::min(Least.X, point.X), std::min(Least.Y, point.Y), std::min(Least.Z, point.Z)};
    Most = {std::max(Most.X, point.X), std::max(Most.Y, point.Y), std::max(Most.Z, point.Z)};
  }
  void Add(const Bounds& other) {
    if (other.IsEmpty()) return;
    Add(other.Least);
    Add(other.Most);
  }
  std::array<Vector3, 8> GetCorners() const {
    std::array<Vector3, 8> corners;
    for (std::size_t i = 0; i < corners.size(); i++)
      corners[i] = {i & 1 ? Most.X : Least.X, i & 2 ? Most.Y : Least.Y, i & 4 ? Most.Z : Least.Z};
    return corners;
  }
  /// What surrounds this box in other coordinates.
  Bounds In(const Matrix& matrix) const {
    Bounds bounds;
    if (IsEmpty()) return bounds;
    for (const Vector3& corner : GetCorners()) bounds.Add(matrix.TransformPoint(corner));
    return bounds;
  }
};

}  // namespace Engine
