/*
 * Defines a quaternion of four fixed-point numbers with its arithmetic, in operator form and as
 * named functions. The named functions lead back to the operators or to one returning overload, so
 * each calculation exists once and both forms round alike. Nothing here keeps the length at 1:
 * sums, scaling and the constructor accept any values, and callers that need a rotation normalize
 * afterwards.
 */
#pragma once

#include "framework/core/math/Fix64Matrix.h"

namespace KT::Utils {

/// A rotation; `w` is its scalar part.
class Fix64Quaternion {
 public:
  Fix64 x;
  Fix64 y;
  Fix64 z;
  Fix64 w;

  // Only declared here, because the class is still incomplete at this point; the constexpr
  // definition follows the class.
  static const Fix64Quaternion identity;

  constexpr Fix64Quaternion() = default;
  constexpr Fix64Quaternion(Fix64 x, Fix64 y, Fix64 z, Fix64 w) : x(x), y(y), z(z), w(w) {}

  friend constexpr Fix64Quaternion operator+(const Fix64Quaternion& a, const Fix64Quaternion& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
  }
  friend constexpr Fix64Quaternion operator-(const Fix64Quaternion& a, const Fix64Quaternion& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
  }
  // With the usual q * v * conjugate(q), the product a * b turns by b first and then by a.
  friend Fix64Quaternion operator*(const Fix64Quaternion& a, const Fix64Quaternion& b);
  // Compares the components exactly. A quaternion and its negative are unequal here although they
  // describe the same rotation.
  friend constexpr bool operator==(const Fix64Quaternion&, const Fix64Quaternion&) = default;

  /// Throws `DivideByZeroError` for a quaternion of zeros.
  void Normalize();

  static Fix64Quaternion Add(const Fix64Quaternion& a, const Fix64Quaternion& b) { return a + b; }
  static Fix64Quaternion Subtract(const Fix64Quaternion& a, const Fix64Quaternion& b) { return a - b; }
  static Fix64Quaternion Multiply(const Fix64Quaternion& a, const Fix64Quaternion& b) { return a * b; }
  static Fix64Quaternion Multiply(const Fix64Quaternion& a, Fix64 scaleFactor) {
    return {a.x * scaleFactor, a.y * scaleFactor, a.z * scaleFactor, a.w * scaleFactor};
  }
  // Undoes the rotation only for a quaternion of length 1; for others the inverse would also need
  // dividing by the squared length.
  static Fix64Quaternion Conjugate(const Fix64Quaternion& value) {
    return {-value.x, -value.y, -value.z, value.w};
  }
  /// Angles are in radians.
  static void CreateFromYawPitchRoll(Fix64 yaw, Fix64 pitch, Fix64 roll, Fix64Quaternion& result);
  /// Throws `ArgumentError` for some matrices that are no rotation.
  static Fix64Quaternion CreateFromMatrix(const Fix64Matrix& matrix);

  // The same for callers that keep their quaternions in place; the result may be one of the operands.
  static void Add(const Fix64Quaternion& a, const Fix64Quaternion& b, Fix64Quaternion& result) {
    // The sum is complete in a temporary before the assignment, which is why `result` may be `a`
    // or `b`.
    result = a + b;
  }
  static void Subtract(const Fix64Quaternion& a, const Fix64Quaternion& b, Fix64Quaternion& result) {
    result = a - b;
  }
  static void Multiply(const Fix64Quaternion& a, const Fix64Quaternion& b, Fix64Quaternion& result) {
    result = a * b;
  }
  static void Multiply(const Fix64Quaternion& a, Fix64 scaleFactor, Fix64Quaternion& result) {
    result = Multiply(a, scaleFactor);
  }
  static void CreateFromMatrix(const Fix64Matrix& matrix, Fix64Quaternion& result) {
    result = CreateFromMatrix(matrix);
  }

  std::string ToString() const;
};

inline constexpr Fix64Quaternion Fix64Quaternion::identity{0, 0, 0, 1};

}  // namespace KT::Utils

namespace KT {
using Utils::Fix64Quaternion;
}
