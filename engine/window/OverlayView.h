#pragma once

#include "engine/window/Quads.h"

namespace Engine {

/// Draws what lies over everything else: the device's dialog, and what developers ask to see.
class OverlayView {
 public:
  OverlayView(QuadPainter& painter, Glyphs& glyphs) : _painter(painter), _glyphs(glyphs) {}

  void Draw();

 private:
  QuadPainter& _painter;
  Glyphs& _glyphs;
  QuadList _list;
  QuadBuffer _buffer;
};

}  // namespace Engine
