#include "framework/attributes/LitJsonAttrParser.h"

#include <optional>

#include "engine/core/Enums.h"
#include "engine/core/Errors.h"
#include "framework/attributes/LitJsonStreamReader.h"
#include "framework/attributes/StreamReaderExtensions.h"
#include "framework/core/text/NumberText.h"
#include "framework/core/text/Utf8.h"

namespace Quarrow::Attributes {
namespace {

/// The text between the quotes.
std::string Unquote(std::string_view quoted) {
  std::string text;
  for (std::size_t i = 0; i < quoted.size(); i++) {
    if (quoted[i] == '"') throw Engine::FormatError("Invalid string value.");
    if (quoted[i] == '\\' && ++i == quoted.size()) break;
    text += quoted[i];
  }
  return text;
}

std::shared_ptr<AttrValue> ReadBareValue(const std::string& text) {
  using Engine::EqualIgnoringCase;
  if (EqualIgnoringCase(text, "true")) return MakeValue(true);
  if (EqualIgnoringCase(text, "false")) return MakeValue(false);
  if (const auto value = Utils::NumberText::ParseInteger<std::int32_t>(text)) return MakeValue(*value);
  if (const auto value = Utils::NumberText::ParseInteger<std::int64_t>(text)) return MakeValue(*value);
  if (const auto value = Utils::NumberText::ParseNumber<float>(text)) return MakeValue(double{*value});
  if (const auto value = Utils::NumberText::ParseNumber<double>(text)) return MakeValue(*value);
  if (text.empty() || EqualIgnoringCase(text, "null")) return Attr::InvalidValue();
  return nullptr;
}

}  // namespace

std::shared_ptr<Attr> LitJsonAttrParser::Parse(std::span<const std::uint8_t> data) const {
  return ParseString(Utils::Utf8::Repair({reinterpret_cast<const char*>(data.data()), data.size()}));
}

std::shared_ptr<Attr> LitJsonAttrParser::ParseString(std::string data) const {
  const std::string text(Utils::NumberText::Trim(data));
  if (text.size() >= 2 && text.front() == '"' && text.back() == '"') {
    return MakeValue(Unquote(std::string_view(text).substr(1, text.size() - 2)));
  }
  std::string mistake;
  LitJsonStreamReader reader(text);
  try {
    if (reader.Read()) return ParseElement(reader);
  } catch (const Engine::FormatError& error) {
    mistake = error.what();
  }
  if (auto value = ReadBareValue(text)) return value;
  throw Engine::FormatError("Error reading data: " + mistake);
}

}  // namespace Quarrow::Attributes
