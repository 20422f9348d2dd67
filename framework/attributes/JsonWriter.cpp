#include "framework/attributes/JsonWriter.h"

#include <array>
#include <cmath>

#include "framework/core/text/NumberText.h"
#include "framework/core/text/Utf8.h"

namespace Quarrow::Attributes {
namespace {

constexpr char kPlain = 0;
constexpr char kUnit = 'u';

/// How each byte is written: as it is, as its 16-bit unit, or as a backslash and this letter.
constexpr std::array<char, 256> kEscapes = [] {
  std::array<char, 256> escapes{};
  for (std::size_t c = 0; c < escapes.size(); c++) escapes[c] = c >= 0x20 && c < 0x7F ? kPlain : kUnit;
  for (const auto& [c, letter] :
       {std::pair('"', '"'), {'\\', '\\'}, {'\b', 'b'}, {'\t', 't'}, {'\n', 'n'}, {'\f', 'f'}, {'\r', 'r'}}) {
    escapes[static_cast<std::uint8_t>(c)] = letter;
  }
  return escapes;
}();
char EscapeOf(char c) {
  return kEscapes[static_cast<std::uint8_t>(c)];
}

void AppendUnit(std::string& text, char32_t unit) {
  text += "\\u";
  for (int shift = 12; shift >= 0; shift -= 4) text += "0123456789ABCDEF"[unit >> shift & 0xF];
}

}  // namespace

void JsonWriter::Open(char bracket) {
  Separate();
  _text += bracket;
  _after = After::Start;
  _depth++;
}

void JsonWriter::Close(char bracket) {
  _depth--;
  if (_after == After::Value) BreakLine();
  _text += bracket;
  _after = After::Value;
}

void JsonWriter::Separate() {
  if (_after == After::Value) _text += ',';
  if (_after != After::Name && _depth > 0) BreakLine();
}

void JsonWriter::BreakLine() {
  if (_isPretty) (_text += '\n').append(static_cast<std::size_t>(_depth) * 2, ' ');
}

void JsonWriter::Name(std::string_view name) {
  Separate();
  AppendQuoted(name);
  _text += _isPretty ? ": " : ":";
  _after = After::Name;
}

void JsonWriter::Value(const PlainValue& value) {
  Separate();
  _after = After::Value;
  switch (value.GetType()) {
    case AttrValueType::EMPTY:
      _text += "null";
      break;
    case AttrValueType::STRING:
      AppendQuoted(value.GetText());
      break;
    case AttrValueType::BOOL:
      _text += value.ToBool() ? "true" : "false";
      break;
    case AttrValueType::INT:
    case AttrValueType::LONG:
      Utils::NumberText::Append(_text, value.ToLong());
      break;
    case AttrValueType::FLOAT:
    case AttrValueType::DOUBLE:
      AppendReal(value.ToDouble());
      break;
  }
}

void JsonWriter::AppendReal(double value) {
  if (!std::isfinite(value)) {
    _text += "null";
    return;
  }
  const std::size_t start = _text.size();
  Utils::NumberText::Append(_text, value);
  if (_text.find_first_of(".E", start) == std::string::npos) _text += ".0";
}

void JsonWriter::AppendQuoted(std::string_view text) {
  _text += '"';
  while (!text.empty()) {
    std::size_t plain = 0;
    while (plain < text.size() && EscapeOf(text[plain]) == kPlain) plain++;
    _text += text.substr(0, plain);
    text.remove_prefix(plain);
    if (text.empty()) break;
    if (const char letter = EscapeOf(text.front()); letter != kUnit) {
      (_text += '\\') += letter;
      text.remove_prefix(1);
      continue;
    }
    const char32_t character = Utils::Utf8::Take(text);
    if (character < 0x10000) {
      AppendUnit(_text, character);
    } else {
      AppendUnit(_text, Utils::Utf8::HighSurrogate(character));
      AppendUnit(_text, Utils::Utf8::LowSurrogate(character));
    }
  }
  _text += '"';
}

}  // namespace Quarrow::Attributes
