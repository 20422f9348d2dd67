#pragma once

#include <string>
#include <string_view>

#include "engine/core/math/Color.h"

namespace Quarrow::Render::ColorExtension {

/// Red, green, blue and alpha as eight upper-case hexadecimal digits, without a "#".
std::string ColorToHex(const Engine::Color& color);

/// Text that is no colour gives a magenta far above full intensity, which nobody overlooks.
Engine::Color HexToColor(std::string_view hex);

}  // namespace Quarrow::Render::ColorExtension
