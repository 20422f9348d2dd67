#include "framework/attributes/UrlQueryAttrSerializer.h"

#include "engine/core/Text.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"

namespace Quarrow::Attributes {
namespace {

/// Writes below a name that grows and shrinks with the way down.
class QueryWriter {
 public:
  explicit QueryWriter(std::string prefix) : _name(std::move(prefix)) {}
  std::string TakeText() { return std::move(_text); }

  void Write(const Attr& node) {
    if (node.IsValue()) {
      WriteValue(static_cast<const AttrValue&>(node).GetValue());
      return;
    }
    const std::size_t length = _name.size();
    const char* separator = "";
    const auto writeMember = [&](const AttrChild& child) {
      _text += separator;
      separator = "&";
      if (const Attr* container = child.GetContainer()) {
        Write(*container);
      } else {
        WriteValue(child.GetValue());
      }
      _name.resize(length);
    };
    if (node.IsList()) {
      for (const AttrChild& child : static_cast<const AttrList&>(node).GetChildren()) {
        if (length > 0) _name += "[]";
        writeMember(child);
      }
    } else {
      static_cast<const AttrDic&>(node).Visit([&](const std::string& key, const AttrChild& child) {
        if (length > 0) _name += '[';
        _name += Engine::EscapeUrl(key);
        if (length > 0) _name += ']';
        writeMember(child);
      });
    }
  }

 private:
  void WriteValue(const PlainValue& value) {
    if (!_name.empty()) (_text += _name) += '=';
    _text += Engine::EscapeUrl(value.ToString());
  }

  std::string _name;
  std::string _text;
};

}  // namespace

std::string UrlQueryAttrSerializer::SerializeString(const Attr& node) const {
  QueryWriter writer({});
  writer.Write(node);
  return writer.TakeText();
}

std::vector<std::uint8_t> UrlQueryAttrSerializer::Serialize(const Attr& node) const {
  const std::string text = SerializeString(node);
  return {text.begin(), text.end()};
}

std::string UrlQueryAttrSerializer::Convert(const std::shared_ptr<Attr>& data,
                                            const std::string& prefix) const {
  QueryWriter writer(prefix);
  writer.Write(data ? *data : *Attr::Invalid());
  return writer.TakeText();
}

}  // namespace Quarrow::Attributes
