#include "framework/attributes/JsonAttrParser.h"

#include "engine/core/Errors.h"
#include "framework/attributes/JsonStreamReader.h"
#include "framework/attributes/StreamReaderExtensions.h"
#include "framework/core/text/Utf8.h"

namespace Quarrow::Attributes {

std::shared_ptr<Attr> StreamReaderAttrParser::Parse(std::span<const std::uint8_t> data) const {
  return ParseString(Utils::Utf8::Repair({reinterpret_cast<const char*>(data.data()), data.size()}));
}

std::shared_ptr<Attr> StreamReaderAttrParser::ParseString(std::string data) const {
  if (IsEmptyString(data)) return Attr::Invalid();
  try {
    const auto reader = CreateStreamReader(std::move(data));
    reader->Read();
    auto node = ParseElement(*reader);
    if (!reader->Read()) return node ? node : Attr::Invalid();
  } catch (const Engine::FormatError&) {
    // The caller hears of every failure in the same words.
  }
  throw Engine::FormatError("Error reading data");
}

bool StreamReaderAttrParser::IsEmptyString(std::string_view data) {
  return data.find_first_not_of(std::string_view("\0\t\n\r ", 5)) == std::string_view::npos;
}

std::unique_ptr<IStreamReader> FastJsonAttrParser::CreateStreamReader(std::string data) const {
  return std::make_unique<FastJsonStreamReader>(std::move(data));
}

}  // namespace Quarrow::Attributes
