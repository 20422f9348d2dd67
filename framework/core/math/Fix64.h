#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>

namespace KT {

template <class T>
concept WholeNumber = std::integral<T> && !std::same_as<std::remove_cv_t<T>, bool>;

/// The number of the battle: 31 whole bits, 32 fraction bits and a sign, with the same results on every
/// machine. The raw value is the number times 2^32.
///
/// Whole numbers become a `Fix64` by themselves; the way back is written out: `int(x)` rounds down.
/// What doesn't fit ends at `MaxValue` or `MinValue`, except where a function says that it wraps around.
class Fix64 {
 public:
  static constexpr std::int64_t MAX_VALUE = 0x7FFFFFFFFFFFFFFF;
  static constexpr std::int64_t MIN_VALUE = -MAX_VALUE - 1;
  static constexpr int NUM_BITS = 64;
  static constexpr int FRACTIONAL_PLACES = 32;
  static constexpr std::int64_t ONE = std::int64_t{1} << FRACTIONAL_PLACES;
  static constexpr std::int64_t PI = 0x3243F6A88;
  static constexpr std::int64_t PI_OVER_2 = 0x1921FB544;
  static constexpr std::int64_t PI_TIMES_2 = 0x6487ED511;
  static constexpr std::int64_t LUT_SIZE = PI_OVER_2 >> 15;

  static const Fix64 Precision;
  static const Fix64 MaxValue;
  static const Fix64 MinValue;
  static const Fix64 One;
  static const Fix64 Zero;
  static const Fix64 Half;
  static const Fix64 Pi;
  static const Fix64 PiOver2;
  static const Fix64 PiTimes2;
  static const Fix64 PiInv;
  static const Fix64 PiOver2Inv;
  /// Steps of the sine table in one radian.
  static const Fix64 LutInterval;
  /// Raw values of the sine from 0 to a quarter turn.
  static const std::int64_t SinLut[LUT_SIZE];

  constexpr Fix64() = default;
  /// Wraps around: only the low 32 bits of the number count.
  template <WholeNumber T>
  constexpr Fix64(T value)
      : _rawValue(static_cast<std::int64_t>(static_cast<std::uint64_t>(value) << FRACTIONAL_PLACES)) {}
  explicit constexpr Fix64(float value) : _rawValue(Truncate(value * float{ONE})) {}
  explicit constexpr Fix64(double value) : _rawValue(Truncate(value * double{ONE})) {}
  static constexpr Fix64 FromRaw(std::int64_t rawValue) {
    Fix64 result;
    result._rawValue = rawValue;
    return result;
  }

  constexpr std::int64_t GetRawValue() const { return _rawValue; }
  /// Rounds down: -0.5 gives -1.
  template <WholeNumber T>
  explicit constexpr operator T() const {
    return static_cast<T>(_rawValue >> FRACTIONAL_PLACES);
  }
  explicit constexpr operator float() const { return static_cast<float>(_rawValue) / float{ONE}; }
  explicit constexpr operator double() const { return static_cast<double>(_rawValue) / double{ONE}; }

  friend constexpr Fix64 operator+(Fix64 x, Fix64 y) {
    std::int64_t sum = 0;
    if (__builtin_add_overflow(x._rawValue, y._rawValue, &sum)) return Limit(x._rawValue < 0);
    return FromRaw(sum);
  }
  friend constexpr Fix64 operator-(Fix64 x, Fix64 y) {
    std::int64_t difference = 0;
    if (__builtin_sub_overflow(x._rawValue, y._rawValue, &difference)) return Limit(x._rawValue < 0);
    return FromRaw(difference);
  }
  constexpr Fix64 operator-() const { return FromRaw(_rawValue == MIN_VALUE ? MAX_VALUE : -_rawValue); }

  /// The exact product, rounded down.
  friend constexpr Fix64 operator*(Fix64 x, Fix64 y) {
    const Wide product = Wide{x._rawValue} * y._rawValue;
    // Below a quarter of the range nothing saturates.
    const auto top = static_cast<std::uint64_t>(product >> 64);
    if (top + (1u << 30) < (1u << 31)) [[likely]]
      return FromRaw(static_cast<std::int64_t>(product >> 32));
    return LimitProduct(x, y);
  }

  /// The exact quotient, rounded to the nearest, halves away from zero. Throws `DivideByZeroError`.
  friend constexpr Fix64 operator/(Fix64 x, Fix64 y) {
    if (y._rawValue == 0) ThrowDivideByZero();
    const bool isNegative = (x._rawValue < 0) != (y._rawValue < 0);
    const std::uint64_t dividend = Magnitude(x._rawValue);
    const std::uint64_t divisor = Magnitude(y._rawValue);
    if (dividend >> 31 >= divisor) return Limit(isNegative);
    // One bit more than needed, for rounding.
    const std::uint64_t doubled = dividend >> 31 == 0
                                      ? (dividend << 33) / divisor
                                      : static_cast<std::uint64_t>((UnsignedWide{dividend} << 33) / divisor);
    const auto quotient = static_cast<std::int64_t>((doubled + 1) >> 1);
    return FromRaw(isNegative ? -quotient : quotient);
  }

  /// Has the sign of `x`. Throws `DivideByZeroError`.
  friend constexpr Fix64 operator%(Fix64 x, Fix64 y) {
    if (y._rawValue == 0) ThrowDivideByZero();
    return FromRaw(y._rawValue == -1 ? 0 : x._rawValue % y._rawValue);
  }

  constexpr Fix64& operator+=(Fix64 other) { return *this = *this + other; }
  constexpr Fix64& operator-=(Fix64 other) { return *this = *this - other; }
  constexpr Fix64& operator*=(Fix64 other) { return *this = *this * other; }
  constexpr Fix64& operator/=(Fix64 other) { return *this = *this / other; }
  constexpr Fix64& operator%=(Fix64 other) { return *this = *this % other; }

  friend constexpr bool operator==(Fix64 x, Fix64 y) { return x._rawValue == y._rawValue; }
  friend constexpr std::strong_ordering operator<=>(Fix64 x, Fix64 y) { return x._rawValue <=> y._rawValue; }
  constexpr bool Equals(Fix64 other) const { return *this == other; }
  /// -1, 0 or 1.
  constexpr int CompareTo(Fix64 other) const { return (*this > other) - (*this < other); }
  /// Part of the state that both players compare.
  constexpr std::int32_t GetHashCode() const {
    return static_cast<std::int32_t>(_rawValue ^ (_rawValue >> 32));
  }

  // These wrap around instead of saturating.
  static constexpr Fix64 FastAdd(Fix64 x, Fix64 y) { return FromRaw(Wrap(x._rawValue, y._rawValue)); }
  static constexpr Fix64 FastSub(Fix64 x, Fix64 y) {
    return FromRaw(static_cast<std::int64_t>(static_cast<std::uint64_t>(x._rawValue) -
                                             static_cast<std::uint64_t>(y._rawValue)));
  }
  static constexpr Fix64 FastMul(Fix64 x, Fix64 y) {
    return FromRaw(static_cast<std::int64_t>((Wide{x._rawValue} * y._rawValue) >> 32));
  }
  static constexpr Fix64 FastMod(Fix64 x, Fix64 y) { return x % y; }
  static constexpr Fix64 FastAbs(Fix64 value) {
    return FromRaw(static_cast<std::int64_t>(Magnitude(value._rawValue)));
  }

  static constexpr Fix64 Floor(Fix64 value) { return FromRaw(value._rawValue & -ONE); }
  static constexpr Fix64 Ceiling(Fix64 value) {
    const Fix64 whole = Floor(value);
    return whole == value ? value : whole + FromRaw(ONE);
  }
  /// To the nearest whole number, halves to the even one.
  static constexpr Fix64 Round(Fix64 value) {
    const Fix64 whole = Floor(value);
    const std::int64_t fraction = value._rawValue - whole._rawValue;
    const bool isOdd = (whole._rawValue & ONE) != 0;
    return fraction > ONE / 2 || (fraction == ONE / 2 && isOdd) ? whole + FromRaw(ONE) : whole;
  }
  static constexpr Fix64 Abs(Fix64 value) { return value._rawValue < 0 ? -value : value; }
  static constexpr int Sign(Fix64 value) { return (value._rawValue > 0) - (value._rawValue < 0); }

  /// Rounded to the nearest. Throws `ArgumentError` for a negative number.
  static Fix64 Sqrt(Fix64 x);
  // Angles are in radians.
  static Fix64 Sin(Fix64 x);
  static Fix64 Cos(Fix64 x);
  /// The nearest entry of the table, without interpolation.
  static Fix64 FastSin(Fix64 x);
  static Fix64 FastCos(Fix64 x);
  /// An approximation: up to 0.005 off.
  static Fix64 Atan2(Fix64 y, Fix64 x);

  /// Ten digits after the point.
  std::string ToString() const { return ToString("F10"); }
  /// In a format of `Quarrow::Utils::Decimal`: "F10", "0", "0.#".
  std::string ToString(std::string_view format) const;
  friend std::ostream& operator<<(std::ostream& out, Fix64 value);

 private:
  using Wide = __int128;
  using UnsignedWide = unsigned __int128;

  [[noreturn]] static void ThrowDivideByZero();

  template <std::floating_point T>
  static constexpr std::int64_t Truncate(T scaled) {
    constexpr T kLimit = T{ONE} * T{ONE >> 1};
    if (scaled >= kLimit) return MAX_VALUE;
    if (scaled >= -kLimit) return static_cast<std::int64_t>(scaled);
    return scaled < 0 ? MIN_VALUE : 0;  // What is no number is 0.
  }
  static constexpr std::uint64_t Magnitude(std::int64_t raw) {
    return raw < 0 ? -static_cast<std::uint64_t>(raw) : static_cast<std::uint64_t>(raw);
  }
  static constexpr std::int64_t Wrap(std::int64_t a, std::int64_t b) {
    return static_cast<std::int64_t>(static_cast<std::uint64_t>(a) + static_cast<std::uint64_t>(b));
  }
  static constexpr Fix64 Limit(bool isNegative) { return FromRaw(isNegative ? MIN_VALUE : MAX_VALUE); }
  static constexpr Fix64 LimitProduct(Fix64 x, Fix64 y) {
    const Wide product = (Wide{x._rawValue} * y._rawValue) >> 32;
    if (product < MIN_VALUE) return Limit(true);
    // Two negative factors saturate by their whole parts, a little before the exact product does.
    const bool isWholePartTooLarge = (x._rawValue >> 32) * (y._rawValue >> 32) >= ONE;
    if (product > MAX_VALUE || isWholePartTooLarge) return Limit(false);
    return FromRaw(static_cast<std::int64_t>(product));
  }

  struct TablePlace;
  static TablePlace FindInTable(std::int64_t angle);

  std::int64_t _rawValue = 0;
};

inline constexpr Fix64 Fix64::Precision = FromRaw(1);
inline constexpr Fix64 Fix64::MaxValue = FromRaw(MAX_VALUE);
inline constexpr Fix64 Fix64::MinValue = FromRaw(MIN_VALUE);
inline constexpr Fix64 Fix64::One = FromRaw(ONE);
inline constexpr Fix64 Fix64::Zero;
inline constexpr Fix64 Fix64::Half = FromRaw(ONE / 2);
inline constexpr Fix64 Fix64::Pi = FromRaw(PI);
inline constexpr Fix64 Fix64::PiOver2 = FromRaw(PI_OVER_2);
inline constexpr Fix64 Fix64::PiTimes2 = FromRaw(PI_TIMES_2);
inline constexpr Fix64 Fix64::PiInv = FromRaw(0x517CC1B7);
inline constexpr Fix64 Fix64::PiOver2Inv = FromRaw(0xA2F9836E);
inline constexpr Fix64 Fix64::LutInterval = Fix64(LUT_SIZE - 1) / FromRaw(PI_OVER_2);

}  // namespace KT
