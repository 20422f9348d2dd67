#pragma once

#include "framework/core/math/Fix64Vector.h"

namespace KT::Utils {

class Fix64Quaternion;

/// A rotation or another linear transform, for vectors that stand as rows before it.
///
/// `vector * matrix` takes the products with the rows, like `Fix64Vector::TransposedTransform`;
/// `Fix64Vector::Transform` is the ordinary product.
class Fix64Matrix {
 public:
  Fix64 M11, M12, M13;
  Fix64 M21, M22, M23;
  Fix64 M31, M32, M33;

  static const Fix64Matrix Zero;
  static const Fix64Matrix Identity;
  static const Fix64Matrix InternalIdentity;

  constexpr Fix64Matrix() = default;
  constexpr Fix64Matrix(Fix64 m11, Fix64 m12, Fix64 m13, Fix64 m21, Fix64 m22, Fix64 m23, Fix64 m31,
                        Fix64 m32, Fix64 m33)
      : M11(m11), M12(m12), M13(m13), M21(m21), M22(m22), M23(m23), M31(m31), M32(m32), M33(m33) {}
  static Fix64Matrix FromRows(const Fix64Vector& first, const Fix64Vector& second, const Fix64Vector& third);
  /// From 0 to 2.
  Fix64Vector GetRow(int index) const;

  friend Fix64Matrix operator*(const Fix64Matrix& a, const Fix64Matrix& b);
  friend Fix64Matrix operator+(const Fix64Matrix& a, const Fix64Matrix& b);
  friend Fix64Matrix operator-(const Fix64Matrix& a, const Fix64Matrix& b);
  friend Fix64Vector operator*(const Fix64Vector& position, const Fix64Matrix& matrix);
  friend constexpr bool operator==(const Fix64Matrix&, const Fix64Matrix&) = default;

  Fix64 Determinant() const;
  Fix64 Trace() const { return M11 + M22 + M33; }

  static Fix64Matrix Multiply(const Fix64Matrix& a, const Fix64Matrix& b) { return a * b; }
  static Fix64Matrix Multiply(const Fix64Matrix& matrix, Fix64 scaleFactor);
  static Fix64Matrix Add(const Fix64Matrix& a, const Fix64Matrix& b) { return a + b; }
  static Fix64Matrix Transpose(const Fix64Matrix& matrix);
  /// Keeps ten bits more than `Invert`. A matrix without an inverse gives one full of `Fix64::MaxValue`.
  static Fix64Matrix Inverse(const Fix64Matrix& matrix);
  /// Throws `DivideByZeroError` for a matrix without an inverse.
  static void Invert(const Fix64Matrix& matrix, Fix64Matrix& result);

  // Angles are in radians.
  static Fix64Matrix CreateRotationX(Fix64 radians);
  static Fix64Matrix CreateRotationY(Fix64 radians);
  static Fix64Matrix CreateRotationZ(Fix64 radians);
  /// The axis has length 1.
  static Fix64Matrix CreateFromAxisAngle(const Fix64Vector& axis, Fix64 angle);
  static Fix64Matrix CreateFromQuaternion(const Fix64Quaternion& quaternion);
  static Fix64Matrix CreateFromYawPitchRoll(Fix64 yaw, Fix64 pitch, Fix64 roll);
  /// Turns forward to the target. Throws `DivideByZeroError` when that is nowhere, or straight up or down.
  static Fix64Matrix CreateFromLookAt(const Fix64Vector& position, const Fix64Vector& target);

  // The same for callers that keep their matrices in place; the result may be one of the operands.
  static void Multiply(const Fix64Matrix& a, const Fix64Matrix& b, Fix64Matrix& result) { result = a * b; }
  static void Multiply(const Fix64Matrix& matrix, Fix64 scaleFactor, Fix64Matrix& result) {
    result = Multiply(matrix, scaleFactor);
  }
  static void Add(const Fix64Matrix& a, const Fix64Matrix& b, Fix64Matrix& result) { result = a + b; }
  static void Transpose(const Fix64Matrix& matrix, Fix64Matrix& result) { result = Transpose(matrix); }
  static void Inverse(const Fix64Matrix& matrix, Fix64Matrix& result) { result = Inverse(matrix); }
  static void CreateRotationX(Fix64 radians, Fix64Matrix& result) { result = CreateRotationX(radians); }
  static void CreateRotationY(Fix64 radians, Fix64Matrix& result) { result = CreateRotationY(radians); }
  static void CreateRotationZ(Fix64 radians, Fix64Matrix& result) { result = CreateRotationZ(radians); }
  static void CreateFromAxisAngle(const Fix64Vector& axis, Fix64 angle, Fix64Matrix& result) {
    result = CreateFromAxisAngle(axis, angle);
  }
  static void CreateFromQuaternion(const Fix64Quaternion& quaternion, Fix64Matrix& result) {
    result = CreateFromQuaternion(quaternion);
  }
  static void LookAt(Fix64Matrix& result, const Fix64Vector& position, const Fix64Vector& target) {
    result = CreateFromLookAt(position, target);
  }

  /// The raw values, joined by "|".
  std::string ToString() const;
};

inline constexpr Fix64Matrix Fix64Matrix::Zero;
inline constexpr Fix64Matrix Fix64Matrix::Identity{1, 0, 0, 0, 1, 0, 0, 0, 1};
inline constexpr Fix64Matrix Fix64Matrix::InternalIdentity = Identity;

}  // namespace KT::Utils

namespace KT {
using Utils::Fix64Matrix;
}
