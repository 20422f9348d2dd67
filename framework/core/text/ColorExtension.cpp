#include "framework/core/text/ColorExtension.h"

namespace Quarrow::Render::ColorExtension {

std::string ColorToHex(const Engine::Color& color) {
  return color.ToText();
}

Engine::Color HexToColor(std::string_view hex) {
  const Engine::Color unreadable{255, 0, 255, 255};
  return hex.starts_with('#') ? Engine::Color::Parse(hex).value_or(unreadable) : unreadable;
}

}  // namespace Quarrow::Render::ColorExtension
