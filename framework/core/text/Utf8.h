#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Texts are UTF-8; some formats speak of 16-bit units instead.
namespace Quarrow::Utils::Utf8 {

constexpr char32_t kReplacement = 0xFFFD;

/// The character at the front of the text, which is cut off. A byte that starts none gives U+FFFD.
char32_t Take(std::string_view& text);
/// A surrogate, which is half a character, becomes U+FFFD.
void Append(std::string& text, char32_t character);

constexpr bool IsHighSurrogate(char32_t unit) {
  return unit >= 0xD800 && unit < 0xDC00;
}
constexpr bool IsLowSurrogate(char32_t unit) {
  return unit >= 0xDC00 && unit < 0xE000;
}
constexpr char32_t Combine(char32_t high, char32_t low) {
  return 0x10000 + ((high - 0xD800) << 10) + (low - 0xDC00);
}
constexpr char32_t HighSurrogate(char32_t character) {
  return 0xD7C0 + (character >> 10);
}
constexpr char32_t LowSurrogate(char32_t character) {
  return 0xDC00 | (character & 0x3FF);
}

/// How many 16-bit units the text takes.
std::size_t CountUnits(std::string_view text);
/// Without blanks and invisible characters at both ends.
std::string_view Trim(std::string_view text);
/// The text with U+FFFD in place of what is no UTF-8.
std::string Repair(std::string_view bytes);

}  // namespace Quarrow::Utils::Utf8
