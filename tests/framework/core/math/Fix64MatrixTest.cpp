#include "framework/core/math/Fix64Matrix.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "framework/core/math/Fix64Quaternion.h"

namespace KT {
namespace {

constexpr Fix64Matrix kCounting(1, 2, 3, 4, 5, 6, 7, 8, 9);

/// Whether no element is more than a millionth off.
bool IsNear(const Fix64Matrix& a, const Fix64Matrix& b) {
  const Fix64Matrix difference = a - b;
  for (int i = 0; i < 3; i++) {
    if (difference.GetRow(i).GetSqrMagnitude() > Fix64(1e-9)) return false;
  }
  return true;
}

TEST(Fix64Matrix, MovesVectors) {
  const Fix64Vector position(1, 10, 100);
  EXPECT_EQ(Fix64Vector::Transform(position, kCounting), Fix64Vector(741, 852, 963));
  Fix64Vector transposed;
  Fix64Vector::TransposedTransform(position, kCounting, transposed);
  EXPECT_EQ(transposed, Fix64Vector(321, 654, 987));
  EXPECT_EQ(position * kCounting, transposed);
}

TEST(Fix64Matrix, MultipliesAndInverts) {
  EXPECT_EQ(Fix64Matrix::Identity * kCounting, kCounting);
  EXPECT_EQ(kCounting * kCounting, Fix64Matrix(30, 36, 42, 66, 81, 96, 102, 126, 150));
  EXPECT_EQ(kCounting - kCounting, Fix64Matrix::Zero);
  EXPECT_EQ(Fix64Matrix::Identity.Determinant(), 1);
  EXPECT_EQ(kCounting.Trace(), 15);

  const Fix64Matrix matrix(2, 0, 1, 0, 4, 0, 0, 1, 2);
  Fix64Matrix inverse;
  Fix64Matrix::Invert(matrix, inverse);
  EXPECT_TRUE(IsNear(matrix * inverse, Fix64Matrix::Identity));
  EXPECT_TRUE(IsNear(matrix * Fix64Matrix::Inverse(matrix), Fix64Matrix::Identity));
  EXPECT_THROW(Fix64Matrix::Invert(Fix64Matrix::Zero, inverse), Engine::DivideByZeroError);
  EXPECT_EQ(Fix64Matrix::Inverse(Fix64Matrix::Zero).M23, Fix64::MaxValue);
}

TEST(Fix64Matrix, Rotates) {
  const Fix64 angle(0.7);
  EXPECT_EQ(Fix64Matrix::CreateRotationZ(0), Fix64Matrix::Identity);
  const std::pair<Fix64Vector, Fix64Matrix> axes[] = {
      {Fix64Vector::right, Fix64Matrix::CreateRotationX(angle)},
      {Fix64Vector::up, Fix64Matrix::CreateRotationY(angle)},
      {Fix64Vector::forward, Fix64Matrix::CreateRotationZ(angle)}};
  for (const auto& [axis, rotation] : axes) {
    EXPECT_TRUE(IsNear(Fix64Matrix::CreateFromAxisAngle(axis, angle), rotation)) << axis;
    EXPECT_TRUE(
        IsNear(Fix64Matrix::CreateFromQuaternion(Fix64Quaternion::CreateFromMatrix(rotation)), rotation))
        << axis;
  }
  EXPECT_TRUE(IsNear(Fix64Matrix::CreateFromYawPitchRoll(angle, 0, 0), axes[1].second));
  EXPECT_TRUE(IsNear(Fix64Matrix::CreateFromYawPitchRoll(0, angle, 0), axes[0].second));
  EXPECT_TRUE(IsNear(Fix64Matrix::CreateFromYawPitchRoll(0, 0, angle), axes[2].second));

  EXPECT_TRUE(IsNear(Fix64Matrix::CreateFromLookAt({}, {0, 0, 5}), Fix64Matrix::Identity));
  EXPECT_THROW(Fix64Matrix::CreateFromLookAt({}, {0, 5, 0}), Engine::DivideByZeroError);
}

TEST(Fix64Quaternion, StandsForHalfTurns) {
  EXPECT_EQ(Fix64Quaternion::CreateFromMatrix(Fix64Matrix::Identity), Fix64Quaternion::identity);
  // A half turn has a negative trace; its axis is the largest component.
  const std::pair<Fix64Matrix, Fix64Quaternion> halfTurns[] = {{{1, 0, 0, 0, -1, 0, 0, 0, -1}, {1, 0, 0, 0}},
                                                               {{-1, 0, 0, 0, 1, 0, 0, 0, -1}, {0, 1, 0, 0}},
                                                               {{-1, 0, 0, 0, -1, 0, 0, 0, 1}, {0, 0, 1, 0}}};
  for (const auto& [matrix, quaternion] : halfTurns) {
    EXPECT_EQ(Fix64Quaternion::CreateFromMatrix(matrix), quaternion);
    EXPECT_EQ(quaternion * quaternion, Fix64Quaternion(0, 0, 0, -1));
    EXPECT_EQ(quaternion * Fix64Quaternion::Conjugate(quaternion), Fix64Quaternion::identity);
  }
  Fix64Quaternion zero;
  EXPECT_THROW(zero.Normalize(), Engine::DivideByZeroError);
}

}  // namespace
}  // namespace KT
