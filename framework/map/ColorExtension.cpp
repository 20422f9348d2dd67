/*
 * Turns colors into text and back; text that can't be parsed gives opaque magenta, not an error.
 */
#include "framework/map/ColorExtension.h"

namespace Quarrow::Render::ColorExtension {

std::string ColorToHex(const Engine::Color& color) { return color.ToText(); }

Engine::Color HexToColor(std::string_view hex) {
  return Engine::Color::Parse(hex).value_or(Engine::Color{255, 0, 255, 255});
}

}  // namespace Quarrow::Render::ColorExtension
