#pragma once

#include "engine/render/Renderer.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/Text.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {

/// A text that stands in the 3D scene.
class SceneText final : public Renderer {
 public:
  /// All but the text, to be given on as a whole.
  struct Style {
    /// Null for the usual one.
    std::shared_ptr<Engine::Font> Font;
    /// Of a line, in the units of the object.
    float Size = 1;
    float LineSpacing = 0;
    Alignment Lines = Alignment::Left;
    /// The point of the text that stands where the object does.
    Pivot Anchor = Pivot::TopLeft;
    bool ReadsTags = true;
    Engine::Color Color;
  };

  const std::string& GetText() const { return _text; }
  void SetText(std::string text);
  const Style& GetStyle() const { return _style; }
  void SetStyle(Style style);

  /// From the top left of the text, in the units of the object.
  const TextLayout& GetLayout() const;
  Bounds GetBounds() const override;

 private:
  std::string _text;
  Style _style;
  mutable std::optional<TextLayout> _layout;

  BOOST_DESCRIBE_CLASS(SceneText, (Renderer), (), (), (_text, _style))
};
BOOST_DESCRIBE_STRUCT(SceneText::Style, (), (Font, Size, LineSpacing, Lines, Anchor, ReadsTags, Color))

}  // namespace Engine
