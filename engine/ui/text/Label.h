#pragma once

#include "engine/ui/text/Font.h"
#include "engine/ui/text/Text.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {

/// What happens when a text and its widget differ in size.
enum class TextFit : int {
  /// The font gets smaller until all of the text fits, and no word is cut.
  Shrink,
  /// What doesn't fit isn't shown.
  Clip,
  /// The widget takes the size of the text, which breaks no lines of its own.
  Resize,
  /// The widget keeps its width and takes the height of the text. A wider word makes the font smaller.
  ResizeHeight
};
BOOST_DESCRIBE_ENUM(TextFit, Shrink, Clip, Resize, ResizeHeight)

enum class TextEffect : int { None, Shadow, Outline };
BOOST_DESCRIBE_ENUM(TextEffect, None, Shadow, Outline)

/// A text. Tags may colour parts of it, as `Text` tells.
///
/// A template's text that is written like a key, "SHOP_TITLE_KEY", is looked up in the text table.
class Label : public Widget {
 public:
  const std::string& GetText() const { return _text; }
  void SetText(std::string text);
  /// The text within its pattern.
  std::string GetShownText() const;
  /// Off for what others have written: names, messages.
  bool ReadsTags() const { return _readsTags; }
  void SetReadsTags(bool readsTags);

  /// Null for the usual one.
  const std::shared_ptr<Font>& GetFont() const { return _font; }
  int GetFontSize() const { return _fontSize; }
  void SetFontSize(int size);
  TextFit GetFit() const { return _fit; }
  void SetFit(TextFit fit);
  /// Automatic: as the widget's pivot stands.
  Alignment GetAlignment() const { return _alignment; }
  void SetAlignment(Alignment alignment);
  /// 0 for no limit.
  int GetMaxLines() const { return _maxLines; }
  const Vector2& GetSpacing() const { return _spacing; }
  void SetSpacing(const Vector2& spacing);

  TextEffect GetEffect() const { return _effect; }
  const Color& GetEffectColor() const { return _effectColor; }
  const Vector2& GetEffectDistance() const { return _effectDistance; }
  void SetEffect(TextEffect effect, const Color& color = Color::Black(), const Vector2& distance = {1, 1});
  /// From top to bottom, multiplied with the label's colour.
  bool HasGradient() const { return _hasGradient; }
  const Color& GetGradientTop() const { return _gradientTop; }
  const Color& GetGradientBottom() const { return _gradientBottom; }
  void SetHasGradient(bool hasGradient);
  void SetGradient(const Color& top, const Color& bottom);

  /// The lines as they are shown, from the top left of the widget.
  const TextLayout& GetLayout() const;
  /// How much of the widget the text takes up.
  Vector2 GetTextSize() const { return GetLayout().Size; }
  /// The font size that the text is shown in, which may have shrunk.
  float GetShownFontSize() const;
  /// Where the character at so many bytes into the text begins, or the text ends: in the middle of its line,
  /// in the coordinates of the object.
  Vector2 FindPlaceOf(std::size_t place) const;

  void OnBuilt(const GivenFields& given) override;
  void OnWake() override;

 protected:
  void OnResized() override;

 private:
  void ChangeText();
  void ChangeLayout();
  Alignment FindAlignment() const;
  void Arrange() const;

  std::string _text;
  /// What the template puts around each text that isn't empty: "+{0}", or a key of such a text.
  std::string _pattern;
  bool _readsTags = true;
  std::shared_ptr<Font> _font;
  int _fontSize = 20;
  TextFit _fit = TextFit::Shrink;
  Alignment _alignment = Alignment::Automatic;
  int _maxLines = 0;
  Vector2 _spacing;
  TextEffect _effect = TextEffect::None;
  Color _effectColor = Color::Black();
  Vector2 _effectDistance{1, 1};
  bool _hasGradient = false;
  Color _gradientTop;
  Color _gradientBottom{0.7f, 0.7f, 0.7f, 1};

  // Found when somebody asks.
  mutable std::unique_ptr<Text> _shaped;
  mutable std::optional<TextLayout> _layout;
  mutable float _shownFontSize = 0;

  BOOST_DESCRIBE_CLASS(Label, (Widget), (), (),
                       (_text, _pattern, _readsTags, _font, _fontSize, _fit, _alignment, _maxLines, _spacing,
                        _effect, _effectColor, _effectDistance, _hasGradient, _gradientTop, _gradientBottom))
};

}  // namespace Engine
