#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/Surroundings.h"
#include "engine/window/Look.h"
#include "engine/window/Meshes.h"
#include "engine/window/Quads.h"

namespace Engine {

/// How a camera sees the world while it draws.
struct View {
  explicit View(const Camera& camera, const DrawTarget& target);

  const Camera& From;
  Matrix ToTarget;
  Vector3 Position;
  Vector3 Right;
  Vector3 Up;
  bool IsUpsideDown;
  int Width;  // of the part that it draws into, in pixels
  int Height;
};

/// Draws the 3D scene: models, bands, particles. Figures of one kind go in one call.
class SceneView {
 public:
  /// One renderer, as a camera sees it.
  struct Item {
    const Renderer* Of = nullptr;
    const Model* Shape = nullptr;  // null for what consists of quads
    int Queue = 0;
    float Distance = 0;
    Look Style;
    std::shared_ptr<Material> Through;
    /// Of its figures among the placed ones, or of its quads.
    std::size_t First = 0;
    std::size_t Count = 0;
  };

  SceneView(Textures& textures, QuadPainter& painter, Glyphs& glyphs);
  ~SceneView();
  SceneView(const SceneView&) = delete;
  SceneView& operator=(const SceneView&) = delete;

  /// Finds what the camera sees, in the order of drawing.
  std::span<const Item> Collect(const View& view);
  void Draw(const View& view, std::span<const Item> items);
  void EndFrame() { _meshes.Sweep(); }

 private:
  void Place(Item& item, const ModelRenderer& renderer);
  void AddQuads(Item& item, const View& view);
  void SetLights(const View& view);
  void DrawFigures(std::span<const Item> items);
  void DrawQuads(const View& view, const Item& item);

  Textures& _textures;
  QuadPainter& _painter;
  Glyphs& _glyphs;
  Program _program;
  Meshes _meshes;
  std::vector<Item> _items;
  // Where all figures of a view stand: for each its look, then a matrix for each joint.
  std::vector<Vector4> _places;
  unsigned _placeBuffer = 0;
  unsigned _placeTexture = 0;
  std::vector<QuadCorner> _corners;
  QuadBuffer _quads;
  std::shared_ptr<Texture> _softSpot;
};

}  // namespace Engine
