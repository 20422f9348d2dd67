#include "framework/core/math/Fix64.h"

#include <array>
#include <bit>
#include <ostream>

#include "engine/core/Errors.h"
#include "framework/core/text/Decimal.h"

namespace KT {

const std::int64_t Fix64::SinLut[LUT_SIZE] = {
#include "SineTable.inc"
};

void Fix64::ThrowDivideByZero() {
  throw Engine::DivideByZeroError("A Fix64 divided by zero");
}

namespace {

/// The first eight bits of a root, by the first eight of a number that begins with 01, 10 or 11.
constexpr auto kRoots = [] {
  std::array<std::uint8_t, 256 - 64> roots{};
  int root = 128;
  for (int i = 0; i < static_cast<int>(roots.size()); i++) {
    const int middle = (64 + i) * 256 + 128;
    while (root < 255 && root * (root + 1) < middle) root++;
    roots[static_cast<std::size_t>(i)] = static_cast<std::uint8_t>(root);
  }
  return roots;
}();

}  // namespace

Fix64 Fix64::Sqrt(Fix64 x) {
  if (x._rawValue < 0) throw Engine::ArgumentError("Negative value passed to Sqrt: x");
  if (x._rawValue == 0) return x;
  const auto raw = static_cast<std::uint64_t>(x._rawValue);

  // The root of the number moved to the top of its 64 bits, each line doubling the bits that are right.
  const int half = std::countl_zero(raw) / 2;
  const std::uint64_t top = raw << (2 * half);
  std::uint64_t root = kRoots[(top >> 56) - 64];
  root = (root << 7) + (top >> 41) / root;
  root = (root << 15) + (top >> 17) / root;
  const auto error = static_cast<std::int64_t>(top - root * root);
  root = (root << 16) + static_cast<std::uint64_t>(error * (1 << 15) / static_cast<std::int64_t>(root));

  // The raw value sought is the root of raw * 2^32. It may still be one off; the low 64 bits tell.
  auto result = static_cast<std::int64_t>(root >> half);
  const auto rest = static_cast<std::int64_t>((raw << 32) - static_cast<std::uint64_t>(result) * result);
  if (rest > result)
    result++;
  else if (rest <= -result)
    result--;
  return FromRaw(result);
}

/// Where the sine of an angle is found in the first quarter of the turn.
struct Fix64::TablePlace {
  std::int64_t Angle;
  bool IsMirrored;
  bool IsNegative;

  std::int64_t At(std::int64_t index) const { return SinLut[IsMirrored ? LUT_SIZE - 1 - index : index]; }
  Fix64 Signed(std::int64_t raw) const { return FromRaw(IsNegative ? -raw : raw); }
};

Fix64::TablePlace Fix64::FindInTable(std::int64_t angle) {
  std::int64_t rest = angle % PI_TIMES_2;
  if (angle < 0) rest += PI_TIMES_2;
  const bool isNegative = rest >= PI;
  // A whole turn is one longer than two halves.
  while (rest >= PI) rest -= PI;
  const bool isMirrored = rest >= PI_OVER_2;
  return {isMirrored ? rest - PI_OVER_2 : rest, isMirrored, isNegative};
}

Fix64 Fix64::Sin(Fix64 x) {
  const TablePlace place = FindInTable(x._rawValue);
  const Fix64 scaled = FastMul(FromRaw(place.Angle), LutInterval);
  const Fix64 nearest = Round(scaled);
  const Fix64 error = scaled - nearest;
  const auto index = static_cast<std::int64_t>(nearest);
  const std::int64_t value = place.At(index);
  const std::int64_t neighbour = place.At(index + Sign(error));
  const std::int64_t delta = FastMul(error, FastAbs(FromRaw(value - neighbour)))._rawValue;
  return place.Signed(place.IsMirrored ? value - delta : value + delta);
}

Fix64 Fix64::FastSin(Fix64 x) {
  const TablePlace place = FindInTable(x._rawValue);
  return place.Signed(place.At(std::min(place.Angle >> 15, LUT_SIZE - 1)));
}

namespace {

/// Moves a cosine's angle to where the sine has its value, without leaving the range.
Fix64 QuarterTurnOn(Fix64 x) {
  return Fix64::FastAdd(x, x > 0 ? Fix64::FromRaw(-Fix64::PI - Fix64::PI_OVER_2) : Fix64::PiOver2);
}

}  // namespace

Fix64 Fix64::Cos(Fix64 x) {
  return Sin(QuarterTurnOn(x));
}
Fix64 Fix64::FastCos(Fix64 x) {
  return FastSin(QuarterTurnOn(x));
}

Fix64 Fix64::Atan2(Fix64 y, Fix64 x) {
  constexpr Fix64 kFactor = FromRaw(1202590842);  // 0.28
  if (x == 0) return Sign(y) * PiOver2;
  const Fix64 z = y / x;
  if (One + kFactor * z * z == MaxValue) return y < 0 ? -PiOver2 : PiOver2;
  if (Abs(z) < One) {
    const Fix64 angle = z / (One + kFactor * z * z);
    if (x > 0) return angle;
    return y < 0 ? angle - Pi : angle + Pi;
  }
  const Fix64 angle = PiOver2 - z / (z * z + kFactor);
  return y < 0 ? angle - Pi : angle;
}

std::string Fix64::ToString(std::string_view format) const {
  const std::uint64_t magnitude = Magnitude(_rawValue);
  std::string digits = std::to_string(magnitude >> FRACTIONAL_PLACES);
  const int point = static_cast<int>(digits.size());
  constexpr std::uint64_t kMask = ONE - 1;
  for (std::uint64_t rest = magnitude & kMask; rest != 0; rest &= kMask) {
    rest *= 10;
    digits += static_cast<char>('0' + (rest >> FRACTIONAL_PLACES));
  }
  return Quarrow::Utils::Decimal(_rawValue < 0, std::move(digits), point).ToString(format);
}

std::ostream& operator<<(std::ostream& out, Fix64 value) {
  return out << value.ToString();
}

}  // namespace KT
