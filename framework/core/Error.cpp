/*
 * Writes an error as one line of text and reads such a line back. Reading takes the code and then
 * the message off the front; the rest is the detail, so later colons stay in it.
 */
#include "framework/core/Error.h"

#include "framework/core/text/NumberText.h"

namespace Quarrow::Base {

void Error::SetData(int code, std::string msg, std::string detail) {
  Code = code;
  Msg = std::move(msg);
  Detail = std::move(detail);
}

std::string Error::ToString() const {
  std::string text = std::to_string(Code) + ": " + Msg;
  if (!Detail.empty()) text += ": " + Detail;
  return text;
}

namespace {

/// Cuts off and returns what stands before the first colon; the colon takes the blank behind it along.
std::string_view TakePart(std::string_view& text) {
  const std::size_t colon = text.find(Error::Separator);
  const std::string_view part = text.substr(0, colon);
  // `min` keeps a colon at the very end from cutting past the text.
  text = colon == std::string_view::npos ? std::string_view() : text.substr(std::min(colon + 2, text.size()));
  return part;
}

}  // namespace

// "404: Not found: a: b" gives 404, "Not found" and "a: b". A code that can't be parsed counts as
// 0.
Error Error::FromString(std::string_view text) {
  if (text.find(Separator) == std::string_view::npos) return Error(std::string(text));
  const std::string_view code = TakePart(text);
  const std::string_view message = TakePart(text);
  return Error(Utils::NumberText::ParseInteger<std::int32_t>(code).value_or(0), std::string(message),
               std::string(text));
}

}  // namespace Quarrow::Base
