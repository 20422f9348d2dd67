#pragma once

#include <optional>
#include <string_view>

namespace Engine {

/// Shares of full intensity, from 0 to 1; values outside are legal.
struct Color {
  float Red = 0, Green = 0, Blue = 0, Alpha = 1;

  friend bool operator==(const Color&, const Color&) = default;
};

/// The colour of "#RRGGBB" or "#RRGGBBAA"; nothing for any other text.
std::optional<Color> ParseColor(std::string_view text);

}  // namespace Engine
