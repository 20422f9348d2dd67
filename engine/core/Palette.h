#pragma once

#include <optional>
#include <string_view>

#include "engine/core/Data.h"
#include "engine/core/math/Color.h"

/// The colours and styles that all templates and models share, by their names in `palette.json`.
namespace Engine::Palette {

/// A colour as files give it: "leaf-dark", "#RRGGBB" or "#RRGGBBAA". A percentage behind it multiplies the
/// alpha: "ink 60%". No value for any other text.
std::optional<Color> FindColor(std::string_view text);
/// The same for code, where an unknown name is a mistake and throws.
Color GetColor(std::string_view text);

/// The record of fields that a style stands for; null data for an unknown name.
Data FindStyle(std::string_view name);

}  // namespace Engine::Palette
