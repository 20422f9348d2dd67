#include "framework/core/math/Fix64Vector.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"

namespace KT {
namespace {

constexpr Fix64 FromRaw(std::int64_t raw) {
  return Fix64::FromRaw(raw);
}

TEST(Fix64Vector, MeasuresLength) {
  const Fix64Vector side(3, 4, 0);
  EXPECT_EQ(side.GetSqrMagnitude(), 25);
  EXPECT_EQ(side.GetMagnitude(), 5);
  EXPECT_EQ(Fix64Vector::Distance({}, side), 5);
  EXPECT_EQ(side.GetNormalized(), Fix64Vector(FromRaw(2576980377), FromRaw(3435973836), 0));
  EXPECT_TRUE(Fix64Vector(FromRaw(1), 0, 0).IsZero());
  EXPECT_TRUE(Fix64Vector(Fix64(0.03), 0, 0).IsNearlyZero());
  EXPECT_FALSE(Fix64Vector(Fix64(0.032), 0, 0).IsNearlyZero());

  Fix64Vector none;
  EXPECT_THROW(none.Normalize(), Engine::DivideByZeroError);
  EXPECT_THROW(side / 0, Engine::DivideByZeroError);
}

TEST(Fix64Vector, ComputesByComponents) {
  const Fix64Vector a(1, 5, 2);
  const Fix64Vector b(1, 3, 4);
  EXPECT_EQ(a * b, 24);
  EXPECT_EQ(a % b, Fix64Vector(14, -2, -2));
  EXPECT_EQ(2 * a - b / 2, Fix64Vector(Fix64(1.5), Fix64(8.5), 2));
  EXPECT_EQ(Fix64Vector::Min(a, b), Fix64Vector(1, 3, 2));
  EXPECT_EQ(Fix64Vector::Max(a, b), Fix64Vector(1, 5, 4));
  EXPECT_EQ(Fix64Vector::Lerp(a, b, 0), a);
  EXPECT_EQ(Fix64Vector::Lerp(a, b, 1), b);
  EXPECT_EQ(Fix64Vector::Lerp(a, b, 2), Fix64Vector(1, 1, 6));

  Fix64Vector inPlace = a;
  Fix64Vector::Cross(inPlace, b, inPlace);
  EXPECT_EQ(inPlace, a % b);
  inPlace = a;
  inPlace.Scale(b);
  EXPECT_EQ(inPlace, Fix64Vector(1, 15, 8));
}

TEST(Fix64Vector, HashesAndWritesItself) {
  const Fix64 a = FromRaw(123456789012);
  const Fix64 b = FromRaw(-42);
  EXPECT_EQ(Fix64Vector(a, b, 7).GetHashCode(), Fix64Vector(7, a, b).GetHashCode());
  EXPECT_EQ(Fix64Vector(a, a, 0).GetHashCode(), 0);
  EXPECT_EQ(Fix64Vector(1, 0, -Fix64::Half).ToString(), "(1.0000000000, 0.0000000000, -0.5000000000)");
}

TEST(Fix64Math, ClampsAndTurnsDegrees) {
  EXPECT_EQ(Fix64Math::Deg2Rad(180), FromRaw(13493037780));
  EXPECT_EQ(Fix64Math::Deg2Rad(90), FromRaw(6746518890));
  EXPECT_EQ(Fix64Math::Clamp(5, 10, 0), 10);
  EXPECT_EQ(Fix64Math::Clamp(-1, 0, 10), 0);
  EXPECT_EQ(Fix64Math::Clamp(11, 0, 10), 10);
  EXPECT_EQ(Fix64Math::Max(1, 3, 2), 3);
}

}  // namespace
}  // namespace KT
