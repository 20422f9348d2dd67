/*
 * Defines the three-component vector on which fixed-point geometry is built, together with its
 * constants. The operators hold the arithmetic, and the named, in-place and result-parameter forms
 * pass on to them or to a returning overload, so every form of an operation rounds in the same
 * way. Lengths all start from `GetSqrMagnitude`, and normalizing goes through `GetMagnitude`. A
 * change to one of these basic functions therefore changes the results of everything above it.
 */
#pragma once

#include <utility>

#include "framework/core/math/Fix64Math.h"

namespace KT::Utils {

/// A point or direction of the battle. Everything is computed with `Fix64`, in a fixed order, so that it is
/// the same on every machine.
///
/// `a * b` is the dot product and `a % b` the cross product.
class Fix64Vector {
 public:
  Fix64 x;
  Fix64 y;
  Fix64 z;

  /// A vector whose squared length is below this is nearly zero.
  static constexpr Fix64 ZeroEpsilonSq = Fix64Math::Epsilon;
  static const Fix64Vector one;
  static const Fix64Vector zero;
  static const Fix64Vector left;
  static const Fix64Vector right;
  static const Fix64Vector up;
  static const Fix64Vector down;
  static const Fix64Vector back;
  static const Fix64Vector forward;
  static const Fix64Vector MinValue;
  static const Fix64Vector MaxValue;
  static const Fix64Vector Arbitrary;
  static const Fix64Vector InternalZero;

  // Each component takes the default of `Fix64`. `zero` and `MakeZero` are built this way and
  // depend on that default.
  constexpr Fix64Vector() = default;
  constexpr Fix64Vector(Fix64 x, Fix64 y, Fix64 z) : x(x), y(y), z(z) {}
  // Explicit, so that a single number never turns into a vector unnoticed, for example where a
  // factor was meant.
  explicit constexpr Fix64Vector(Fix64 all) : x(all), y(all), z(all) {}

  constexpr void Set(Fix64 newX, Fix64 newY, Fix64 newZ) { *this = {newX, newY, newZ}; }
  constexpr void MakeZero() { *this = {}; }

  // Needs no root and so can be used in constant expressions, unlike `GetMagnitude`. The squares
  // must fit into `Fix64`, which limits the components far more than their own range does.
  constexpr Fix64 GetSqrMagnitude() const { return x * x + y * y + z * z; }
  Fix64 GetMagnitude() const { return Fix64::Sqrt(GetSqrMagnitude()); }
  /// A copy of length 1. Throws `DivideByZeroError` for a vector without length.
  Fix64Vector GetNormalized() const { return *this * (Fix64::One / GetMagnitude()); }
  // Tests the squared length, not the components. Squares of very small fixed-point numbers can
  // round to 0, so this may hold for a vector that differs from `zero`. Where it holds,
  // `GetNormalized` would divide by zero.
  constexpr bool IsZero() const { return GetSqrMagnitude() == 0; }
  // Both sides are squares: the limit for the length itself is the root of `ZeroEpsilonSq`. A
  // vector exactly at the limit does not count as nearly zero.
  constexpr bool IsNearlyZero() const { return GetSqrMagnitude() < ZeroEpsilonSq; }

  friend constexpr Fix64Vector operator+(const Fix64Vector& a, const Fix64Vector& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
  }
  friend constexpr Fix64Vector operator-(const Fix64Vector& a, const Fix64Vector& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
  }
  constexpr Fix64Vector operator-() const { return {-x, -y, -z}; }
  // `*` and `%` have equal precedence and group from the left. So a * b * c scales c by the dot
  // product of a and b, and a % b * c is the dot product of the cross product with c.
  friend constexpr Fix64 operator*(const Fix64Vector& a, const Fix64Vector& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
  }
  friend constexpr Fix64Vector operator*(const Fix64Vector& a, Fix64 factor) {
    return {a.x * factor, a.y * factor, a.z * factor};
  }
  // Passes on to the other order, so that both give the same digits.
  friend constexpr Fix64Vector operator*(Fix64 factor, const Fix64Vector& a) { return a * factor; }
  // Divides each component by itself. Multiplying by a reciprocal, as `GetNormalized` does, rounds
  // at other places and can give different last digits, so the two are not interchangeable.
  friend constexpr Fix64Vector operator/(const Fix64Vector& a, Fix64 divisor) {
    return {a.x / divisor, a.y / divisor, a.z / divisor};
  }
  // right % up is (0 * 0 - 0 * 1, 0 * 0 - 1 * 0, 1 * 1 - 0 * 0) = (0, 0, 1), which is `forward`.
  // Swapping the operands gives `back`.
  friend constexpr Fix64Vector operator%(const Fix64Vector& a, const Fix64Vector& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
  }
  // The compound operators compute the whole new vector first and then assign it, so `other` may
  // be this same vector.
  constexpr Fix64Vector& operator+=(const Fix64Vector& other) { return *this = *this + other; }
  constexpr Fix64Vector& operator-=(const Fix64Vector& other) { return *this = *this - other; }
  constexpr Fix64Vector& operator*=(Fix64 factor) { return *this = *this * factor; }
  constexpr Fix64Vector& operator/=(Fix64 divisor) { return *this = *this / divisor; }
  // Exact comparison without tolerance; results that reached the same point by different roundings
  // can be unequal.
  friend constexpr bool operator==(const Fix64Vector&, const Fix64Vector&) = default;
  constexpr bool Equals(const Fix64Vector& other) const { return *this == other; }

  // Calls the static overload with two operands, and multiplies by a vector, not by a number.
  constexpr void Scale(const Fix64Vector& other) { *this = Scale(*this, other); }
  constexpr void Negate() { *this = -*this; }
  /// Leaves the vector as it is when it throws.
  void Normalize() { *this = GetNormalized(); }

  static constexpr Fix64 Dot(const Fix64Vector& a, const Fix64Vector& b) { return a * b; }
  static constexpr Fix64Vector Cross(const Fix64Vector& a, const Fix64Vector& b) { return a % b; }
  static constexpr Fix64Vector Add(const Fix64Vector& a, const Fix64Vector& b) { return a + b; }
  static constexpr Fix64Vector Subtract(const Fix64Vector& a, const Fix64Vector& b) { return a - b; }
  static constexpr Fix64Vector Multiply(const Fix64Vector& a, Fix64 factor) { return a * factor; }
  static constexpr Fix64Vector Divide(const Fix64Vector& a, Fix64 divisor) { return a / divisor; }
  static constexpr Fix64Vector Negate(const Fix64Vector& a) { return -a; }
  static Fix64Vector Normalize(const Fix64Vector& a) { return a.GetNormalized(); }
  /// Multiplies component by component.
  static constexpr Fix64Vector Scale(const Fix64Vector& a, const Fix64Vector& b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
  }
  // Works on each component alone, so the result can be neither operand: (1, 5, 0) and (3, 2, 0)
  // give (1, 2, 0). Together with `Max` this yields the corners of the box around two points.
  static constexpr Fix64Vector Min(const Fix64Vector& a, const Fix64Vector& b) {
    return {Fix64Math::Min(a.x, b.x), Fix64Math::Min(a.y, b.y), Fix64Math::Min(a.z, b.z)};
  }
  static constexpr Fix64Vector Max(const Fix64Vector& a, const Fix64Vector& b) {
    return {Fix64Math::Max(a.x, b.x), Fix64Math::Max(a.y, b.y), Fix64Math::Max(a.z, b.z)};
  }
  /// `percent` may lie outside 0 to 1.
  static constexpr Fix64Vector Lerp(const Fix64Vector& from, const Fix64Vector& to, Fix64 percent) {
    // `percent` is a fraction, not a number out of 100: from 2 to 10 at 0.25 gives 2 + 8 * 0.25 =
    // 4. At 0 the result is `from` and at 1 it is `to`. The difference `to - from` must fit into
    // `Fix64` even when both ends do.
    return from + (to - from) * percent;
  }
  // The points (1, 2, 2) and (0, 0, 0) have the squared distance 9 and so the distance 3.
  static Fix64 Distance(const Fix64Vector& a, const Fix64Vector& b) { return (a - b).GetMagnitude(); }
  static constexpr void Swap(Fix64Vector& a, Fix64Vector& b) { std::swap(a, b); }

  // The same for callers that keep their vectors in place; the result may be one of the operands.
  static constexpr void Dot(const Fix64Vector& a, const Fix64Vector& b, Fix64& result) { result = a * b; }
  static constexpr void Cross(const Fix64Vector& a, const Fix64Vector& b, Fix64Vector& result) {
    // Cross products read every component of both operands more than once. Writing straight into
    // `result` would spoil them when it is `a` or `b`; the finished temporary prevents that.
    result = a % b;
  }
  static constexpr void Add(const Fix64Vector& a, const Fix64Vector& b, Fix64Vector& result) {
    result = a + b;
  }
  static constexpr void Subtract(const Fix64Vector& a, const Fix64Vector& b, Fix64Vector& result) {
    result = a - b;
  }
  static constexpr void Multiply(const Fix64Vector& a, Fix64 factor, Fix64Vector& result) {
    result = a * factor;
  }
  static constexpr void Divide(const Fix64Vector& a, Fix64 divisor, Fix64Vector& result) {
    result = a / divisor;
  }
  static constexpr void Negate(const Fix64Vector& a, Fix64Vector& result) { result = -a; }
  static void Normalize(const Fix64Vector& a, Fix64Vector& result) { result = a.GetNormalized(); }
  static constexpr void Scale(const Fix64Vector& a, const Fix64Vector& b, Fix64Vector& result) {
    // Picks the returning overload by the number of arguments, as `Min` and `Max` below do.
    result = Scale(a, b);
  }
  static constexpr void Min(const Fix64Vector& a, const Fix64Vector& b, Fix64Vector& result) {
    result = Min(a, b);
  }
  static constexpr void Max(const Fix64Vector& a, const Fix64Vector& b, Fix64Vector& result) {
    result = Max(a, b);
  }

  /// The vector as a row, times the matrix.
  static Fix64Vector Transform(const Fix64Vector& position, const Fix64Matrix& matrix);
  static void Transform(const Fix64Vector& position, const Fix64Matrix& matrix, Fix64Vector& result);
  /// The same with the transposed matrix.
  static void TransposedTransform(const Fix64Vector& position, const Fix64Matrix& matrix,
                                  Fix64Vector& result);

  /// Part of the state that both players compare.
  constexpr std::int32_t GetHashCode() const { return x.GetHashCode() ^ y.GetHashCode() ^ z.GetHashCode(); }
  std::string ToString() const;
  friend std::ostream& operator<<(std::ostream& out, const Fix64Vector& value);
};

// The constants are defined after the class because a constexpr object needs its complete type.
// Being inline, they can stand in a header that many sources include.
inline constexpr Fix64Vector Fix64Vector::one{1, 1, 1};
inline constexpr Fix64Vector Fix64Vector::zero;
inline constexpr Fix64Vector Fix64Vector::left{-1, 0, 0};
inline constexpr Fix64Vector Fix64Vector::right{1, 0, 0};
inline constexpr Fix64Vector Fix64Vector::up{0, 1, 0};
inline constexpr Fix64Vector Fix64Vector::down{0, -1, 0};
inline constexpr Fix64Vector Fix64Vector::back{0, 0, -1};
// The axes are x to the right, y up and z forward, and each opposite constant is the exact
// negative.
inline constexpr Fix64Vector Fix64Vector::forward{0, 0, 1};
// Every component is the extreme value, so these suit as starting points: taking `Min` from
// `MaxValue` over a set of points leaves their least components.
inline constexpr Fix64Vector Fix64Vector::MinValue{Fix64::MinValue};
inline constexpr Fix64Vector Fix64Vector::MaxValue{Fix64::MaxValue};
// Copies of constants defined above, which must come first, as a constant expression can read only
// values already initialized.
inline constexpr Fix64Vector Fix64Vector::Arbitrary = one;
inline constexpr Fix64Vector Fix64Vector::InternalZero = zero;

}  // namespace KT::Utils

namespace KT {
using Utils::Fix64Vector;
}
