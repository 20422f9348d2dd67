#include "engine/core/math/Quaternion.h"

#include <algorithm>
#include <numbers>

#include "engine/core/Fields.h"

namespace Engine {
namespace {

constexpr float kRadians = std::numbers::pi_v<float> / 180;

float Degrees(float radians) {
  const float degrees = radians / kRadians;
  return degrees < 0 ? degrees + 360 : degrees;
}

float DotOf(const Quaternion& a, const Quaternion& b) {
  return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W;
}

Quaternion Blend(const Quaternion& a, float shareOfA, const Quaternion& b, float shareOfB) {
  return Quaternion{a.X * shareOfA + b.X * shareOfB, a.Y * shareOfA + b.Y * shareOfB,
                    a.Z * shareOfA + b.Z * shareOfB, a.W * shareOfA + b.W * shareOfB}
      .Normalized();
}

}  // namespace

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
  const Vector3 unit = axis.Normalized();
  const float half = degrees * kRadians / 2;
  const float sine = std::sin(half);
  return {unit.X * sine, unit.Y * sine, unit.Z * sine, std::cos(half)};
}

Quaternion Quaternion::FromEuler(const Vector3& degrees) {
  return AngleAxis(degrees.Y, Vector3::Up()) * AngleAxis(degrees.X, Vector3::Right()) *
         AngleAxis(degrees.Z, Vector3::Forward());
}

Quaternion Quaternion::LookAlong(const Vector3& direction, const Vector3& up) {
  const Vector3 forward = direction.Normalized();
  if (forward == Vector3()) return {};
  Vector3 right = Cross(up, forward).Normalized();
  if (right == Vector3()) right = Vector3::Right();
  const Vector3 above = Cross(forward, right);
  // From the columns right, above, forward of a rotation matrix.
  const float trace = right.X + above.Y + forward.Z;
  Quaternion result;
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    result = {(above.Z - forward.Y) / s, (forward.X - right.Z) / s, (right.Y - above.X) / s, s / 4};
  } else if (right.X > above.Y && right.X > forward.Z) {
    const float s = std::sqrt(1 + right.X - above.Y - forward.Z) * 2;
    result = {s / 4, (above.X + right.Y) / s, (forward.X + right.Z) / s, (above.Z - forward.Y) / s};
  } else if (above.Y > forward.Z) {
    const float s = std::sqrt(1 + above.Y - right.X - forward.Z) * 2;
    result = {(above.X + right.Y) / s, s / 4, (forward.Y + above.Z) / s, (forward.X - right.Z) / s};
  } else {
    const float s = std::sqrt(1 + forward.Z - right.X - above.Y) * 2;
    result = {(forward.X + right.Z) / s, (forward.Y + above.Z) / s, s / 4, (right.Y - above.X) / s};
  }
  return result.Normalized();
}

Vector3 Quaternion::GetEuler() const {
  const float sine = std::clamp(2 * (W * X - Y * Z), -1.f, 1.f);
  if (std::abs(sine) > 0.99999f) {
    // Looking straight up or down, turns about y and z are the same: all of it counts as y.
    return {Degrees(std::copysign(std::numbers::pi_v<float> / 2, sine)), Degrees(2 * std::atan2(Y, W)), 0};
  }
  return {Degrees(std::asin(sine)), Degrees(std::atan2(2 * (W * Y + X * Z), 1 - 2 * (X * X + Y * Y))),
          Degrees(std::atan2(2 * (W * Z + X * Y), 1 - 2 * (X * X + Z * Z)))};
}

Quaternion Quaternion::Normalized() const {
  const float length = std::sqrt(DotOf(*this, *this));
  if (length < 1e-12f) return {};
  return {X / length, Y / length, Z / length, W / length};
}

Quaternion operator*(const Quaternion& a, const Quaternion& b) {
  return {a.W * b.X + a.X * b.W + a.Y * b.Z - a.Z * b.Y, a.W * b.Y - a.X * b.Z + a.Y * b.W + a.Z * b.X,
          a.W * b.Z + a.X * b.Y - a.Y * b.X + a.Z * b.W, a.W * b.W - a.X * b.X - a.Y * b.Y - a.Z * b.Z};
}

Vector3 operator*(const Quaternion& rotation, const Vector3& vector) {
  const Vector3 part(rotation.X, rotation.Y, rotation.Z);
  const Vector3 twice = 2 * Cross(part, vector);
  return vector + rotation.W * twice + Cross(part, twice);
}

Quaternion Lerp(const Quaternion& a, const Quaternion& b, float share) {
  return Blend(a, 1 - share, b, DotOf(a, b) < 0 ? -share : share);
}

Quaternion Slerp(const Quaternion& a, const Quaternion& b, float share) {
  const float dot = DotOf(a, b);
  const float angle = std::acos(std::min(std::abs(dot), 1.f));
  if (angle < 1e-4f) return Lerp(a, b, share);
  const float sine = std::sin(angle);
  const float shareOfB = std::sin(share * angle) / sine;
  return Blend(a, std::sin((1 - share) * angle) / sine, b, dot < 0 ? -shareOfB : shareOfB);
}

void ReadValue(Quaternion& value, const Data& data, FieldReader& reader) {
  Vector3 angles;
  ValueOf<Vector3>::Read(angles, data, reader);
  value = Quaternion::FromEuler(angles);
}

}  // namespace Engine
