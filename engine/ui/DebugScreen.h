#pragma once

#include <string>
#include <vector>

#include "engine/core/math/Color.h"
#include "engine/core/math/Vector.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {

class World;

/// Texts, buttons and lines for developers, over everything else. Whoever wants them shown asks for them in
/// every frame; nothing has to be made or removed.
class DebugScreen final : public Watched {
 public:
  static DebugScreen& Get();
  explicit DebugScreen(World& world);

  struct Label {
    /// In pixels from the top left of the screen.
    Rect Place;
    std::string Text;
    Engine::Color Color;
    int FontSize = 14;
    bool IsBold = false;
    Pivot Anchor = Pivot::TopLeft;
    bool IsButton = false;
  };
  struct Line {
    Vector3 From;
    Vector3 To;
    Engine::Color Color;
  };

  void Show(Label label) { _labels.push_back(std::move(label)); }
  /// True in the frame in which a touch ends on it.
  bool ShowButton(const Rect& place, std::string text);
  /// In the world.
  void DrawLine(const Vector3& from, const Vector3& to, const Color& color = {});

  /// What the last frame asked for.
  const std::vector<Label>& GetLabels() const { return _shownLabels; }
  const std::vector<Line>& GetLines() const { return _shownLines; }

 private:
  void Turn();

  std::vector<Label> _labels;
  std::vector<Line> _lines;
  std::vector<Label> _shownLabels;
  std::vector<Line> _shownLines;
};

}  // namespace Engine
