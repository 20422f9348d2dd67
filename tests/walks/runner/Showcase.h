#pragma once

#include <string>

/// Opens views in the running client that the game itself opens for nobody, or only when something rare has
/// happened, with contents as a player would see them.
/// The shared widgets are in the scene "gallery_widgets".
namespace Walks::Showcase {

/// `name` is that of the view's template.
void Show(const std::string& name);

}  // namespace Walks::Showcase
