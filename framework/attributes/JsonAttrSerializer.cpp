#include "framework/attributes/JsonAttrSerializer.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"

namespace Quarrow::Attributes {
namespace {

std::string SerializeAlone(const PlainValue& value) {
  if (value.IsEmpty()) return "null";
  if (value.GetType() != AttrValueType::STRING) return value.ToString();
  std::string text = "\"";
  for (const char c : value.GetText()) {
    if (c == '"' || c == '\\') text += '\\';
    text += c;
  }
  return text + '"';
}

}  // namespace

std::vector<std::uint8_t> LitJsonAttrSerializer::Serialize(const Attr& node) const {
  const std::string text = SerializeString(node);
  return {text.begin(), text.end()};
}

std::string LitJsonAttrSerializer::SerializeString(const Attr& node) const {
  if (node.IsValue()) return SerializeAlone(static_cast<const AttrValue&>(node).GetValue());
  JsonWriter writer(_prettyPrint);
  WriteContainer(node, writer);
  return writer.TakeText();
}

void LitJsonAttrSerializer::Serialize(const Attr& node, JsonWriter& writer) const {
  if (node.IsValue()) {
    writer.Value(static_cast<const AttrValue&>(node).GetValue());
  } else {
    WriteContainer(node, writer);
  }
}

void LitJsonAttrSerializer::Write(const AttrChild& child, JsonWriter& writer) {
  if (const Attr* container = child.GetContainer()) {
    WriteContainer(*container, writer);
  } else {
    writer.Value(child.GetValue());
  }
}

void LitJsonAttrSerializer::WriteContainer(const Attr& node, JsonWriter& writer) {
  if (node.IsDic()) {
    writer.StartObject();
    static_cast<const AttrDic&>(node).Visit([&](const std::string& key, const AttrChild& child) {
      writer.Name(key);
      Write(child, writer);
    });
    writer.EndObject();
  } else {
    writer.StartArray();
    for (const AttrChild& child : static_cast<const AttrList&>(node).GetChildren()) Write(child, writer);
    writer.EndArray();
  }
}

}  // namespace Quarrow::Attributes
