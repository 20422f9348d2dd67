#include "engine/core/math/Color.h"

#include <algorithm>
#include <charconv>
#include <cstdio>

#include "engine/core/Palette.h"

namespace Engine {

std::optional<Color> Color::Parse(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  if (text.size() != 6 && text.size() != 8) return std::nullopt;
  std::uint32_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  if (text.size() == 6) value = value << 8 | 0xFF;
  const auto part = [value](int shift) { return static_cast<float>(value >> shift & 0xFF) / 255; };
  return Color{part(24), part(16), part(8), part(0)};
}

std::string Color::ToText() const {
  const auto part = [](float value) {
    return static_cast<unsigned>(std::lround(std::clamp(value, 0.f, 1.f) * 255));
  };
  char text[9];
  std::snprintf(text, sizeof text, "%02X%02X%02X%02X", part(R), part(G), part(B), part(A));
  return text;
}

Color Lerp(const Color& a, const Color& b, float share) {
  share = std::clamp(share, 0.f, 1.f);
  return {Lerp(a.R, b.R, share), Lerp(a.G, b.G, share), Lerp(a.B, b.B, share), Lerp(a.A, b.A, share)};
}

void ReadValue(Color& value, const Data& data, FieldReader&) {
  const std::optional<Color> color = Palette::FindColor(data.AsText());
  if (!color) data.Fail("a colour of the palette, \"#RRGGBB\" or \"#RRGGBBAA\"");
  value = *color;
}

}  // namespace Engine
