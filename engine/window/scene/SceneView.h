#pragma once

#include "engine/window/Quads.h"
#include "engine/window/scene/FigurePainter.h"

namespace Engine {

/// Draws the 3D scene: models, bands, particles.
class SceneView {
 public:
  SceneView(Textures& textures, QuadPainter& painter, Glyphs& glyphs);

  /// Finds what the camera sees, in the order of drawing.
  std::span<const SceneItem> Collect(const View& view);
  /// Some of those, so that panels can be drawn between them.
  void Draw(const View& view, std::span<const SceneItem> items);
  void EndFrame() { _figures.EndFrame(); }

 private:
  void DrawQuads(const View& view, std::span<const SceneItem> items);

  QuadPainter& _painter;
  Glyphs& _glyphs;
  std::shared_ptr<Texture> _softSpot;
  FigurePainter _figures;
  std::vector<SceneItem> _items;
  std::vector<QuadCorner> _corners;
  QuadBuffer _quads;
};

}  // namespace Engine
