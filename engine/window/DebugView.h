#pragma once

#include "engine/window/Quads.h"

namespace Engine {

/// Draws what developers ask to see, over everything else.
class DebugView {
 public:
  DebugView(QuadPainter& painter, Glyphs& glyphs) : _painter(painter), _glyphs(glyphs) {}

  void Draw();

 private:
  QuadPainter& _painter;
  Glyphs& _glyphs;
  QuadList _list;
  QuadBuffer _buffer;
};

}  // namespace Engine
