#pragma once

#include "engine/core/math/Vector.h"

namespace Engine {

class Data;
class FieldReader;

/// A rotation. A positive angle about the up axis turns forward towards the right.
struct Quaternion {
  float X = 0;
  float Y = 0;
  float Z = 0;
  float W = 1;

  /// From angles in degrees, applied about z, then x, then y.
  static Quaternion FromEuler(const Vector3& degrees);
  static Quaternion AngleAxis(float degrees, const Vector3& axis);
  /// The rotation that turns forward into a direction, with `up` as near to up as that leaves.
  static Quaternion LookAlong(const Vector3& direction, const Vector3& up = Vector3::Up());

  /// The angles that `FromEuler` takes, each from 0 to 360.
  Vector3 GetEuler() const;
  Quaternion Inverse() const { return {-X, -Y, -Z, W}; }
  Quaternion Normalized() const;

  friend bool operator==(const Quaternion&, const Quaternion&) = default;
  /// First b, then a.
  friend Quaternion operator*(const Quaternion& a, const Quaternion& b);
  friend Vector3 operator*(const Quaternion& rotation, const Vector3& vector);
};

/// A blend by the straight way, normalised; the share isn't limited to 0 to 1.
Quaternion Lerp(const Quaternion& a, const Quaternion& b, float share);
/// A blend of even angular speed.
Quaternion Slerp(const Quaternion& a, const Quaternion& b, float share);

/// Files give rotations as Euler angles: `[0, 90, 0]`.
void ReadValue(Quaternion& value, const Data& data, FieldReader& reader);

}  // namespace Engine
