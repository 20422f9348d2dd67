/*
 * Draws random numbers from two separate sources. Plain numbers come from a Mersenne Twister kept
 * per thread, whose sequence follows from its seed; UUIDs and tokens take their bytes from OpenSSL
 * each time. `SetSeed` therefore makes the first kind repeatable and leaves the second untouched.
 */
#include "framework/core/math/RandomUtils.h"

#include <openssl/rand.h>

#include <random>

#include "engine/core/Errors.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomSeed.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::Utils::RandomUtils {
namespace {

template <std::size_t Size>
std::array<std::uint8_t, Size> SecureBytes() {
  std::array<std::uint8_t, Size> bytes;
  // `RAND_bytes` returns 1 only on success; otherwise the array must not be used, as it was never
  // filled.
  if (RAND_bytes(bytes.data(), Size) != 1)
    throw Engine::NotSupportedError("The device has no random numbers");
  return bytes;
}

std::mt19937& Generator() {
  // Every thread has its own generator, so seeding affects only the calling thread.
  thread_local std::mt19937 generator(static_cast<std::uint32_t>(GetRandomSeed()));
  return generator;
}

}  // namespace

void Init() {
  // Calling it once does the seeding now instead of at the first draw.
  Generator();
}
void InitRandomSeed() {
  Generator().seed(static_cast<std::uint32_t>(GetRandomSeed()));
}
void SetSeed(std::uint32_t seed) {
  Generator().seed(seed);
}
std::int32_t GetRandomSeed() {
  return std::bit_cast<std::int32_t>(SecureBytes<4>());
}

std::uint32_t GenerateUint() {
  return static_cast<std::uint32_t>(Generator()());
}

int Range(int minInclusive, int maxExclusive) {
  if (minInclusive >= maxExclusive) return minInclusive;
  // The distribution includes its upper end, hence the - 1: Range(1, 4) gives 1, 2 or 3.
  return std::uniform_int_distribution(minInclusive, maxExclusive - 1)(Generator());
}

float Range(float minInclusive, float maxInclusive) {
  // The share runs from 0 to 1 with both ends included, so the upper limit itself can come out.
  const double share = static_cast<double>(Generator()()) / std::mt19937::max();
  return static_cast<float>(minInclusive + (double{maxInclusive} - minInclusive) * share);
}

std::uint64_t GenerateUserId() {
  // The mask keeps the random part below the time: time 1 and random bits 5 give 2147483648 + 5.
  return static_cast<std::uint64_t>(TimeUtils::GetTimestamp()) << 31 | (GenerateUint() & 0x7FFFFFFF);
}

std::string GetUuid(char format) {
  constexpr std::string_view kFormats = "NDBP";
  if (kFormats.find(format) == std::string_view::npos) {
    throw Engine::FormatError(std::string("Not a format for a UUID: ") + format);
  }
  std::array<std::uint8_t, 16> bytes = SecureBytes<16>();
  // Version 4 of variant 1: made of random bits.
  bytes[6] = static_cast<std::uint8_t>((bytes[6] & 0x0F) | 0x40);
  bytes[8] = static_cast<std::uint8_t>((bytes[8] & 0x3F) | 0x80);
  std::string text;
  for (std::size_t i = 0; i < bytes.size(); i++) {
    // Hyphens before these bytes make groups of 8, 4, 4, 4 and 12 digits.
    if (format != 'N' && (i == 4 || i == 6 || i == 8 || i == 10)) text += '-';
    StringUtils::AppendHex(text, bytes[i]);
  }
  if (format == 'B') return '{' + text + '}';
  if (format == 'P') return '(' + text + ')';
  return text;
}

std::string GenerateSecurityToken() {
  return GetUuid('D');
}
std::string GenerateClientToken() {
  return GenerateSecurityToken();
}

}  // namespace Quarrow::Utils::RandomUtils
