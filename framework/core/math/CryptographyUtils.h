#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Quarrow::Utils::CryptographyUtils {

/// Folds a value's hash into that of the values before it. The order counts, and the result is the same on
/// every machine: players compare the state of their battle by it.
constexpr std::int32_t HashCombine(std::int32_t combined, std::int32_t hash) {
  const auto bits = static_cast<std::uint32_t>(combined);
  const auto right = static_cast<std::uint32_t>(combined >> 2);
  return static_cast<std::int32_t>(bits ^
                                   (static_cast<std::uint32_t>(hash) + (bits << 6) + right + 486187739u));
}

/// The SHA-256 of the text in UTF-16, the lower byte first: eight groups of eight digits, joined by "-".
std::string GetHashSha256(std::string_view text);

}  // namespace Quarrow::Utils::CryptographyUtils
