#include "engine/ui/text/Font.h"

#include <hb-ot.h>
#include <hb.h>

#include <filesystem>

#include "engine/core/Console.h"
#include "engine/ui/text/Text.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Font>("Font"); });

constexpr std::array kFolders{"/usr/share/fonts/truetype/noto/", "/usr/share/fonts/opentype/noto/",
                              "/usr/share/fonts/truetype/ancient-scripts/",
                              "/usr/share/fonts/truetype/eurofurence/"};

/// Files are large: each is opened once for the whole program.
const FontFace* Open(const std::string& name, float scale = 1) {
  static std::map<float, std::map<std::string, std::unique_ptr<FontFace>>> faces;
  const auto [place, isNew] = faces[scale].try_emplace(name);
  if (!isNew) return place->second.get();
  for (const std::string folder : kFolders) {
    if (std::filesystem::exists(folder + name))
      place->second = std::make_unique<FontFace>(folder + name, scale);
  }
  if (!place->second) Console::Write(LogKind::Error, "There is no font file " + name);
  return place->second.get();
}

float Measure(hb_font_t* font, hb_ot_metrics_tag_t what) {
  hb_position_t value = 0;
  hb_ot_metrics_get_position(font, what, &value);
  return static_cast<float>(value) / FontFace::kScale;
}

}  // namespace

FontFace::FontFace(std::string file, float scale) : _file(std::move(file)), _scale(scale) {
  hb_blob_t* blob = hb_blob_create_from_file(_file.c_str());
  hb_face_t* face = hb_face_create(blob, 0);
  _font = hb_font_create(face);
  const int unit = static_cast<int>(std::lround(kScale * scale));
  hb_font_set_scale(_font, unit, unit);
  // The font keeps what it needs.
  hb_face_destroy(face);
  hb_blob_destroy(blob);
  _ascent = Measure(_font, HB_OT_METRICS_TAG_HORIZONTAL_ASCENDER);
  _descent = -Measure(_font, HB_OT_METRICS_TAG_HORIZONTAL_DESCENDER);
}

FontFace::~FontFace() {
  hb_font_destroy(_font);
}

bool FontFace::Has(char32_t character) const {
  // The usual blank and hyphen are drawn for those at which no line may end, where a file lacks these.
  if (character == U'\u00A0' || character == U'\u202F') character = U' ';
  if (character == U'\u2011') character = U'\u2010';
  hb_codepoint_t glyph = 0;
  return hb_font_get_nominal_glyph(_font, character, &glyph) != 0;
}

Font::Font()
    : _files{"NotoSans-Regular.ttf",          "NotoSansCJK-Regular.ttc",
             "NotoSansArabic-Regular.ttf",    "NotoSansHebrew-Regular.ttf",
             "NotoSansThai-Regular.ttf",      "NotoSansDevanagari-Regular.ttf",
             "NotoSansMath-Regular.ttf",      "NotoSansSymbols-Regular.ttf",
             "NotoSansSymbols2-Regular.ttf",  "Symbola_hint.ttf",
             "NotoSansBengali-Regular.ttf",   "NotoSansTamil-Regular.ttf",
             "NotoSansTelugu-Regular.ttf",    "NotoSansGujarati-Regular.ttf",
             "NotoSansGurmukhi-Regular.ttf",  "NotoSansKannada-Regular.ttf",
             "NotoSansMalayalam-Regular.ttf", "NotoSansOriya-Regular.ttf",
             "NotoSansSinhala-Regular.ttf",   "NotoSansGeorgian-Regular.ttf",
             "NotoSansArmenian-Regular.ttf",  "NotoSansEthiopic-Regular.ttf",
             "NotoSansKhmer-Regular.ttf",     "NotoSansLao-Regular.ttf",
             "NotoSansMyanmar-Regular.ttf",   "NotoSansTifinagh-Regular.ttf"} {}

const Font& Font::GetDefault() {
  static const Font font;
  return font;
}

static hb_language_t& Language() {
  static hb_language_t language = hb_language_from_string("en", -1);
  return language;
}

void Font::SetLanguage(const std::string& language) {
  Language() = hb_language_from_string(language.c_str(), -1);
}

const hb_language_impl_t* Font::GetLanguage() {
  return Language();
}

bool Font::IsWide(char32_t character) {
  constexpr std::u32string_view kShared = U"“”…";
  if (kShared.find(character) == kShared.npos) return false;
  const std::string_view language = hb_language_to_string(Language());
  return language.starts_with("zh") || language.starts_with("ja");
}

const Font& Font::Choose(std::string_view text) const {
  if (!_otherwise) return *this;
  hb_unicode_funcs_t* unicode = hb_unicode_funcs_get_default();
  for (std::size_t place = 0; place < text.size();) {
    const auto [character, length] = ReadCharacter(text, place);
    place += length;
    const hb_script_t script = hb_unicode_script(unicode, character);
    const bool isAccent = hb_unicode_combining_class(unicode, character) != 0;
    // Numbers, signs and pictures go with any letters.
    if ((script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED) && !isAccent) continue;
    if (script != HB_SCRIPT_LATIN || !FindOwn(character)) return *_otherwise;
  }
  return *this;
}

const FontFace* Font::FindOwn(char32_t character) const {
  // The face of the letters has the wide form.
  if (IsWide(character)) character = U'。';
  for (const std::string& file : _files) {
    const FontFace* face = Open(file, _scale);
    if (face && face->Has(character)) return face;
  }
  return nullptr;
}

const FontFace* Font::Find(char32_t character) const {
  if (const FontFace* face = FindOwn(character)) return face;
  if (_otherwise) return _otherwise->Find(character);
  // The usual one has more scripts.
  if (this != &GetDefault()) return GetDefault().Find(character);
  return Open(_files.front());
}

}  // namespace Engine
