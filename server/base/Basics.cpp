#include "server/base/Basics.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"

namespace Server {

void Refuse(int code, const char* why) {
  throw Refusal(code, why);
}

std::string ToJson(const Attr& node) {
  return Quarrow::Attributes::JsonAttrSerializer().SerializeString(node);
}

Node ParseJson(std::string text) {
  try {
    if (Node node = Quarrow::Attributes::JsonAttrParser().ParseString(std::move(text))) return node;
  } catch (const Engine::FormatError&) {
  }
  throw Refusal(Refusal::kMalformed, "This is not JSON.");
}

Dic ParseRecord(std::string text) {
  // A few kilobytes can unfold to millions of values, each of which takes many times its length.
  constexpr std::ptrdiff_t kMostValues = 300'000;
  const auto isBeforeValue = [](char letter) { return letter == ',' || letter == '[' || letter == '{'; };
  Demand(std::ranges::count_if(text, isBeforeValue) <= kMostValues, Refusal::kMalformed, "This is too much.");
  const Node node = ParseJson(std::move(text));
  Demand(!node->IsList(), Refusal::kMalformed, "This is no record.");
  return node->AsDic();
}

Dic GetDic(const AttrDic& parent, std::string_view key) {
  const Node member = parent.Get(key);
  return member && member->IsDic() ? member->AsDic() : MakeDic();
}

List GetList(const AttrDic& parent, std::string_view key) {
  const Node member = parent.Get(key);
  return member && member->IsList() ? member->AsList() : MakeList();
}

std::string GetText(const AttrDic& parent, std::string_view key, std::size_t limit) {
  std::string text = parent.Get<std::string>(key);
  const auto characters = std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; });
  if (static_cast<std::size_t>(characters) > limit || text.size() > 4 * limit)
    throw Refusal(Refusal::kMalformed, "This text is too long: " + std::string(key));
  return text;
}

}  // namespace Server
