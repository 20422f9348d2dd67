/*
 * Builds, combines and applies 3x3 fixed-point matrices, largely as three row vectors. The base of
 * it is `position * matrix`, which takes a vector's products with the rows; transposing the matrix
 * first turns that into the ordinary product of a row vector, and the matrix product does so for
 * each row of its left factor. The rotations are laid out for this form, so under `Transform` the
 * product `a * b` applies `a` first. The two inverses share their cofactors but differ in scaling
 * and in how they treat a determinant of zero.
 */
#include "framework/core/math/Fix64Matrix.h"

#include "engine/core/Errors.h"
#include "framework/core/math/Fix64Quaternion.h"
#include "framework/core/text/Format.h"

namespace KT::Utils {

// The order of every sum and product below is part of the result.

Fix64Matrix Fix64Matrix::FromRows(const Fix64Vector& first, const Fix64Vector& second,
                                  const Fix64Vector& third) {
  return {first.x, first.y, first.z, second.x, second.y, second.z, third.x, third.y, third.z};
}

Fix64Vector Fix64Matrix::GetRow(int index) const {
  const Fix64Vector rows[] = {{M11, M12, M13}, {M21, M22, M23}, {M31, M32, M33}};
  return Engine::At(rows, index);
}

Fix64Vector Fix64Vector::Transform(const Fix64Vector& position, const Fix64Matrix& matrix) {
  // The rows of the transposed matrix are the columns of the original, so (1, 0, 0) gives the
  // first row here, and the first column in `TransposedTransform`. For a rotation the one undoes
  // the other, up to rounding.
  return position * Fix64Matrix::Transpose(matrix);
}
void Fix64Vector::Transform(const Fix64Vector& position, const Fix64Matrix& matrix, Fix64Vector& result) {
  result = Transform(position, matrix);
}
void Fix64Vector::TransposedTransform(const Fix64Vector& position, const Fix64Matrix& matrix,
                                      Fix64Vector& result) {
  result = position * matrix;
}

Fix64Vector operator*(const Fix64Vector& position, const Fix64Matrix& matrix) {
  return {position * matrix.GetRow(0), position * matrix.GetRow(1), position * matrix.GetRow(2)};
}

Fix64Matrix operator*(const Fix64Matrix& a, const Fix64Matrix& b) {
  // Transposed once for all three rows; going through `Fix64Vector::Transform` would do it again
  // for each.
  const Fix64Matrix columns = Fix64Matrix::Transpose(b);
  return Fix64Matrix::FromRows(a.GetRow(0) * columns, a.GetRow(1) * columns, a.GetRow(2) * columns);
}

Fix64Matrix operator+(const Fix64Matrix& a, const Fix64Matrix& b) {
  return Fix64Matrix::FromRows(a.GetRow(0) + b.GetRow(0), a.GetRow(1) + b.GetRow(1),
                               a.GetRow(2) + b.GetRow(2));
}

Fix64Matrix operator-(const Fix64Matrix& a, const Fix64Matrix& b) {
  return a + Fix64Matrix::Multiply(b, -1);
}

Fix64 Fix64Matrix::Determinant() const {
  // Each product rounds down and each sum may saturate, so regrouping the terms can change the low
  // bits.
  return M11 * M22 * M33 + M12 * M23 * M31 + M13 * M21 * M32 - M31 * M22 * M13 - M32 * M23 * M11 -
         M33 * M21 * M12;
}

Fix64Matrix Fix64Matrix::Multiply(const Fix64Matrix& matrix, Fix64 scaleFactor) {
  return FromRows(matrix.GetRow(0) * scaleFactor, matrix.GetRow(1) * scaleFactor,
                  matrix.GetRow(2) * scaleFactor);
}

Fix64Matrix Fix64Matrix::Transpose(const Fix64Matrix& m) {
  return {m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, m.M13, m.M23, m.M33};
}

Fix64Matrix Fix64Matrix::Inverse(const Fix64Matrix& m) {
  // The factor stands in the determinant and in every cofactor, so it cancels in the quotients. It
  // comes first in each product to act before anything is rounded. A diagonal of 1/4096 has the
  // determinant 2^-36, below the smallest step of 2^-32; scaled it is 2^-26, and the inverse comes
  // out as 4096. In return, products saturate from 2^21 on instead of 2^31.
  constexpr int k = 1024;
  const Fix64 determinant = k * m.M11 * m.M22 * m.M33 - k * m.M11 * m.M23 * m.M32 -
                            k * m.M12 * m.M21 * m.M33 + k * m.M12 * m.M23 * m.M31 +
                            k * m.M13 * m.M21 * m.M32 - k * m.M13 * m.M22 * m.M31;
  // Must come before the divisions below, which throw on zero.
  if (determinant == 0) {
    const Fix64Vector row = Fix64Vector::MaxValue;
    return FromRows(row, row, row);
  }
  // The cofactors in transposed places. Each quotient is rounded by itself, while `Invert`
  // multiplies by a reciprocal that is already rounded.
  return {(k * m.M22 * m.M33 - k * m.M23 * m.M32) / determinant,
          (k * m.M13 * m.M32 - k * m.M12 * m.M33) / determinant,
          (k * m.M12 * m.M23 - k * m.M22 * m.M13) / determinant,
          (k * m.M23 * m.M31 - k * m.M33 * m.M21) / determinant,
          (k * m.M11 * m.M33 - k * m.M31 * m.M13) / determinant,
          (k * m.M13 * m.M21 - k * m.M23 * m.M11) / determinant,
          (k * m.M21 * m.M32 - k * m.M31 * m.M22) / determinant,
          (k * m.M12 * m.M31 - k * m.M32 * m.M11) / determinant,
          (k * m.M11 * m.M22 - k * m.M21 * m.M12) / determinant};
}

void Fix64Matrix::Invert(const Fix64Matrix& m, Fix64Matrix& result) {
  // Throws before `result` is touched, so a failed call leaves it as it was.
  const Fix64 inverse = Fix64::One / m.Determinant();
  // The whole matrix is built before it is assigned, so `result` may be `m` itself.
  result = {(m.M22 * m.M33 - m.M23 * m.M32) * inverse, (m.M13 * m.M32 - m.M33 * m.M12) * inverse,
            (m.M12 * m.M23 - m.M22 * m.M13) * inverse, (m.M23 * m.M31 - m.M21 * m.M33) * inverse,
            (m.M11 * m.M33 - m.M13 * m.M31) * inverse, (m.M13 * m.M21 - m.M11 * m.M23) * inverse,
            (m.M21 * m.M32 - m.M22 * m.M31) * inverse, (m.M12 * m.M31 - m.M11 * m.M32) * inverse,
            (m.M11 * m.M22 - m.M12 * m.M21) * inverse};
}

Fix64Matrix Fix64Matrix::CreateRotationX(Fix64 radians) {
  const Fix64 c = Fix64::Cos(radians);
  const Fix64 s = Fix64::Sin(radians);
  // Under `Transform` a positive angle turns y towards z; the two other rotations turn z towards x
  // and x towards y.
  return {1, 0, 0, 0, c, s, 0, -s, c};
}

Fix64Matrix Fix64Matrix::CreateRotationY(Fix64 radians) {
  const Fix64 c = Fix64::Cos(radians);
  const Fix64 s = Fix64::Sin(radians);
  return {c, 0, -s, 0, 1, 0, s, 0, c};
}

Fix64Matrix Fix64Matrix::CreateRotationZ(Fix64 radians) {
  const Fix64 c = Fix64::Cos(radians);
  const Fix64 s = Fix64::Sin(radians);
  return {c, s, 0, -s, c, 0, 0, 0, 1};
}

Fix64Matrix Fix64Matrix::CreateFromAxisAngle(const Fix64Vector& axis, Fix64 angle) {
  const auto [x, y, z] = std::array{axis.x, axis.y, axis.z};
  const Fix64 s = Fix64::Sin(angle);
  const Fix64 c = Fix64::Cos(angle);
  const Fix64 xx = x * x, yy = y * y, zz = z * z;
  const Fix64 xy = x * y, xz = x * z, yz = y * z;
  // With an axis of (0, 0, 1) this becomes `CreateRotationZ`: `c` and `s` in the first row, 1 in
  // the last corner. That 1 depends on the axis having length 1.
  return {xx + c * (1 - xx),   xy - c * xy + s * z, xz - c * xz - s * y,
          xy - c * xy - s * z, yy + c * (1 - yy),   yz - c * yz + s * x,
          xz - c * xz + s * y, yz - c * yz - s * x, zz + c * (1 - zz)};
}

Fix64Matrix Fix64Matrix::CreateFromQuaternion(const Fix64Quaternion& q) {
  const Fix64 xx = q.x * q.x, yy = q.y * q.y, zz = q.z * q.z;
  const Fix64 xy = q.x * q.y, zw = q.z * q.w, zx = q.z * q.x;
  const Fix64 yw = q.y * q.w, yz = q.y * q.z, xw = q.x * q.w;
  // A rotation only for a quaternion of length 1, as nothing is normalized here. A half turn about
  // z, (0, 0, 1, 0), gives the diagonal -1, -1, 1.
  return {1 - 2 * (yy + zz), 2 * (xy + zw), 2 * (zx - yw), 2 * (xy - zw),    1 - 2 * (zz + xx),
          2 * (yz + xw),     2 * (zx + yw), 2 * (yz - xw), 1 - 2 * (yy + xx)};
}

Fix64Matrix Fix64Matrix::CreateFromYawPitchRoll(Fix64 yaw, Fix64 pitch, Fix64 roll) {
  Fix64Quaternion quaternion;
  Fix64Quaternion::CreateFromYawPitchRoll(yaw, pitch, roll, quaternion);
  return CreateFromQuaternion(quaternion);
}

Fix64Matrix Fix64Matrix::CreateFromLookAt(const Fix64Vector& position, const Fix64Vector& target) {
  const Fix64Vector forward = (target - position).GetNormalized();
  const Fix64Vector right = (Fix64Vector::up % forward).GetNormalized();
  // The rows are where `Transform` takes the three axes, so z ends up on `forward`. The middle row
  // needs no normalizing, because `forward` and `right` are perpendicular and of length 1.
  return FromRows(right, forward % right, forward);
}

std::string Fix64Matrix::ToString() const {
  // Raw integers show every bit: the identity begins with 4294967296|0|0|0|4294967296.
  return Quarrow::Utils::Format("{0}|{1}|{2}|{3}|{4}|{5}|{6}|{7}|{8}", M11.GetRawValue(), M12.GetRawValue(),
                                M13.GetRawValue(), M21.GetRawValue(), M22.GetRawValue(), M23.GetRawValue(),
                                M31.GetRawValue(), M32.GetRawValue(), M33.GetRawValue());
}

void Fix64Math::Absolute(const Fix64Matrix& m, Fix64Matrix& result) {
  // `Fix64::MinValue` becomes `Fix64::MaxValue`, as its negation saturates.
  result = {Fix64::Abs(m.M11), Fix64::Abs(m.M12), Fix64::Abs(m.M13), Fix64::Abs(m.M21), Fix64::Abs(m.M22),
            Fix64::Abs(m.M23), Fix64::Abs(m.M31), Fix64::Abs(m.M32), Fix64::Abs(m.M33)};
}

}  // namespace KT::Utils
