#pragma once

#include "engine/window/Quads.h"

namespace Engine {

class Widget;
struct TextLayout;

/// What a widget looks like, as quads in the world.
struct WidgetShape {
  std::vector<QuadCorner> Corners;
  std::shared_ptr<Texture> Picture;
  std::shared_ptr<Material> Through;

  /// Letters are painted for a screen of so many pixels to one unit of the world.
  void Build(const Widget& widget, Glyphs& glyphs, float pixelsPerUnit);
};

struct TextLook {
  float Size;
  /// Of the letters as they are painted.
  int Pixels;
  Engine::Color Color;
};
/// The place leads from the top left of the text to where it is drawn.
void AddText(std::vector<QuadCorner>& corners, Glyphs& glyphs, const TextLayout& layout, const TextLook& look,
             const Matrix& place);

/// A text in a frame that nobody can take for art: it stands where something is missing. The corner is the
/// bottom left, and the two ways lead along its sides.
void AddPlaceholder(std::vector<QuadCorner>& corners, Glyphs& glyphs, const std::string& text, Vector2 size,
                    const Matrix& place);

}  // namespace Engine
