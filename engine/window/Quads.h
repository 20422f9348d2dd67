#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/math/Matrix.h"
#include "engine/render/Material.h"
#include "engine/window/Glyphs.h"
#include "engine/window/QuadShaders.h"
#include "engine/window/Textures.h"

namespace Engine {

/// What a corner takes its colour from, besides its own.
enum class QuadFill : int {
  Picture,
  Letter,
  Plain,
  /// Stands on whole pixels of the screen.
  SharpLetter
};

struct QuadCorner {
  Vector3 Position;  // in the world
  Vector2 Texture;
  std::uint32_t Color = 0;
  std::array<std::uint16_t, 2> Shape{};  // within the whole widget, for masks
  float Fill = 0;
};

/// Four-cornered pictures that are drawn in one go.
struct QuadBatch {
  std::size_t First = 0;
  std::size_t Count = 0;
  std::shared_ptr<Texture> Picture;
  std::shared_ptr<Material> Through;
  bool HasSprites = false;
  bool HasLetters = false;
};

/// Whether any is filled with something else than the picture.
bool HasLetters(std::span<const QuadCorner> corners);

/// Collects quads with the same orders for drawing.
struct QuadList {
  std::vector<QuadCorner> Corners;  // four for each, around the quad
  std::vector<QuadBatch> Batches;

  void Clear() { Corners.clear(), Batches.clear(); }
  /// Adds the last corners to a batch of this look: the last one where that fits.
  void Close(const std::shared_ptr<Texture>& picture, const std::shared_ptr<Material>& through);
};

std::uint32_t PackColor(const Color& color);

/// Quads on the graphics device.
class QuadBuffer {
 public:
  QuadBuffer() = default;
  ~QuadBuffer();
  QuadBuffer(const QuadBuffer&) = delete;
  QuadBuffer& operator=(const QuadBuffer&) = delete;

 private:
  friend class QuadPainter;
  unsigned _corners = 0;
  unsigned _layout = 0;
};

/// A window through which quads are seen: the share of its edge that a point has reached, across and upwards,
/// is -1 to 1 inside.
struct QuadWindow {
  Matrix ToWindow;
  /// How steeply it fades at the edges.
  Vector2 Sharpness;
};

/// Draws quads: the interface, particles, bands, and whole pictures.
class QuadPainter {
 public:
  static constexpr std::size_t kMostWindows = 3;

  QuadPainter(Textures& textures, Glyphs& glyphs);
  ~QuadPainter();
  QuadPainter(const QuadPainter&) = delete;
  QuadPainter& operator=(const QuadPainter&) = delete;

  void Upload(QuadBuffer& buffer, const std::vector<QuadCorner>& corners);
  /// The matrix leads from the world to the target; letters are kept sharp on a target of so many pixels.
  void Begin(const Matrix& view, int height);
  void SetWindows(std::span<const QuadWindow> windows);
  void Draw(const QuadBuffer& buffer, std::span<const QuadBatch> batches);

 private:
  void Prepare(Program& program) const;

  Textures& _textures;
  Glyphs& _glyphs;
  std::map<QuadFeatures, std::unique_ptr<Program>> _programs;
  Matrix _view;
  int _height = 0;
  std::vector<QuadWindow> _windows;
  unsigned _indices = 0;
  std::size_t _indexedQuads = 0;
};

}  // namespace Engine
