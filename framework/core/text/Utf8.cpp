#include "framework/core/text/Utf8.h"

#include <algorithm>

namespace Quarrow::Utils::Utf8 {

char32_t Take(std::string_view& text) {
  const auto first = static_cast<std::uint8_t>(text.front());
  text.remove_prefix(1);
  if (first < 0x80) return first;
  const std::size_t more = first >= 0xC2 && first < 0xE0   ? 1
                           : first >= 0xE0 && first < 0xF0 ? 2
                           : first >= 0xF0 && first < 0xF5 ? 3
                                                           : 0;
  if (more == 0 || text.size() < more) return kReplacement;
  char32_t character = first & (0x3Fu >> more);
  for (std::size_t i = 0; i < more; i++) {
    const auto next = static_cast<std::uint8_t>(text[i]);
    if ((next & 0xC0) != 0x80) return kReplacement;
    character = character << 6 | (next & 0x3F);
  }
  constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
  const bool isSurrogate = character >= 0xD800 && character < 0xE000;
  if (character < kSmallest[more] || character > 0x10FFFF || isSurrogate) return kReplacement;
  text.remove_prefix(more);
  return character;
}

void Append(std::string& text, char32_t character) {
  if ((character >= 0xD800 && character < 0xE000) || character > 0x10FFFF) character = kReplacement;
  const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
  if (character < 0x80) {
    add(character);
    return;
  }
  if (character < 0x800) {
    add(0xC0 | character >> 6);
  } else {
    if (character < 0x10000) {
      add(0xE0 | character >> 12);
    } else {
      add(0xF0 | character >> 18);
      add(0x80 | (character >> 12 & 0x3F));
    }
    add(0x80 | (character >> 6 & 0x3F));
  }
  add(0x80 | (character & 0x3F));
}

std::size_t CountUnits(std::string_view text) {
  std::size_t units = 0;
  while (!text.empty()) units += Take(text) < 0x10000 ? 1 : 2;
  return units;
}

/// Blanks, control characters, what Unicode lets a font ignore, and letters that are drawn as nothing.
static bool IsInvisible(char32_t c) {
  constexpr std::pair<char32_t, char32_t> kRanges[] = {
      {0, U' '},         {0x7F, 0xA0},     {0xAD, 0xAD},     {0x34F, 0x34F},     {0x61C, 0x61C},
      {0x115F, 0x1160},  {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x2000, 0x200F},   {0x2028, 0x202F},
      {0x205F, 0x206F},  {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},   {0xFE00, 0xFE0F},
      {0xFEFF, 0xFEFF},  {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFF8}, {0x1BCA0, 0x1BCA3}, {0x1D173, 0x1D17A},
      {0xE0000, 0xE0FFF}};
  return std::ranges::any_of(kRanges,
                             [c](const auto& range) { return c >= range.first && c <= range.second; });
}

/// Chooses how the character before it looks: a heart in black or in colour, say.
static bool IsSelector(char32_t c) {
  return (c >= 0xFE00 && c <= 0xFE0F) || (c >= 0xE0000 && c <= 0xE0FFF);
}

std::string_view Trim(std::string_view text) {
  const std::string_view whole = text;
  std::size_t begin = whole.size(), end = whole.size();
  while (!text.empty()) {
    const std::size_t place = whole.size() - text.size();
    const char32_t character = Take(text);
    if (IsInvisible(character) && !(IsSelector(character) && place == end)) continue;
    begin = std::min(begin, place);
    end = whole.size() - text.size();
  }
  return whole.substr(begin, end - begin);
}

std::string Repair(std::string_view bytes) {
  std::string text;
  text.reserve(bytes.size());
  while (!bytes.empty()) {
    // Nearly all of a document is ASCII.
    const auto other =
        std::find_if(bytes.begin(), bytes.end(), [](char c) { return static_cast<signed char>(c) < 0; });
    const auto plain = static_cast<std::size_t>(other - bytes.begin());
    text += bytes.substr(0, plain);
    bytes.remove_prefix(plain);
    if (!bytes.empty()) Append(text, Take(bytes));
  }
  return text;
}

}  // namespace Quarrow::Utils::Utf8
