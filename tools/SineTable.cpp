// Writes the sine table of Fix64 as the middle of an array: `sine_table <file>`.
//
// Every entry is the sine of a double, rounded to a double, times 2^32 without its fraction. The sines are
// computed with integers, so that every machine builds the same table.

#include <bit>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>

namespace {

constexpr int kEntries = 205887;
constexpr double kPi = 3.14159265358979323846;

/// A number below 4 with 120 bits after the point.
using Fixed = unsigned __int128;
constexpr int kFractionBits = 120;

constexpr std::uint64_t Low(Fixed value) {
  return static_cast<std::uint64_t>(value);
}
constexpr std::uint64_t High(Fixed value) {
  return static_cast<std::uint64_t>(value >> 64);
}

/// Rounded down; at most 2 units too small.
Fixed Multiply(Fixed a, Fixed b) {
  const Fixed middle = Fixed{High(a)} * Low(b) + Fixed{Low(a)} * High(b) + High(Fixed{Low(a)} * Low(b));
  return ((Fixed{High(a)} * High(b)) << 8) + (middle >> 56);
}

/// The Taylor series. Its terms shrink from the start on, and the error stays below 100 units.
Fixed Sine(Fixed angle) {
  const Fixed square = Multiply(angle, angle);
  Fixed sum = angle;
  Fixed term = angle;
  for (unsigned i = 2; term != 0; i += 2) {
    term = Multiply(term, square) / (i * (i + 1));
    sum = i % 4 == 2 ? sum - term : sum + term;
  }
  return sum;
}

std::int64_t Entry(int index) {
  if (index == 0) return 0;
  const double angle = index * kPi * 0.5 / (kEntries - 1.0);
  const Fixed sine = Sine(static_cast<Fixed>(std::ldexp(angle, kFractionBits)));

  const int width = High(sine) ? 128 - std::countl_zero(High(sine)) : 64 - std::countl_zero(Low(sine));
  const int dropped = width - 53;
  const Fixed half = Fixed{1} << (dropped - 1);
  const Fixed rest = sine & (2 * half - 1);
  if ((rest > half ? rest - half : half - rest) < 1000) {
    std::fprintf(stderr, "Too close to a half to be rounded: the sine of entry %d\n", index);
    std::exit(1);
  }
  const Fixed rounded = (sine + half) >> dropped;
  return static_cast<std::int64_t>(rounded >> (kFractionBits - 32 - dropped));
}

}  // namespace

int main(int count, char** arguments) {
  std::FILE* file = count == 2 ? std::fopen(arguments[1], "w") : nullptr;
  if (!file) return 1;
  for (int i = 0; i < kEntries; i++) {
    std::fprintf(file, "%lld,%c", static_cast<long long>(Entry(i)), i % 8 == 7 ? '\n' : ' ');
  }
  return std::fclose(file) == 0 ? 0 : 1;
}
