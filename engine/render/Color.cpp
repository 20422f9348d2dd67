#include "engine/render/Color.h"

#include <charconv>

namespace Engine {

std::optional<Color> ParseColor(std::string_view text) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
  text.remove_prefix(1);
  Color color;
  float* const parts[] = {&color.Red, &color.Green, &color.Blue, &color.Alpha};
  for (std::size_t i = 0; i < text.size() / 2; ++i) {
    const char* digits = text.data() + 2 * i;
    unsigned char value = 0;
    if (std::from_chars(digits, digits + 2, value, 16).ptr != digits + 2) return std::nullopt;
    *parts[i] = static_cast<float>(value) / 255;
  }
  return color;
}

}  // namespace Engine
