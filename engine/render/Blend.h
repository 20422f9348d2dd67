#pragma once

#include <algorithm>
#include <span>

#include "engine/core/math/Color.h"

namespace Engine {

/// The colour at a share from 0 to 1 of an even blend through one or more colours.
inline Color Blend(std::span<const Color> colors, float share) {
  if (colors.size() == 1) return colors[0];
  const float place = share * static_cast<float>(colors.size() - 1);
  const std::size_t from = std::min(static_cast<std::size_t>(place), colors.size() - 2);
  return Lerp(colors[from], colors[from + 1], place - static_cast<float>(from));
}

}  // namespace Engine
