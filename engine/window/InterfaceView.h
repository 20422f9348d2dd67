#pragma once

#include <unordered_map>

#include "engine/window/WidgetShape.h"

namespace Engine {

class Panel;

/// Draws the panels of the user interface, each in as few calls as its pictures allow. What hasn't changed
/// since the last frame isn't built again.
class InterfaceView {
 public:
  InterfaceView(QuadPainter& painter, Glyphs& glyphs) : _painter(painter), _glyphs(glyphs) {}

  void Draw(const Panel& panel);
  /// Forgets the panels that weren't drawn since the last call.
  void EndFrame();

 private:
  struct Part {
    const Widget* Of = nullptr;
    int Id = 0;  // another widget may take the place of one that is gone
    std::uint32_t Version = 0;
    WidgetShape Shape;
  };
  struct Sheet {
    int Id = 0;
    int GlyphVersion = 0;
    bool IsUsed = false;
    std::vector<Part> Parts;
    QuadList List;
    std::unique_ptr<QuadBuffer> Buffer = std::make_unique<QuadBuffer>();
  };

  static bool IsUpToDate(const Sheet& sheet, const Panel& panel);
  void Build(Sheet& sheet, const Panel& panel);

  QuadPainter& _painter;
  Glyphs& _glyphs;
  std::unordered_map<const Panel*, Sheet> _sheets;
  int _screenHeight = 0;  // for which their letters were painted
};

}  // namespace Engine
