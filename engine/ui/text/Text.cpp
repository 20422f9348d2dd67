#include "engine/ui/text/Text.h"

#include <hb.h>

#include "engine/ui/text/Font.h"

namespace Engine {
namespace {

/// What a character takes up where not even one font is there.
constexpr float kGuessedAdvance = 0.5f;

using Colors = std::vector<std::pair<std::size_t, std::optional<Color>>>;

/// The colour of a tag that begins here, with the length of the tag; length 0 when this is none.
std::pair<std::optional<Color>, std::size_t> ReadTag(std::string_view text) {
  const std::size_t end = text.find(']');
  if (end == 2 && text[1] == '-') return {std::nullopt, 3};
  if (end != 7 && end != 9) return {std::nullopt, 0};
  const std::string_view digits = text.substr(1, end - 1);
  const std::optional<Color> color = digits[0] == '#' ? std::nullopt : Color::Parse(digits);
  return {color, color ? end + 1 : 0};
}

std::string TakeTags(std::string_view text, Colors* colors) {
  std::string plain;
  std::vector<Color> open;
  std::size_t place = 0;
  while (place < text.size()) {
    const auto [color, length] =
        text[place] == '[' ? ReadTag(text.substr(place)) : std::pair(std::optional<Color>(), std::size_t{0});
    if (length == 0) {
      plain += text[place++];
      continue;
    }
    if (color) {
      open.push_back(*color);
    } else if (!open.empty()) {
      open.pop_back();
    }
    if (colors) colors->emplace_back(plain.size(), open.empty() ? std::nullopt : std::optional(open.back()));
    place += length;
  }
  return plain;
}

bool IsIdeograph(char32_t c) {
  return (c >= 0x2E80 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0) ||
         (c >= 0x20000 && c < 0x40000);
}

/// Marks that a line must not begin with, small letters among them.
bool ClosesText(char32_t c) {
  constexpr std::u32string_view kSigns =
      U"、。，．！？：；）」』】〉》〕ー々…・～％”’,.!?:;)%ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮ";
  return kSigns.find(c) != kSigns.npos;
}

/// Marks that a line must not end with.
bool OpensText(char32_t c) {
  constexpr std::u32string_view kSigns = U"（「『【〈《〔“‘(";
  return kSigns.find(c) != kSigns.npos;
}

/// Japanese writes foreign words in these.
bool IsKatakana(char32_t c) {
  return c > 0x30A0 && c < 0x3100 && c != U'・';
}

/// Japanese words end in these, and mostly begin with others.
bool IsHiragana(char32_t c) {
  return c > 0x3040 && c < 0x30A0;
}

bool EndsPhrase(char32_t c) {
  constexpr std::u32string_view kSigns = U"、。，！？：；…）」』”";
  return kSigns.find(c) != kSigns.npos;
}

/// A picture's skin colour follows it as a character of its own. The font has no coloured pictures, and would
/// draw a square.
void HideSkinTones(hb_buffer_t& buffer) {
  constexpr hb_codepoint_t kInvisible = 0xFE0F;
  unsigned count = 0;
  hb_glyph_info_t* characters = hb_buffer_get_glyph_infos(&buffer, &count);
  for (hb_glyph_info_t& character : std::span(characters, count)) {
    if (character.codepoint >= 0x1F3FB && character.codepoint <= 0x1F3FF) character.codepoint = kInvisible;
  }
}

/// Whether a mark lies so far from its letter that it runs through the neighbouring lines. No language puts
/// so many on one letter.
bool LeavesLine(const FontFace& face, hb_codepoint_t glyph, const hb_glyph_position_t& position) {
  // In font sizes. Khmer reaches that far below what its font says.
  constexpr float kMostAbove = 0.12f, kMostBelow = 0.3f;
  hb_glyph_extents_t ink;
  if (position.x_advance != 0 || !hb_font_get_glyph_extents(face.GetHandle(), glyph, &ink)) return false;
  const float top = static_cast<float>(position.y_offset + ink.y_bearing) / FontFace::kScale;
  const float bottom = top + static_cast<float>(ink.height) / FontFace::kScale;
  return top > face.GetAscent() + kMostAbove || bottom < -face.GetDescent() - kMostBelow;
}

}  // namespace

std::pair<char32_t, std::size_t> ReadCharacter(std::string_view text, std::size_t place) {
  const auto byte = [text, place](std::size_t i) -> unsigned {
    return place + i < text.size() ? static_cast<unsigned char>(text[place + i]) : 0;
  };
  const unsigned first = byte(0);
  if (first < 0x80) return {first, 1};
  const std::size_t length = first >= 0xF0 && first < 0xF5 ? 4 : first >= 0xE0 && first < 0xF0 ? 3 : 2;
  if (first < 0xC2 || first >= 0xF5) return {0xFFFD, 1};
  char32_t character = first & (0xFF >> (length + 1));
  for (std::size_t i = 1; i < length; i++) {
    if ((byte(i) & 0xC0) != 0x80) return {0xFFFD, 1};
    character = character << 6 | (byte(i) & 0x3F);
  }
  return {character, length};
}

std::string WithoutTags(std::string_view text) {
  return TakeTags(text, nullptr);
}

// ---- finding and measuring glyphs ----

Text::Text(std::string_view text, const Font& font, bool readsTags)
    : _plain(readsTags ? TakeTags(text, &_colors) : std::string(text)) {
  const Font& typeface = font.Choose(_plain);
  // Lines are equally high in all typefaces, and their letters stand at the same place.
  if (const FontFace* face = Font::GetDefault().Find(U'x')) {
    _ascent = face->GetAscent();
    _descent = face->GetDescent();
  }
  // Stretches of one face and direction are shaped as a whole. Blanks go with what stands before them.
  const std::vector<ReadingOrder::Level> levels = ReadingOrder::FindLevels(_plain);
  const auto getLevel = [&levels](std::size_t place) { return levels.empty() ? 0 : levels[place]; };
  std::size_t begin = 0;
  const FontFace* current = nullptr;
  for (std::size_t place = 0; place < _plain.size();) {
    const auto [character, length] = ReadCharacter(_plain, place);
    const bool endsLine = character == U'\n';
    const bool goesAlong = place > begin && current && character <= U' ' && !endsLine;
    const FontFace* face = goesAlong || endsLine ? current : typeface.Find(character);
    if (face != current || endsLine || (place > begin && getLevel(place) != getLevel(begin))) {
      Shape(begin, place, current, getLevel(begin));
      begin = place;
      current = face;
    }
    place += length;
    if (endsLine) {
      _pieces.push_back({nullptr, 0, begin, {}, 0, {}, U'\n'});
      begin = place;
    }
  }
  if (begin < _plain.size()) Shape(begin, _plain.size(), current, getLevel(begin));

  std::size_t next = 0;
  std::optional<Color> tint;
  char32_t last = U'\n';
  for (Piece& piece : _pieces) {
    while (next < _colors.size() && _colors[next].first <= piece.Place) tint = _colors[next++].second;
    piece.Tint = tint;
    piece.Before = FindGap(std::exchange(last, piece.Character), piece.Character);
  }
}

Text::Gap Text::FindGap(char32_t last, char32_t next) {
  if (!IsIdeograph(last) && !IsIdeograph(next)) return last == U'-' && next > U'9' ? Gap::Phrase : Gap::None;
  const bool isUnit = last >= U'0' && last <= U'9';
  if (OpensText(last) || ClosesText(next) || isUnit || (IsKatakana(last) && IsKatakana(next)))
    return Gap::None;
  if (EndsPhrase(last)) return Gap::Phrase;
  const bool standsBefore = last == U'お' || last == U'ご';
  return IsHiragana(last) && !IsHiragana(next) && !standsBefore ? Gap::Word : Gap::Letter;
}

void Text::Shape(std::size_t begin, std::size_t end, const FontFace* face, ReadingOrder::Level level) {
  if (begin == end) return;
  if (!face) {
    for (std::size_t place = begin; place < end;) {
      const auto [character, length] = ReadCharacter(_plain, place);
      _pieces.push_back({nullptr, 0, place, {}, kGuessedAdvance, {}, character});
      place += length;
    }
    return;
  }
  const std::unique_ptr<hb_buffer_t, void (*)(hb_buffer_t*)> buffer(hb_buffer_create(), hb_buffer_destroy);
  hb_buffer_add_utf8(buffer.get(), _plain.data(), static_cast<int>(_plain.size()),
                     static_cast<unsigned>(begin), static_cast<int>(end - begin));
  HideSkinTones(*buffer);
  hb_buffer_set_direction(buffer.get(), level % 2 == 1 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_buffer_set_language(buffer.get(), Font::GetLanguage());
  hb_buffer_guess_segment_properties(buffer.get());
  // The font finds a language's forms by the script, which a sign behind a foreign name or a number doesn't
  // tell.
  const char32_t first = ReadCharacter(_plain, begin).first;
  if (hb_buffer_get_script(buffer.get()) == HB_SCRIPT_INVALID && (IsIdeograph(first) || Font::IsWide(first)))
    hb_buffer_set_script(buffer.get(), HB_SCRIPT_HAN);
  hb_shape(face->GetHandle(), buffer.get(), nullptr, 0);
  // Glyphs come from the left.
  if (level % 2 == 1) hb_buffer_reverse(buffer.get());
  unsigned count = 0;
  const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer.get(), &count);
  const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer.get(), nullptr);
  const auto share = [](hb_position_t length) { return static_cast<float>(length) / FontFace::kScale; };
  for (unsigned i = 0; i < count; i++) {
    if (LeavesLine(*face, glyphs[i].codepoint, positions[i])) continue;
    const std::size_t place = glyphs[i].cluster;
    // Ink that begins left of its letter's place, like the foot of a J, would fill the blank before it.
    hb_glyph_extents_t ink;
    if (!_pieces.empty() && _pieces.back().Character == U' ' &&
        hb_font_get_glyph_extents(face->GetHandle(), glyphs[i].codepoint, &ink))
      _pieces.back().Advance -= share(std::min(ink.x_bearing, 0));
    _pieces.push_back({face,
                       glyphs[i].codepoint,
                       place,
                       {share(positions[i].x_offset), share(positions[i].y_offset)},
                       share(positions[i].x_advance),
                       {},
                       ReadCharacter(_plain, place).first,
                       level});
  }
}

// ---- lines ----

std::vector<Text::Line> Text::Break(const TextFormat& format, Gap least) const {
  std::vector<Line> lines;
  Line line{0, 0, 0, false};
  float width = 0;                // with the blanks at the end
  std::optional<Line> breakable;  // the line up to the last place where it may end
  std::size_t next = 0;           // where the line after that begins
  const auto finish = [&](Line finished, std::size_t from) {
    lines.push_back(finished);
    line = {from, from, 0, false};
    width = 0;
    breakable.reset();
  };
  for (std::size_t i = 0; i < _pieces.size(); i++) {
    const Piece& piece = _pieces[i];
    if (piece.Character == U'\n') {
      line.EndsParagraph = true;
      finish(line, i + 1);
      continue;
    }
    const bool isBlank = piece.Character == U' ' || piece.Character == U'\t';
    if (piece.Before >= least && i > line.Begin) {
      breakable = line;
      next = i;
    }
    const float advance = piece.Advance * format.FontSize + format.Spacing.X;
    if (!isBlank && format.Width > 0 && width + advance > format.Width && i > line.Begin) {
      // A word that is wider than a whole line is cut where it must be.
      const std::size_t from = breakable ? next : i;
      finish(breakable ? *breakable : line, from);
      i = from - 1;
      continue;
    }
    width += advance;
    if (!isBlank) {
      line.End = i + 1;
      line.Width = width;
    } else {
      breakable = line;
      next = i + 1;
    }
  }
  line.EndsParagraph = true;
  lines.push_back(line);
  return lines;
}

bool Text::MayPartWords() const {
  return std::ranges::count(_pieces, Gap::Letter, &Piece::Before) > 0;
}

TextLayout Text::Arrange(const TextFormat& format) const {
  TextLayout layout;
  if (_plain.empty()) return layout;
  Gap least = format.KeepsWords ? Gap::Word : Gap::Letter;
  std::vector<Line> lines = Break(format, least);
  const auto cutsWord = [this](const std::vector<Line>& some, Gap gap) {
    return std::ranges::any_of(some, [&](const Line& line) {
      return line.Begin > 0 && _pieces[line.Begin - 1].Character > U' ' && _pieces[line.Begin].Before < gap;
    });
  };
  layout.CutsWord = cutsWord(lines, least);
  const auto keepWhole = [&](Gap gap) {
    if (least >= gap) return;
    std::vector<Line> others = Break(format, gap);
    if (others.size() != lines.size() || cutsWord(others, gap)) return;
    least = gap;
    lines = std::move(others);
  };
  const bool isCentred = format.Lines == Alignment::Center;
  if (lines.size() > 1 && !layout.CutsWord && MayPartWords()) {
    // Phrases and words stay whole where that takes no further line.
    if (isCentred) keepWhole(Gap::Phrase);
    keepWhole(Gap::Word);
  }
  if (isCentred && format.Width > 0 && lines.size() > 1 && !layout.CutsWord) {
    // Centred lines are about equally long: as many as before, in the least width that holds them.
    TextFormat narrower = format;
    float tooNarrow = 0, wideEnough = format.Width;
    while (wideEnough - tooNarrow > format.FontSize / 8) {
      narrower.Width = (tooNarrow + wideEnough) / 2;
      std::vector<Line> others = Break(narrower, least);
      const bool fits = others.size() == lines.size() && !cutsWord(others, least);
      (fits ? wideEnough : tooNarrow) = narrower.Width;
      if (fits) lines = std::move(others);
    }
  }
  if (format.MaxLines > 0 && lines.size() > static_cast<std::size_t>(format.MaxLines)) {
    lines.resize(static_cast<std::size_t>(format.MaxLines));
    layout.IsCut = true;
  }
  for (const Line& line : lines) layout.Size.X = std::max(layout.Size.X, line.Width);
  const float room = format.Width > 0 ? format.Width : layout.Size.X;
  const float height = (_ascent + _descent) * format.FontSize;

  float top = 0;
  float left = 0, right = 0;  // of the last line
  for (const Line& line : lines) {
    const float free = room - line.Width;
    float x = format.Lines == Alignment::Center ? free / 2 : format.Lines == Alignment::Right ? free : 0;
    const auto blanks = std::count_if(_pieces.begin() + static_cast<std::ptrdiff_t>(line.Begin),
                                      _pieces.begin() + static_cast<std::ptrdiff_t>(line.End),
                                      [](const Piece& piece) { return piece.Character == U' '; });
    const bool isStretched = format.Lines == Alignment::Justified && !line.EndsParagraph && blanks > 0;
    const float stretch = isStretched ? free / static_cast<float>(blanks) : 0;
    std::vector<ReadingOrder::Level> levels;
    for (std::size_t i = line.Begin; i < line.End; i++) levels.push_back(_pieces[i].Level);
    float end = left = x;
    for (const std::size_t i : ReadingOrder::PutInLine(levels)) {
      const Piece& piece = _pieces[line.Begin + i];
      const float begin = x;
      const Vector2 position{x, -top - _ascent * format.FontSize};
      layout.Glyphs.push_back(
          {piece.Face, piece.Index, position + piece.Offset * format.FontSize, piece.Tint, piece.Place});
      x += piece.Advance * format.FontSize + format.Spacing.X + (piece.Character == U' ' ? stretch : 0);
      // What is read from the right goes on at its left side.
      if (line.Begin + i + 1 == line.End) end = piece.Level % 2 == 1 ? begin : x;
    }
    layout.End = {end, -top - _ascent * format.FontSize};
    right = x;
    top += height + format.Spacing.Y;
  }
  // Blanks at the end take no room, but what is typed next comes behind them, at the edge of the line.
  for (std::size_t i = lines.back().End; !layout.IsCut && i < _pieces.size(); i++) {
    const float advance = _pieces[i].Advance * format.FontSize + format.Spacing.X;
    const bool isFromRight = _pieces[i].Level % 2 == 1;
    if (i == lines.back().End) layout.End.X = isFromRight ? left : right;
    layout.End.X += isFromRight ? -advance : advance;
  }
  layout.Size.Y = top - format.Spacing.Y;
  layout.LineCount = static_cast<int>(lines.size());
  return layout;
}

}  // namespace Engine
