#include "framework/core/math/Fix64.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/core/Errors.h"

namespace KT {
namespace {

// The rules of the battle's arithmetic, step by step as both players agree on them. The quick forms of
// `Fix64` must give the same bits.
namespace Steps {

using Raw = std::int64_t;
using Unsigned = std::uint64_t;
constexpr Raw kMax = Fix64::MAX_VALUE;
constexpr Raw kMin = Fix64::MIN_VALUE;

Raw AddWithOverflow(Raw a, Raw b, bool& overflow) {
  const Raw sum = static_cast<Raw>(static_cast<Unsigned>(a) + static_cast<Unsigned>(b));
  overflow |= ((a ^ b ^ sum) & kMin) != 0;
  return sum;
}

Raw Multiply(Raw x, Raw y) {
  const Unsigned xLow = x & 0xFFFFFFFF;
  const Unsigned yLow = y & 0xFFFFFFFF;
  const Raw xHigh = x >> 32;
  const Raw yHigh = y >> 32;
  const Raw high = xHigh * yHigh;
  bool overflow = false;
  Raw sum = AddWithOverflow(static_cast<Raw>((xLow * yLow) >> 32), static_cast<Raw>(xLow) * yHigh, overflow);
  sum = AddWithOverflow(sum, xHigh * static_cast<Raw>(yLow), overflow);
  sum = AddWithOverflow(sum, static_cast<Raw>(static_cast<Unsigned>(high) << 32), overflow);

  const bool sameSign = (x < 0) == (y < 0);
  if (sameSign && (sum < 0 || (overflow && x > 0))) return kMax;
  if (!sameSign && sum > 0) return kMin;
  const Raw top = high >> 32;
  if (top != 0 && top != -1) return sameSign ? kMax : kMin;
  if (!sameSign) {
    const Raw larger = std::max(x, y);
    const Raw smaller = std::min(x, y);
    if (sum > smaller && smaller < -Fix64::ONE && larger > Fix64::ONE) return kMin;
  }
  return sum;
}

Raw Divide(Raw x, Raw y) {
  Unsigned rest = x < 0 ? -static_cast<Unsigned>(x) : x;
  Unsigned divisor = y < 0 ? -static_cast<Unsigned>(y) : y;
  const bool sameSign = (x < 0) == (y < 0);
  Unsigned quotient = 0;
  int position = 33;
  while ((divisor & 15) == 0 && position >= 4) {
    divisor >>= 4;
    position -= 4;
  }
  while (rest != 0 && position >= 0) {
    const int shift = std::min(std::countl_zero(rest), position);
    rest <<= shift;
    position -= shift;
    const Unsigned digit = rest / divisor;
    rest %= divisor;
    quotient += digit << position;
    if ((digit & ~(~Unsigned{0} >> position)) != 0) return sameSign ? kMax : kMin;
    rest <<= 1;
    position--;
  }
  const Raw result = static_cast<Raw>((quotient + 1) >> 1);
  return sameSign ? result : -result;
}

Raw Root(Raw x) {
  Unsigned rest = static_cast<Unsigned>(x);
  Unsigned root = 0;
  Unsigned bit = Unsigned{1} << 62;
  while (bit > rest) bit >>= 2;
  for (int pass = 0; pass < 2; pass++) {
    for (; bit != 0; bit >>= 2) {
      if (rest >= root + bit) {
        rest -= root + bit;
        root = (root >> 1) + bit;
      } else {
        root >>= 1;
      }
    }
    if (pass == 1) break;
    if (rest > 0xFFFFFFFF) {
      rest = ((rest - root) << 32) - 0x80000000;
      root = (root << 32) + 0x80000000;
    } else {
      rest <<= 32;
      root <<= 32;
    }
    bit = 1 << 30;
  }
  return static_cast<Raw>(rest > root ? root + 1 : root);
}

}  // namespace Steps

constexpr Fix64 Raw(std::int64_t raw) {
  return Fix64::FromRaw(raw);
}

void ExpectTheSameBits(std::int64_t x, std::int64_t y) {
  const std::int64_t product = (Raw(x) * Raw(y)).GetRawValue();
  if (product != Steps::Multiply(x, y)) ADD_FAILURE() << x << " * " << y << " gave " << product;
  if (y == 0) return;
  const std::int64_t quotient = (Raw(x) / Raw(y)).GetRawValue();
  if (quotient != Steps::Divide(x, y)) ADD_FAILURE() << x << " / " << y << " gave " << quotient;
}

void ExpectTheSameRoot(std::int64_t x) {
  const std::int64_t root = Fix64::Sqrt(Raw(x)).GetRawValue();
  if (root != Steps::Root(x)) ADD_FAILURE() << "The root of " << x << " gave " << root;
}

std::vector<std::int64_t> Edges() {
  std::vector<std::int64_t> edges = {0,           Fix64::MIN_VALUE, -9223372032559808513,
                                     -4294967297, Fix64::PI,        3037000499};
  for (int bit = 0; bit < 64; bit++) {
    const std::uint64_t power = std::uint64_t{1} << bit;
    for (const std::uint64_t near : {power - 2, power - 1, power, power + 1, power + (power >> 1)}) {
      edges.push_back(static_cast<std::int64_t>(near));
      edges.push_back(static_cast<std::int64_t>(-near));
    }
  }
  return edges;
}

TEST(Fix64, QuickFormsGiveTheAgreedBits) {
  const std::vector<std::int64_t> edges = Edges();
  for (const std::int64_t x : edges) {
    for (const std::int64_t y : edges) ExpectTheSameBits(x, y);
    if (x >= 0) ExpectTheSameRoot(x);
  }
  std::mt19937_64 random(7);
  for (int i = 0; i < 2'000'000; i++) {
    // All sizes are as likely as each other; every fourth pair has a product near the limits.
    const int size = static_cast<int>(random() % 63);
    const auto x = static_cast<std::int64_t>(random()) >> size;
    const auto y =
        static_cast<std::int64_t>(random()) >> (i % 4 == 0 ? std::max(0, 31 - size) : random() % 63);
    ExpectTheSameBits(x, y);
    if (x >= 0) ExpectTheSameRoot(x);
  }
}

TEST(Fix64, Saturates) {
  const Fix64 max = Fix64::MaxValue;
  const Fix64 min = Fix64::MinValue;
  EXPECT_EQ(max + 1, max);
  EXPECT_EQ(min - 1, min);
  EXPECT_EQ(0 - min, max);
  EXPECT_EQ(-min, max);
  EXPECT_EQ(Fix64::Abs(min), max);
  EXPECT_EQ(Fix64::FastAbs(min), min);
  EXPECT_EQ(min * -1, max);
  EXPECT_EQ(min * 1, min);
  EXPECT_EQ(max * 2, max);
  EXPECT_EQ(max * -2, min);
  EXPECT_EQ(min / -1, max);
  EXPECT_EQ(max / Fix64::Precision, max);
  EXPECT_EQ(Fix64::Ceiling(max), max);
  EXPECT_EQ(Fix64::Round(max), max);
  // The whole parts decide, though the product would just fit.
  EXPECT_EQ(Raw(-9223372032559808513) * Raw(-4294967297), max);
  EXPECT_EQ(Raw(-4294967297) * Raw(-9223372032559808513), max);
}

TEST(Fix64, Rounds) {
  EXPECT_EQ(Raw(1) * Raw(1), 0);
  EXPECT_EQ(Raw(-1) * Raw(1), Raw(-1));
  EXPECT_EQ(Raw(1) / 2, Raw(1));
  EXPECT_EQ(Raw(-1) / 2, Raw(-1));
  EXPECT_EQ(Raw(-3) / 2, Raw(-2));
  EXPECT_EQ(Fix64::One / 3, Raw(1431655765));
  EXPECT_EQ(1 / Fix64::MaxValue, Raw(2));

  const std::pair<double, int> halves[] = {{0.5, 0},  {1.5, 2},   {2.5, 2},  {3.5, 4},
                                           {-0.5, 0}, {-2.5, -2}, {1.75, 2}, {-1.25, -1}};
  for (const auto& [value, whole] : halves) EXPECT_EQ(Fix64::Round(Fix64(value)), whole) << value;
  EXPECT_EQ(Fix64::Floor(Fix64(-0.5)), -1);
  EXPECT_EQ(Fix64::Ceiling(Fix64(-0.5)), 0);
  EXPECT_EQ(Fix64::Ceiling(Fix64(0.25)), 1);
}

TEST(Fix64, Converts) {
  static_assert(!std::is_convertible_v<Fix64, int> && !std::is_convertible_v<double, Fix64>);
  static_assert(!std::is_constructible_v<bool, Fix64>);
  EXPECT_EQ(int(Fix64(-0.5)), -1);
  EXPECT_EQ(int(Fix64(2.99)), 2);
  EXPECT_EQ(Fix64((std::int64_t{1} << 32) + 5), 5);
  EXPECT_EQ(Fix64(std::ldexp(-1.0, -33)), 0);
  EXPECT_EQ(float(Fix64(-2.25f)), -2.25f);
  EXPECT_EQ(Raw(0x0000000100000002).GetHashCode(), 3);
  EXPECT_EQ(Raw(-1).GetHashCode(), 0);
  EXPECT_EQ(Fix64(3).CompareTo(4), -1);
}

TEST(Fix64, RefusesWhatHasNoResult) {
  EXPECT_THROW(Fix64(0) / Fix64(0), Engine::DivideByZeroError);
  EXPECT_THROW(Fix64(1) % Fix64(0), Engine::DivideByZeroError);
  EXPECT_THROW(Fix64::Sqrt(Raw(-1)), Engine::ArgumentError);
}

TEST(Fix64, KnowsTheCircle) {
  const std::pair<int, std::int64_t> entries[] = {{0, 0},
                                                  {1, 32768},
                                                  {2, 65536},
                                                  {1000, 32767907},
                                                  {102943, 3037000499},
                                                  {187000, 4250458645},
                                                  {205885, 4294967295},
                                                  {205886, 4294967296}};
  for (const auto& [index, value] : entries) EXPECT_EQ(Fix64::SinLut[index], value) << index;
  EXPECT_TRUE(std::is_sorted(std::begin(Fix64::SinLut), std::end(Fix64::SinLut)));
  EXPECT_EQ(Fix64::LutInterval.GetRawValue(), 562946081331096);

  using Function = Fix64 (*)(Fix64);
  const std::tuple<Function, Fix64, std::int64_t> values[] = {{Fix64::Sin, Fix64::PiOver2, Fix64::ONE},
                                                              {Fix64::Sin, Fix64::Pi, 0},
                                                              {Fix64::Sin, -Fix64::Pi, 0},
                                                              {Fix64::Sin, Fix64::PiTimes2, 0},
                                                              {Fix64::Sin, -Fix64::PiOver2, -Fix64::ONE},
                                                              {Fix64::Sin, 1, 3614090360},
                                                              {Fix64::Sin, Raw(2248839617), 2147483647},
                                                              {Fix64::Sin, Raw(3373259426), 3037000498},
                                                              {Fix64::Sin, Fix64::MaxValue, -4168140364},
                                                              {Fix64::Sin, Fix64::MinValue, 4168140363},
                                                              {Fix64::Cos, 0, Fix64::ONE},
                                                              {Fix64::Cos, Fix64::Pi, -Fix64::ONE},
                                                              {Fix64::Cos, 1, 2320580733},
                                                              {Fix64::Cos, Raw(3373259426), 3037000499},
                                                              {Fix64::FastSin, 1, 3614106321}};
  for (const auto& [function, angle, raw] : values) EXPECT_EQ(function(angle).GetRawValue(), raw) << angle;

  EXPECT_EQ(Fix64::Atan2(1, 1), Raw(3391075651));
  EXPECT_EQ(Fix64::Atan2(1, -1), Raw(10101962053));
  EXPECT_EQ(Fix64::Atan2(-1, -1), Raw(-10101962053));
  EXPECT_EQ(Fix64::Atan2(0, -1), Fix64::Pi);
  EXPECT_EQ(Fix64::Atan2(0, 0), 0);
  EXPECT_EQ(Fix64::Atan2(1, 0), Fix64::PiOver2);
  EXPECT_EQ(Fix64::Atan2(-1, Fix64::Precision), -Fix64::PiOver2);
}

TEST(Fix64, WritesItselfInAGivenFormat) {
  const std::tuple<Fix64, const char*, const char*> texts[] = {{1, "F10", "1.0000000000"},
                                                               {-Fix64::Half, "F10", "-0.5000000000"},
                                                               {Raw(-1), "F10", "-0.0000000002"},
                                                               {Raw(-1), "F2", "0.00"},
                                                               {Fix64(2.5), "0", "3"},
                                                               {Fix64(-2.5), "0", "-3"},
                                                               {Fix64(-0.25), "0", "0"},
                                                               {Fix64(12.25), "0.#", "12.3"},
                                                               {Fix64(12.04), "0.#", "12"},
                                                               {Fix64(9.99), "0.#", "10"},
                                                               {Fix64(1.5), "0.0##", "1.5"},
                                                               {Fix64::MinValue, "0", "-2147483648"}};
  for (const auto& [value, format, text] : texts) EXPECT_EQ(value.ToString(format), text) << format;
}

}  // namespace
}  // namespace KT
