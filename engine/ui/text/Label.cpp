#include "engine/ui/text/Label.h"

#include "engine/ui/text/Localize.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Label>("Label"); });

constexpr float kSmallestFont = 4;
/// From the base of a line to its middle, in font sizes.
constexpr float kHalfCapital = 0.36f;

bool IsKey(std::string_view text) {
  return text.find('_') != text.npos &&
         text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_") == text.npos;
}

}  // namespace

void Label::SetText(std::string text) {
  if (_text == text) return;
  _text = std::move(text);
  ChangeText();
}

std::string Label::GetShownText() const {
  constexpr std::string_view kPlace = "{0}";
  if (_pattern.empty() || _text.empty()) return _text;
  std::string shown = TextTable::Find(_pattern);
  const std::size_t place = shown.find(kPlace);
  return place == shown.npos ? shown : shown.replace(place, kPlace.size(), _text);
}

void Label::SetReadsTags(bool readsTags) {
  if (_readsTags == readsTags) return;
  _readsTags = readsTags;
  ChangeText();
}

void Label::SetFontSize(int size) {
  if (_fontSize == size) return;
  _fontSize = size;
  ChangeLayout();
}

void Label::SetFit(TextFit fit) {
  _fit = fit;
  ChangeLayout();
}

void Label::SetAlignment(Alignment alignment) {
  _alignment = alignment;
  ChangeLayout();
}

void Label::SetSpacing(const Vector2& spacing) {
  _spacing = spacing;
  ChangeLayout();
}

void Label::SetEffect(TextEffect effect, const Color& color, const Vector2& distance) {
  _effect = effect;
  _effectColor = color;
  _effectDistance = distance;
  MarkChanged();
}

void Label::SetHasGradient(bool hasGradient) {
  _hasGradient = hasGradient;
  MarkChanged();
}

void Label::SetGradient(const Color& top, const Color& bottom) {
  _gradientTop = top;
  _gradientBottom = bottom;
  MarkChanged();
}

// ---- measuring ----

void Label::ChangeText() {
  _shaped.reset();
  ChangeLayout();
}

void Label::ChangeLayout() {
  _layout.reset();
  MarkChanged();
  if (_fit != TextFit::Resize && _fit != TextFit::ResizeHeight) return;
  const Vector2 size = GetTextSize();
  SetSize(_fit == TextFit::Resize ? static_cast<int>(std::ceil(size.X)) : GetWidth(),
          static_cast<int>(std::ceil(size.Y)));
}

void Label::OnResized() {
  _layout.reset();
  if (_fit == TextFit::ResizeHeight) ChangeLayout();
}

void Label::OnBuilt(const GivenFields& given) {
  Widget::OnBuilt(given);
  if (IsKey(_text) && !Get<Localize>()) GetObject()->Add<Localize>()->YieldToOtherTexts();
}

void Label::OnWake() {
  Widget::OnWake();
  ChangeLayout();
}

Alignment Label::FindAlignment() const {
  if (_alignment != Alignment::Automatic) return _alignment;
  const float share = GetShares(GetPivot()).X;
  return share == 0 ? Alignment::Left : share == 1 ? Alignment::Right : Alignment::Center;
}

const TextLayout& Label::GetLayout() const {
  if (!_layout) Arrange();
  return *_layout;
}

float Label::GetShownFontSize() const {
  GetLayout();
  return _shownFontSize;
}

Vector2 Label::FindPlaceOf(std::size_t place) const {
  const TextLayout& layout = GetLayout();
  const Rect rect = GetRect();
  const Vector2 shares = GetShares(GetPivot());
  if (layout.Glyphs.empty()) {
    const Alignment side = FindAlignment();
    const float share = side == Alignment::Right ? 1 : side == Alignment::Center ? 0.5f : 0;
    return {rect.X + rect.Width * share, (0.5f - shares.Y) * _shownFontSize};
  }
  const auto next =
      std::ranges::find_if(layout.Glyphs, [place](const Glyph& glyph) { return glyph.Place >= place; });
  const Vector2 base = next != layout.Glyphs.end() ? next->Position : layout.End;
  const float top = rect.Y + rect.Height - (rect.Height - layout.Size.Y) * (1 - shares.Y);
  return {rect.X + base.X, top + base.Y + _shownFontSize * kHalfCapital};
}

void Label::Arrange() const {
  if (!_shaped)
    _shaped = std::make_unique<Text>(GetShownText(), _font ? *_font : Font::GetDefault(), _readsTags);
  const auto width = static_cast<float>(GetWidth());
  const auto height = static_cast<float>(GetHeight());
  TextFormat format{static_cast<float>(_fontSize), _fit == TextFit::Resize ? 0 : width, _maxLines, _spacing,
                    FindAlignment()};
  const auto fits = [&](const TextLayout& layout) {
    // What others have written may be one endless word.
    if (layout.CutsWord && _readsTags) return false;
    const bool hasRoom = _fit == TextFit::ResizeHeight || (layout.Size.X <= width && layout.Size.Y <= height);
    return hasRoom && !layout.IsCut;
  };
  _layout = _shaped->Arrange(format);
  if ((_fit == TextFit::Shrink || _fit == TextFit::ResizeHeight) && !fits(*_layout)) {
    // The largest whole size that fits, found by halving.
    float fitting = kSmallestFont, tooLarge = format.FontSize;
    while (tooLarge - fitting > 1) {
      format.FontSize = std::floor((fitting + tooLarge) / 2);
      (fits(_shaped->Arrange(format)) ? fitting : tooLarge) = format.FontSize;
    }
    format.FontSize = std::min(fitting, static_cast<float>(_fontSize));
    _layout = _shaped->Arrange(format);
  }
  if (_layout->LineCount > 1 && _shaped->MayPartWords()) {
    // One further line is worth it.
    format.KeepsWords = true;
    TextLayout whole = _shaped->Arrange(format);
    format.KeepsWords =
        !whole.CutsWord && !whole.IsCut && fits(whole) && whole.LineCount <= _layout->LineCount + 1;
    if (format.KeepsWords) _layout = std::move(whole);
  }
  if (_fit == TextFit::Clip && !fits(*_layout)) {
    const float line = _layout->Size.Y / static_cast<float>(std::max(1, _layout->LineCount));
    const int most = std::max(1, static_cast<int>(height / line));
    if (most < _layout->LineCount) {
      format.MaxLines = most;
      _layout = _shaped->Arrange(format);
    }
  }
  _shownFontSize = format.FontSize;
}

}  // namespace Engine
