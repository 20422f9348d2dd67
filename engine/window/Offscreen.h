#pragma once

#include "engine/render/Texture.h"

namespace Engine {

/// A picture in memory that stands for the screen: drawing without a display, a window or a graphics card.
class Offscreen {
 public:
  /// As large as the screen is now. Several samples for each pixel make edges smooth.
  explicit Offscreen(int samples = 0);
  ~Offscreen();
  Offscreen(const Offscreen&) = delete;
  Offscreen& operator=(const Offscreen&) = delete;

  /// The framebuffer for a `Display`.
  unsigned GetFramebuffer() const { return _framebuffers[0]; }
  /// What has been drawn.
  std::shared_ptr<Texture> Read() const;

 private:
  void* _display = nullptr;
  void* _context = nullptr;
  int _width;
  int _height;
  // The second ones take the mixed samples.
  std::array<unsigned, 2> _framebuffers{};
  std::array<unsigned, 3> _buffers{};
};

}  // namespace Engine
