#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// What stands between the separators, empty pieces included.
std::vector<std::string> Split(std::string_view text, char separator);

// English ones, whatever the device's language.
constexpr bool IsLetter(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}
constexpr bool IsLetterOrDigit(char c) {
  return IsLetter(c) || (c >= '0' && c <= '9');
}

/// Changes English letters only, whatever the device's language.
std::string ToLower(std::string_view text);

/// `text` with everything but letters, digits and "-_.~!*'()" written as %XX.
std::string EscapeUrl(std::string_view text);
/// Appends a byte as %XX.
void AppendEscaped(std::string& text, char byte);

}  // namespace Engine
