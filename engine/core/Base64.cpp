#include "engine/core/Base64.h"

#include <cstdint>

#include "engine/core/Errors.h"

namespace Engine {
namespace {

constexpr std::string_view kAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr char kPadding = '=';

}  // namespace

std::string ToBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  std::uint32_t bits = 0;
  int bitCount = 0;
  for (const char byte : bytes) {
    bits = bits << 8 | static_cast<unsigned char>(byte);
    for (bitCount += 8; bitCount >= 6; bitCount -= 6) text += kAlphabet[bits >> (bitCount - 6) & 63];
  }
  if (bitCount > 0) text += kAlphabet[bits << (6 - bitCount) & 63];
  while (text.size() % 4 != 0) text += kPadding;
  return text;
}

std::string FromBase64(std::string_view text) {
  std::string bytes;
  std::uint32_t bits = 0;
  int bitCount = 0;
  std::size_t length = 0;
  std::size_t padding = 0;
  for (const char sign : text) {
    if (sign == ' ' || sign == '\t' || sign == '\r' || sign == '\n') continue;
    length++;
    if (sign == kPadding) {
      padding++;
      continue;
    }
    const std::size_t value = kAlphabet.find(sign);
    if (value == kAlphabet.npos || padding > 0) throw FormatError("The text is not Base64");
    bits = bits << 6 | static_cast<std::uint32_t>(value);
    bitCount += 6;
    if (bitCount < 8) continue;
    bitCount -= 8;
    bytes += static_cast<char>(bits >> bitCount);
  }
  if (length % 4 != 0 || padding > 2) throw FormatError("The Base64 text has a wrong length");
  return bytes;
}

}  // namespace Engine
