#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math/Color.h"
#include "engine/core/math/Vector.h"
#include "engine/ui/text/ReadingOrder.h"

namespace Engine {

class Font;
class FontFace;

enum class Alignment : int { Automatic, Left, Center, Right, Justified };
BOOST_DESCRIBE_ENUM(Alignment, Automatic, Left, Center, Right, Justified)

/// A character, or several joined ones, as it is drawn.
struct Glyph {
  const FontFace* Face;
  /// Within the face.
  std::uint32_t Index;
  /// On the line's base, to the right and upwards from the top left of the text.
  Vector2 Position;
  /// Set by a tag in the text; otherwise the text's own colour holds.
  std::optional<Color> Tint;
  /// Where its characters begin in the text without tags, in bytes.
  std::size_t Place;
};

struct TextFormat {
  float FontSize = 20;
  /// Lines are broken to stay within this width; 0 for no limit.
  float Width = 0;
  /// What follows the last line is left out; 0 for no limit.
  int MaxLines = 0;
  /// Added between characters and between lines.
  Vector2 Spacing;
  Alignment Lines = Alignment::Left;
  /// Lines end between words in languages without blanks, too, even if that takes more of them.
  bool KeepsWords = false;
};

/// Lines of text, ready to be drawn.
struct TextLayout {
  std::vector<Glyph> Glyphs;
  Vector2 Size;
  /// Where another character would follow the last one.
  Vector2 End;
  int LineCount = 0;
  /// Whether lines were left out.
  bool IsCut = false;
  /// Whether a word that is wider than a whole line goes on in the next one.
  bool CutsWord = false;
};

/// A text whose characters are found and measured once, for any size and width.
///
/// Tags colour what follows them: "[RRGGBB]" or "[RRGGBBAA]" up to the next "[-]", which brings back the
/// colour before. Anything else in brackets is text.
class Text {
 public:
  Text(std::string_view text, const Font& font, bool readsTags = true);

  /// The text without tags.
  const std::string& GetPlain() const { return _plain; }
  /// Whether lines may end within words, as in languages without blanks.
  bool MayPartWords() const;
  TextLayout Arrange(const TextFormat& format) const;

 private:
  /// What ends between two letters, so that a line may end there, too: behind a hyphen, and among ideographs,
  /// which have no blanks between their words.
  enum class Gap : std::uint8_t { None, Letter, Word, Phrase };

  struct Piece {
    const FontFace* Face;
    std::uint32_t Index;
    std::size_t Place;
    Vector2 Offset;
    float Advance;  // all in shares of the font size
    std::optional<Color> Tint;
    char32_t Character;
    ReadingOrder::Level Level = 0;
    Gap Before = Gap::None;
  };
  struct Line {
    std::size_t Begin, End;
    float Width;
    bool EndsParagraph;
  };

  void Shape(std::size_t begin, std::size_t end, const FontFace* face, ReadingOrder::Level level);
  static Gap FindGap(char32_t last, char32_t next);
  std::vector<Line> Break(const TextFormat& format, Gap least) const;

  std::vector<std::pair<std::size_t, std::optional<Color>>> _colors;  // from which place on
  std::string _plain;          // behind the colours, which are found on the way
  std::vector<Piece> _pieces;  // in reading order
  float _ascent = 1;
  float _descent = 0.25f;
};

std::string WithoutTags(std::string_view text);

/// The character that begins at a place in UTF-8, and its length in bytes. Broken bytes read as U+FFFD, one
/// by one.
std::pair<char32_t, std::size_t> ReadCharacter(std::string_view text, std::size_t place);

}  // namespace Engine
