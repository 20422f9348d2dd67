#pragma once

#include "engine/window/scene/FigureShaders.h"
#include "engine/window/scene/Lighting.h"
#include "engine/window/scene/Meshes.h"
#include "engine/window/scene/SceneItems.h"

namespace Engine {

/// Draws models, and the lines around them.
class FigurePainter {
 public:
  /// The soft spot is the picture of stains.
  FigurePainter(Textures& textures, std::shared_ptr<Texture> softSpot)
      : _textures(textures), _softSpot(std::move(softSpot)) {}

  /// The items are of one kind.
  void Draw(const View& view, std::span<const SceneItem> items);
  void EndFrame() { _meshes.Sweep(); }

 private:
  struct Pass {
    const View& Seen;
    Lighting Lights;
    Program* InUse = nullptr;
  };

  void DrawSurface(Pass& pass, const SceneItem& item);
  void DrawOutline(Pass& pass, const SceneItem& item);
  void DrawGroupLines(Pass& pass, std::span<const SceneItem> items);
  void DrawGroupLine(Pass& pass, const SceneItem& item, float width, const Color& color);
  /// For an outline. The width is in pixels of a screen of 720.
  void UseLine(Pass& pass, float width, const Color& color);
  Program& Use(Pass& pass, FigureFeatures features);
  /// Tells the program in use where the joints stand. Returns how many pixels one unit of the model covers.
  static float Place(const Pass& pass, const SceneItem& item);

  Textures& _textures;
  std::shared_ptr<Texture> _softSpot;
  std::map<FigureFeatures, std::unique_ptr<Program>> _programs;
  Meshes _meshes;
};

}  // namespace Engine
