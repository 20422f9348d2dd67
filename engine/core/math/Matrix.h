#pragma once

#include <array>

#include "engine/core/math/Quaternion.h"

namespace Engine {

/// A 4 × 4 matrix, column by column as graphics libraries take it.
struct Matrix {
  std::array<float, 16> Values{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

  static Matrix Place(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
  /// Projections map what lies before the camera to -1 … 1 in each coordinate.
  static Matrix Perspective(float degrees, float aspect, float near, float far);
  static Matrix Orthographic(float halfHeight, float aspect, float near, float far);

  float operator()(int row, int column) const { return Values[static_cast<std::size_t>(column * 4 + row)]; }
  float& operator()(int row, int column) { return Values[static_cast<std::size_t>(column * 4 + row)]; }

  /// Of a matrix without an inverse, the unit matrix.
  Matrix Inverse() const;
  Vector4 Transform(const Vector4& vector) const;
  Vector3 TransformPoint(const Vector3& point) const;
  Vector3 TransformDirection(const Vector3& direction) const;

  friend bool operator==(const Matrix&, const Matrix&) = default;
  friend Matrix operator*(const Matrix& a, const Matrix& b);
};

}  // namespace Engine
