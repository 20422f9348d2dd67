#include "engine/window/WidgetShape.h"

#include <numbers>

#include "engine/ui/UIRoot.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"

namespace Engine {
namespace {

/// A tiled picture beyond this is a mistake in its size, not a pattern.
constexpr int kMostTiles = 4096;
constexpr int kSmallestLetters = 6, kLargestLetters = 160;

const Color kMissing{1, 0, 0.78f, 1};

/// Adds quads that lie on one widget.
class Shaper {
 public:
  Shaper(std::vector<QuadCorner>& corners, const Matrix& place, const Rect& whole)
      : _corners(corners), _place(place), _whole(whole) {}

  void Add(const Rect& rect, const Rect& texture, const Color& top, const Color& bottom, QuadFill fill) {
    const Vector2 from{rect.X, rect.Y}, to{rect.X + rect.Width, rect.Y + rect.Height};
    const Vector2 high{texture.X, texture.Y}, low{texture.X + texture.Width, texture.Y + texture.Height};
    const std::uint32_t above = PackColor(top), below = top == bottom ? above : PackColor(bottom);
    AddCorner(from, {high.X, low.Y}, below, fill);
    AddCorner({from.X, to.Y}, high, above, fill);
    AddCorner(to, {low.X, high.Y}, above, fill);
    AddCorner({to.X, from.Y}, low, below, fill);
  }

  void AddCorner(Vector2 at, Vector2 texture, std::uint32_t color, QuadFill fill) {
    const auto share = [](float place, float from, float length) {
      return static_cast<std::uint16_t>(std::clamp(length > 0 ? (place - from) / length : 0.f, 0.f, 1.f) *
                                        65535);
    };
    _corners.push_back({_place.TransformPoint(at),
                        texture,
                        color,
                        {share(at.X, _whole.X, _whole.Width),
                         static_cast<std::uint16_t>(65535 - share(at.Y, _whole.Y, _whole.Height))},
                        static_cast<float>(fill)});
  }

 private:
  std::vector<QuadCorner>& _corners;
  const Matrix& _place;
  Rect _whole;
};

/// A part of a texture, in shares of it from the top left, and how it is to be shown.
struct Source {
  Rect Part;
  Border Edges;
  Vector2 Size;  // as painted
};

Rect Within(const Rect& outer, float left, float bottom, float right, float top) {
  return {outer.X + outer.Width * left, outer.Y + outer.Height * bottom, outer.Width * (right - left),
          outer.Height * (top - bottom)};
}

/// The same of a texture, whose rows begin at the top.
Rect WithinTexture(const Rect& outer, float left, float bottom, float right, float top) {
  return Within(outer, left, 1 - top, right, 1 - bottom);
}

// ---- pictures ----

class GraphicShaper {
 public:
  GraphicShaper(Shaper& shaper, const Graphic& graphic, const Rect& rect, const Source& source,
                const Color& color)
      : _shaper(shaper), _graphic(graphic), _rect(rect), _source(source), _color(color) {}

  void Build() {
    switch (_graphic.GetKind()) {
      case PictureKind::Stretched:
        AddPart(0, 0, 1, 1);
        break;
      case PictureKind::Sliced:
        Slice();
        break;
      case PictureKind::Tiled:
        Tile();
        break;
      case PictureKind::Filled:
        Fill();
        break;
    }
  }

 private:
  void Add(const Rect& rect, const Rect& texture) {
    _shaper.Add(rect, texture, _color, _color, QuadFill::Picture);
  }
  void AddPart(float left, float bottom, float right, float top) {
    Add(Within(_rect, left, bottom, right, top), WithinTexture(_source.Part, left, bottom, right, top));
  }

  void Slice() {
    const auto stops = [](float length, int first, int last) {
      const float edges = static_cast<float>(first + last);
      // A widget smaller than its edges squeezes them.
      const float squeeze = edges > length && edges > 0 ? length / edges : 1;
      return std::array{0.f, static_cast<float>(first) * squeeze, length - static_cast<float>(last) * squeeze,
                        length};
    };
    const Border& edges = _source.Edges;
    const auto across = stops(_rect.Width, edges.Left, edges.Right);
    const auto up = stops(_rect.Height, edges.Bottom, edges.Top);
    const auto textureAcross = stops(_source.Size.X, edges.Left, edges.Right);
    const auto textureUp = stops(_source.Size.Y, edges.Bottom, edges.Top);
    for (std::size_t y = 0; y < 3; y++) {
      for (std::size_t x = 0; x < 3; x++) {
        const Rect rect{_rect.X + across[x], _rect.Y + up[y], across[x + 1] - across[x], up[y + 1] - up[y]};
        if (rect.Width <= 0 || rect.Height <= 0) continue;
        Add(rect,
            WithinTexture(_source.Part, textureAcross[x] / _source.Size.X, textureUp[y] / _source.Size.Y,
                          textureAcross[x + 1] / _source.Size.X, textureUp[y + 1] / _source.Size.Y));
      }
    }
  }

  void Tile() {
    const Vector2 step{std::max(1.f, _source.Size.X), std::max(1.f, _source.Size.Y)};
    int count = 0;
    for (float y = 0; y < _rect.Height; y += step.Y) {
      for (float x = 0; x < _rect.Width; x += step.X) {
        if (++count > kMostTiles) return;
        const float right = std::min(1.f, (_rect.Width - x) / step.X);
        const float top = std::min(1.f, (_rect.Height - y) / step.Y);
        Add({_rect.X + x, _rect.Y + y, step.X * right, step.Y * top},
            WithinTexture(_source.Part, 0, 0, right, top));
      }
    }
  }

  void Fill() {
    const float amount = _graphic.GetFillAmount();
    const bool isInverted = _graphic.IsFillInverted();
    if (amount <= 0) return;
    if (amount >= 1) return AddPart(0, 0, 1, 1);
    constexpr float kPi = std::numbers::pi_v<float>;
    switch (_graphic.GetFillDirection()) {
      case FillDirection::Horizontal:
        return isInverted ? AddPart(1 - amount, 0, 1, 1) : AddPart(0, 0, amount, 1);
      case FillDirection::Vertical:
        return isInverted ? AddPart(0, 1 - amount, 1, 1) : AddPart(0, 0, 1, amount);
      case FillDirection::Quarter:
        return Sweep({0, 0}, 0, kPi / 2);
      case FillDirection::Half:
        return Sweep({0.5f, 0}, -kPi / 2, kPi / 2);
      case FillDirection::Circle:
        return Sweep({0.5f, 0.5f}, 0, 2 * kPi);
    }
  }

  /// The part over which a hand has turned clockwise around a point; upwards is 0.
  void Sweep(Vector2 hub, float from, float to) {
    const float turn = (to - from) * _graphic.GetFillAmount();
    if (_graphic.IsFillInverted()) {
      from = to - turn;
    } else {
      to = from + turn;
    }
    const auto reach = [&hub](float angle) {
      const Vector2 way{std::sin(angle), std::cos(angle)};
      float length = 10;
      const auto limit = [&length](float way, float before, float behind) {
        if (way > 1e-5f) length = std::min(length, behind / way);
        if (way < -1e-5f) length = std::min(length, before / -way);
      };
      limit(way.X, hub.X, 1 - hub.X);
      limit(way.Y, hub.Y, 1 - hub.Y);
      return hub + way * length;
    };
    std::vector<float> stops{from, to};
    for (const Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
      const Vector2 way = corner - hub;
      if (way == Vector2()) continue;
      float angle = std::atan2(way.X, way.Y);
      if (angle < from) angle += 2 * std::numbers::pi_v<float>;
      if (angle > from && angle < to) stops.push_back(angle);
    }
    std::sort(stops.begin(), stops.end());
    const std::uint32_t color = PackColor(_color);
    const auto add = [&](Vector2 at) {
      _shaper.AddCorner(
          {_rect.X + _rect.Width * at.X, _rect.Y + _rect.Height * at.Y},
          {_source.Part.X + _source.Part.Width * at.X, _source.Part.Y + _source.Part.Height * (1 - at.Y)},
          color, QuadFill::Picture);
    };
    for (std::size_t i = 0; i + 1 < stops.size(); i++) {
      add(hub);
      add(reach(stops[i]));
      add(reach(stops[i + 1]));
      add(reach(stops[i + 1]));
    }
  }

  Shaper& _shaper;
  const Graphic& _graphic;
  Rect _rect;
  Source _source;
  Color _color;
};

/// What of the widget an entry covers: the room that was cut off around it stays empty.
Rect TakeOffPadding(const Graphic& graphic, const AtlasEntry& entry) {
  const Rect rect = graphic.GetRect();
  const Border& cut = entry.Padding;
  if (cut == Border()) return rect;
  const bool keepsSize = graphic.GetKind() == PictureKind::Sliced || graphic.GetKind() == PictureKind::Tiled;
  const Vector2 natural = graphic.GetNaturalSize();
  const float x = keepsSize || natural.X <= 0 ? 1 : rect.Width / natural.X;
  const float y = keepsSize || natural.Y <= 0 ? 1 : rect.Height / natural.Y;
  return {rect.X + static_cast<float>(cut.Left) * x, rect.Y + static_cast<float>(cut.Bottom) * y,
          rect.Width - static_cast<float>(cut.Left + cut.Right) * x,
          rect.Height - static_cast<float>(cut.Bottom + cut.Top) * y};
}

// ---- texts ----

struct Letters {
  Glyphs& From;
  int Pixels;
  /// Of the text's units in one pixel of the letters.
  float Unit;
  QuadFill Fill;
};

void AddLetters(Shaper& shaper, const Letters& letters, const TextLayout& layout, Vector2 origin,
                float outline, const auto& getColors) {
  for (const Glyph& glyph : layout.Glyphs) {
    if (!glyph.Face) continue;
    const Glyphs::Image& image = letters.From.Find(*glyph.Face, glyph.Index, letters.Pixels, outline);
    if (image.Area.Width <= 0) continue;
    const Vector2 at = origin + glyph.Position;
    const float bottom = image.Area.Y * letters.Unit, height = image.Area.Height * letters.Unit;
    const auto [top, low] = getColors(glyph, bottom + height, bottom);
    shaper.Add({at.X + image.Area.X * letters.Unit, at.Y + bottom, image.Area.Width * letters.Unit, height},
               image.Part, top, low, letters.Fill);
  }
}

void BuildLabel(Shaper& shaper, const Label& label, Glyphs& glyphs, float pixelsPerUnit) {
  const TextLayout& layout = label.GetLayout();
  if (layout.Glyphs.empty()) return;
  const float size = label.GetShownFontSize();
  // Letters are painted for the scale of the whole interface; what grows for a moment stretches them.
  const float scale = label.GetTransform().GetScale().Y * pixelsPerUnit;
  const float usual = pixelsPerUnit * 2 / UIRoot::GetScreenSize().Y;
  const bool isUsual = std::abs(scale / usual - 1) < 0.01f;
  const float painted = isUsual ? usual : usual * std::clamp(std::ceil(scale / usual * 2) / 2, 0.5f, 4.f);
  const int pixels =
      std::clamp(static_cast<int>(std::lround(size * painted)), kSmallestLetters, kLargestLetters);
  const Letters letters{glyphs, pixels, size / static_cast<float>(pixels),
                        isUsual ? QuadFill::SharpLetter : QuadFill::Letter};

  const Rect rect = label.GetRect();
  const float free = rect.Height - layout.Size.Y;
  const Vector2 origin{rect.X, rect.Y + rect.Height - free * (1 - GetShares(label.GetPivot()).Y)};
  const float alpha = label.GetAppearance().Alpha;

  const Color effect = label.GetEffectColor().WithAlpha(label.GetEffectColor().A * alpha);
  const auto getEffect = [&effect](const Glyph&, float, float) { return std::pair(effect, effect); };
  const Vector2 distance = label.GetEffectDistance();
  if (label.GetEffect() == TextEffect::Shadow) {
    AddLetters(shaper, letters, layout, origin + Vector2{distance.X, -distance.Y}, 0, getEffect);
  } else if (label.GetEffect() == TextEffect::Outline) {
    const float width = std::max(distance.X, distance.Y) / letters.Unit;
    AddLetters(shaper, letters, layout, origin, width, getEffect);
  }

  const Color own = label.GetColor();
  const auto getColors = [&](const Glyph& glyph, float top, float bottom) {
    Color color = glyph.Tint ? glyph.Tint->WithAlpha(glyph.Tint->A * alpha) : own.WithAlpha(alpha);
    if (!label.HasGradient()) return std::pair(color, color);
    const auto at = [&](float height) {
      return color * Lerp(label.GetGradientBottom(), label.GetGradientTop(), height / size / 0.75f);
    };
    return std::pair(at(top), at(bottom));
  };
  AddLetters(shaper, letters, layout, origin, 0, getColors);
}

void AddPlaceholder(Shaper& shaper, const Rect& rect, const std::string& text, Glyphs& glyphs,
                    float pixelsPerText, float alpha) {
  const auto fill = [&](const Rect& area, const Color& color) {
    shaper.Add(area, {}, color, color, QuadFill::Plain);
  };
  const float line = std::min(rect.Width, rect.Height) * 0.06f;
  fill(rect, kMissing.WithAlpha(alpha));
  fill({rect.X + line, rect.Y + line, rect.Width - 2 * line, rect.Height - 2 * line},
       Color{0.2f, 0, 0.16f, alpha});
  const Text shaped(text, Font::GetDefault(), false);
  float size = rect.Height * 0.6f;
  const float width = shaped.Arrange({.FontSize = size}).Size.X;
  if (width > rect.Width * 0.9f) size *= rect.Width * 0.9f / width;
  const TextLayout layout = shaped.Arrange({.FontSize = size});
  const int pixels = std::clamp(static_cast<int>(std::lround(size * pixelsPerText)), kSmallestLetters, 64);
  const Vector2 center = rect.GetCenter();
  AddLetters(shaper, {glyphs, pixels, size / static_cast<float>(pixels), QuadFill::Letter}, layout,
             center + Vector2{-layout.Size.X, layout.Size.Y} / 2, 0, [alpha](const Glyph&, float, float) {
               return std::pair(Color::White().WithAlpha(alpha), Color::White().WithAlpha(alpha));
             });
}

/// Textures repeat, so the smoothed edge of a whole one would show a line of the opposite edge.
Rect TakeOffSeam(const Rect& part, Vector2 size) {
  if (part != Rect{0, 0, 1, 1}) return part;
  constexpr float kSeam = 1.f / 256;
  const float x = std::max(kSeam, 0.5f / size.X), y = std::max(kSeam, 0.5f / size.Y);
  return {x, y, 1 - 2 * x, 1 - 2 * y};
}

}  // namespace

void AddText(std::vector<QuadCorner>& corners, Glyphs& glyphs, const TextLayout& layout, const TextLook& look,
             const Matrix& place) {
  Shaper shaper(corners, place, {});
  AddLetters(shaper, {glyphs, look.Pixels, look.Size / static_cast<float>(look.Pixels), QuadFill::Letter},
             layout, {}, 0, [&look](const Glyph& glyph, float, float) {
               const Color color = glyph.Tint ? *glyph.Tint : look.Color;
               return std::pair(color, color);
             });
}

void AddPlaceholder(std::vector<QuadCorner>& corners, Glyphs& glyphs, const std::string& text, Vector2 size,
                    const Matrix& place) {
  const Rect rect{-size.X / 2, -size.Y / 2, size.X, size.Y};
  Shaper shaper(corners, place, rect);
  AddPlaceholder(shaper, rect, text, glyphs, 48 / std::max(size.Y, 1e-3f), 1);
}

void WidgetShape::Build(const Widget& widget, Glyphs& glyphs, float pixelsPerUnit) {
  Corners.clear();
  Picture = nullptr;
  Through = nullptr;
  const Matrix& place = widget.GetTransform().GetMatrix();
  const Rect rect = widget.GetRect();
  const float alpha = widget.GetAppearance().Alpha;
  const Color color = widget.GetColor().WithAlpha(alpha);
  Shaper shaper(Corners, place, rect);
  if (const auto* label = dynamic_cast<const Label*>(&widget)) {
    BuildLabel(shaper, *label, glyphs, pixelsPerUnit);
  } else if (const auto* sprite = dynamic_cast<const Sprite*>(&widget)) {
    const AtlasEntry* entry = sprite->GetEntry();
    if (!entry || !sprite->GetAtlas()->GetTexture()) {
      const float scale = widget.GetTransform().GetScale().Y * pixelsPerUnit;
      if (!sprite->GetSprite().empty())
        AddPlaceholder(shaper, rect, sprite->GetSprite(), glyphs, scale, alpha);
      return;
    }
    Picture = sprite->GetAtlas()->GetTexture();
    Through = sprite->GetMaterial();
    const float density = std::max(sprite->GetAtlas()->GetDensity(), 1e-3f);
    const Vector2 size =
        Vector2{static_cast<float>(Picture->GetWidth()), static_cast<float>(Picture->GetHeight())} / density;
    const Rect& area = entry->Area;
    const Source source{{area.X / size.X, area.Y / size.Y, area.Width / size.X, area.Height / size.Y},
                        entry->Edges,
                        {area.Width, area.Height}};
    GraphicShaper(shaper, *sprite, TakeOffPadding(*sprite, *entry), source, color).Build();
  } else if (const auto* picture = dynamic_cast<const Engine::Picture*>(&widget)) {
    Through = picture->GetMaterial();
    Picture = picture->GetTexture() || !Through ? picture->GetTexture() : Through->GetTexture();
    if (!Picture) return;
    if (Picture->IsMissing()) {
      const float scale = widget.GetTransform().GetScale().Y * pixelsPerUnit;
      AddPlaceholder(shaper, rect, std::exchange(Picture, nullptr)->GetName(), glyphs, scale, alpha);
      return;
    }
    const Rect& part = picture->GetPart();
    const Vector2 size{static_cast<float>(Picture->GetWidth()), static_cast<float>(Picture->GetHeight())};
    const Source source{TakeOffSeam({part.X, 1 - part.Y - part.Height, part.Width, part.Height}, size),
                        {},
                        {size.X * part.Width, size.Y * part.Height}};
    GraphicShaper(shaper, *picture, rect, source, color).Build();
  }
}

}  // namespace Engine
