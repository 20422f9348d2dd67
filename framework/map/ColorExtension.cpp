#include "framework/map/ColorExtension.h"

#include <algorithm>
#include <cmath>

namespace Quarrow::Render::ColorExtension {

std::string ColorToHex(const Engine::Color& color) {
  constexpr char digits[] = "0123456789ABCDEF";
  std::string hex;
  for (const float part : {color.Red, color.Green, color.Blue, color.Alpha}) {
    const int value = static_cast<int>(std::clamp(std::nearbyint(part * 255), 0.0f, 255.0f));
    hex += digits[value / 16];
    hex += digits[value % 16];
  }
  return hex;
}

Engine::Color HexToColor(std::string_view hex) {
  return Engine::ParseColor(hex).value_or(Engine::Color{255, 0, 255, 255});
}

}  // namespace Quarrow::Render::ColorExtension
