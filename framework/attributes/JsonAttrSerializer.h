#pragma once

#include "framework/attributes/AttrChild.h"
#include "framework/attributes/IAttrParser.h"
#include "framework/attributes/JsonWriter.h"

namespace Quarrow::Attributes {

/// Writes dictionaries and lists as JSON, with members in their order and absent nodes as null. A value by
/// itself has a shorter form, in which stored settings are kept: the text of `ToString`, with quotes around a
/// STRING and "null" for an EMPTY one.
class LitJsonAttrSerializer : public IAttrSerializer {
 public:
  using IAttrSerializer::Serialize;
  using IAttrSerializer::SerializeString;
  std::vector<std::uint8_t> Serialize(const Attr& node) const override;
  std::string SerializeString(const Attr& node) const override;

  void Serialize(const Attr& node, JsonWriter& writer) const;

  bool GetPrettyPrint() const { return _prettyPrint; }
  void SetPrettyPrint(bool value) { _prettyPrint = value; }

 private:
  static void Write(const AttrChild& child, JsonWriter& writer);
  static void WriteContainer(const Attr& node, JsonWriter& writer);

  bool _prettyPrint = false;
};

/// The serializer for every JSON text of the client.
class JsonAttrSerializer final : public LitJsonAttrSerializer {};

}  // namespace Quarrow::Attributes
