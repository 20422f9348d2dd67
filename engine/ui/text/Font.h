#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/resources/Resource.h"

struct hb_font_t;
struct hb_language_impl_t;

namespace Engine {

/// One font file, measured in shares of the font size.
class FontFace {
 public:
  /// Letters that are small for their font size can be magnified.
  explicit FontFace(std::string file, float scale = 1);
  ~FontFace();
  FontFace(const FontFace&) = delete;
  FontFace& operator=(const FontFace&) = delete;

  /// Where it lies, for whoever draws its glyphs.
  const std::string& GetFile() const { return _file; }
  float GetScale() const { return _scale; }
  bool Has(char32_t character) const;
  float GetAscent() const { return _ascent; }
  float GetDescent() const { return _descent; }
  hb_font_t* GetHandle() const { return _font; }

  /// What handles count as one font size.
  static constexpr int kScale = 1 << 16;

 private:
  std::string _file;
  float _scale;
  hb_font_t* _font;
  float _ascent;
  float _descent;
};

/// A typeface for all the scripts that players write in: a list of font files, of which the first that knows
/// a character writes it. Files are found among the fonts of the system, and opened when a text needs them.
class Font final : public Resource {
 public:
  Font();

  /// The typeface of texts that name none.
  static const Font& GetDefault();

  /// Some letters look different in each of the languages that share them, as in Chinese and Japanese. Texts
  /// that are shaped from now on have the forms of this one: "zh-Hant".
  static void SetLanguage(const std::string& language);
  static const hb_language_impl_t* GetLanguage();
  /// Whether the language writes this sign as wide as a letter: Chinese and Japanese share quotation marks
  /// and dots with the others, but not their forms.
  static bool IsWide(char32_t character);

  /// The typeface that writes this text: another one where letters or accents are missing here, so that the
  /// two never meet within a name.
  const Font& Choose(std::string_view text) const;
  /// The first face when none knows the character; null when not even that file is there.
  const FontFace* Find(char32_t character) const;

 private:
  const FontFace* FindOwn(char32_t character) const;

  std::vector<std::string> _files;
  float _scale = 1;
  /// Writes the texts that this typeface can't, and all that aren't in Latin letters. Null for a typeface
  /// that writes whatever it can, letter by letter.
  std::shared_ptr<Font> _otherwise;

  BOOST_DESCRIBE_CLASS(Font, (), (), (), (_files, _scale, _otherwise))
};

}  // namespace Engine
