/*
 * Works out quaternion products, lengths and conversions in fixed-point numbers. Angles and
 * matrices are each turned into a quaternion directly, without going through `operator*`. Neither
 * conversion calls `Normalize`, so rounding can leave a result slightly off length 1.
 */
#include "framework/core/math/Fix64Quaternion.h"

namespace KT::Utils {

// The order of every sum and product below is part of the result.

Fix64Quaternion operator*(const Fix64Quaternion& a, const Fix64Quaternion& b) {
  const Fix64Vector left(a.x, a.y, a.z);
  const Fix64Vector right(b.x, b.y, b.z);
  // Swapping the operands flips the sign of the cross product, so a * b and b * a generally
  // differ.
  const Fix64Vector axis = left * b.w + right * a.w + left % right;
  return {axis.x, axis.y, axis.z, a.w * b.w - left * right};
}

void Fix64Quaternion::Normalize() {
  *this = Multiply(*this, Fix64::One / Fix64::Sqrt(x * x + y * y + z * z + w * w));
}

void Fix64Quaternion::CreateFromYawPitchRoll(Fix64 yaw, Fix64 pitch, Fix64 roll, Fix64Quaternion& result) {
  const Fix64 sr = Fix64::Sin(roll * Fix64::Half), cr = Fix64::Cos(roll * Fix64::Half);
  const Fix64 sp = Fix64::Sin(pitch * Fix64::Half), cp = Fix64::Cos(pitch * Fix64::Half);
  const Fix64 sy = Fix64::Sin(yaw * Fix64::Half), cy = Fix64::Cos(yaw * Fix64::Half);
  // This is the yaw about y times the pitch about x times the roll about z, multiplied out. With a
  // yaw alone it leaves (0, sy, 0, cy).
  result = {cy * sp * cr + sy * cp * sr, sy * cp * cr - cy * sp * sr, cy * cp * sr - sy * sp * cr,
            cy * cp * cr + sy * sp * sr};
}

Fix64Quaternion Fix64Quaternion::CreateFromMatrix(const Fix64Matrix& m) {
  const auto root = [](Fix64 square) {
    const Fix64 value = Fix64::Sqrt(square);
    // The root is twice the wanted component, so this is 1 / (4 * component). It turns M23 - M32,
    // which is 4xw, into x when w is the one known.
    return std::pair(value, Fix64::Half / value);
  };
  const Fix64 half = Fix64::Half;
  // The largest component comes from a root, the others from sums divided by it.
  if (m.Trace() > 0) {
    // For the identity the trace is 3, so s is 2, the factor 0.25 and w 1.
    const auto [s, inverse] = root(m.Trace() + 1);
    return {(m.M23 - m.M32) * inverse, (m.M31 - m.M13) * inverse, (m.M12 - m.M21) * inverse, s * half};
  }
  // A half turn about x has the diagonal 1, -1, -1: the root of 4 gives s = 2 and x = 1.
  if (m.M11 >= m.M22 && m.M11 >= m.M33) {
    const auto [s, inverse] = root(1 + m.M11 - m.M22 - m.M33);
    return {half * s, (m.M12 + m.M21) * inverse, (m.M13 + m.M31) * inverse, (m.M23 - m.M32) * inverse};
  }
  if (m.M22 > m.M33) {
    const auto [s, inverse] = root(1 + m.M22 - m.M11 - m.M33);
    return {(m.M21 + m.M12) * inverse, half * s, (m.M32 + m.M23) * inverse, (m.M31 - m.M13) * inverse};
  }
  const auto [s, inverse] = root(1 + m.M33 - m.M11 - m.M22);
  return {(m.M31 + m.M13) * inverse, (m.M32 + m.M23) * inverse, half * s, (m.M12 - m.M21) * inverse};
}

std::string Fix64Quaternion::ToString() const {
  return '(' + x.ToString() + ", " + y.ToString() + ", " + z.ToString() + ", " + w.ToString() + ')';
}

}  // namespace KT::Utils
