#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/math/Vector.h"

namespace Engine {

class Data;
class FieldReader;

struct Color {
  float R = 1;
  float G = 1;
  float B = 1;
  float A = 1;

  static Color White() { return {}; }
  static Color Black() { return {0, 0, 0, 1}; }
  static Color Clear() { return {0, 0, 0, 0}; }
  /// From "RRGGBB" or "RRGGBBAA", with or without a "#" before it.
  static std::optional<Color> Parse(std::string_view text);

  /// "RRGGBBAA"
  std::string ToText() const;
  Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }

  friend bool operator==(const Color&, const Color&) = default;
  friend Color operator*(const Color& a, const Color& b) {
    return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A};
  }
};

/// The share is limited to 0 to 1.
Color Lerp(const Color& a, const Color& b, float share);

/// Files give colours as texts: `"#FFCC00"`.
void ReadValue(Color& value, const Data& data, FieldReader& reader);

}  // namespace Engine
