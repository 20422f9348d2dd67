#pragma once

#include "engine/window/InterfaceView.h"
#include "engine/window/OverlayView.h"
#include "engine/window/scene/SceneView.h"

namespace Engine {

class World;

/// Draws a world as its cameras see it, in every frame that the world runs. It reads the model and writes
/// nothing back; without it everything goes on just the same.
///
/// It needs a graphics context: that of a `Window` or an `Offscreen`. It may come and go at any time, as
/// long as the `Interface` was made before the first camera, so that it is up to date when the cameras draw.
class Display final : public Watched {
 public:
  /// Screen is the framebuffer that stands for the screen.
  explicit Display(World& world, unsigned screen = 0);

  /// It draws from the start. While it doesn't, it keeps what it has on the graphics device.
  void SetIsDrawing(bool isDrawing);
  int GetDrawCalls() const { return _drawCalls; }  // in the last frame

 private:
  /// Wipes the screen before the first thing that a frame draws.
  void BeginFrame();
  void EndFrame();
  void DrawView(const Camera& camera, const std::shared_ptr<RenderTexture>& target);
  /// Whether a page covers all that this camera would bring onto the screen.
  static bool IsCovered(const Camera& camera);
  void Copy(const ImageCopy& copy);
  void Read(const std::shared_ptr<RenderTexture>& image, std::shared_ptr<Texture>& read);
  DrawTarget GetTarget(const std::shared_ptr<RenderTexture>& texture);

  World& _world;
  unsigned _screen;
  Textures _textures;
  Glyphs _glyphs;
  QuadPainter _painter;
  InterfaceView _interface;
  SceneView _scene;
  OverlayView _overlay;
  QuadBuffer _whole;  // a quad over everything, for copies
  int _drawCalls = 0;
  int _callsBefore = 0;
  bool _hasBegun = false;
  bool _isDrawing = false;
};

}  // namespace Engine
