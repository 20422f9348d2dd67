/*
 * Parses JSON, then reads the same text a second time as tokens to reject one that ends before its
 * objects and arrays are closed.
 */
#include "framework/services/WholeJson.h"

#include "engine/core/Errors.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonStreamReader.h"

namespace Quarrow::Attributes {

static bool IsWhole(std::string text) {
  if (JsonAttrParser::IsEmptyString(text)) return false;
  int open = 0;
  for (JsonStreamReader reader(std::move(text)); reader.Read();) {
    const StreamToken token = reader.GetToken();
    if (token == StreamToken::ObjectStart || token == StreamToken::ArrayStart) open++;
    if (token == StreamToken::ObjectEnd || token == StreamToken::ArrayEnd) open--;
  }
  // For `{"a":[1` two brackets were opened and none closed, so 2 is left and the text is cut off.
  return open == 0;
}

std::shared_ptr<Attr> ParseWholeJson(std::string text) {
  auto document = JsonAttrParser().ParseString(text);
  if (!IsWhole(std::move(text))) throw Engine::FormatError("The data is cut off");
  return document;
}

}  // namespace Quarrow::Attributes
