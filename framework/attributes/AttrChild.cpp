#include "framework/attributes/AttrChild.h"

#include <cstring>
#include <new>

namespace Quarrow::Attributes {

AttrChild::AttrChild(const PlainValue& value) {
  if (value.GetType() != AttrValueType::STRING) {
    new (_data) PlainValue(value);
    _kind = Kind::Plain;
    return;
  }
  const std::string_view text = value.GetText();
  if (text.size() <= sizeof _data) {
    std::copy_n(text.data(), text.size(), reinterpret_cast<char*>(_data));
    _length = static_cast<std::uint8_t>(text.size());
    _kind = Kind::ShortText;
  } else {
    auto letters = std::make_unique_for_overwrite<char[]>(text.size());
    std::copy_n(text.data(), text.size(), letters.get());
    new (_data) LongText{std::move(letters), text.size()};
    _kind = Kind::LongText;
  }
}

AttrChild::AttrChild(std::shared_ptr<Attr> node) {
  if (!node) return;
  new (_data) Node(std::move(node));
  _kind = Kind::Node;
}

void AttrChild::Take(AttrChild& other) noexcept {
  if (other._kind == Kind::Node) {
    new (_data) Node(std::move(other.As<Node>()));
  } else if (other._kind == Kind::LongText) {
    new (_data) LongText(std::move(other.As<LongText>()));
  } else {
    std::memcpy(_data, other._data, sizeof _data);
  }
  _length = other._length;
  _kind = other._kind;
  other.Clear();
}

AttrChild AttrChild::Clone() const {
  if (_kind == Kind::Absent) return {};
  const Attr* container = GetContainer();
  return container ? AttrChild(container->Clone()) : AttrChild(GetValue());
}

PlainValue AttrChild::GetValue() const {
  switch (_kind) {
    case Kind::Plain:
      return As<PlainValue>();
    case Kind::ShortText:
      return std::string_view(reinterpret_cast<const char*>(_data), _length);
    case Kind::LongText:
      return std::string_view(As<LongText>().Letters.get(), As<LongText>().Length);
    case Kind::Node:
      if (As<Node>()->IsValue()) return static_cast<const AttrValue&>(*As<Node>()).GetValue();
      break;
    case Kind::Absent:
      break;
  }
  return {};
}

std::shared_ptr<Attr> AttrChild::GetNode() {
  if (_kind == Kind::Absent) return nullptr;
  if (_kind != Kind::Node) *this = AttrChild(MakeValue(GetValue()));
  return As<Node>();
}

std::shared_ptr<AttrValue> AttrChild::GetValueNode() {
  return IsAbsent() || GetContainer() ? Attr::InvalidValue() : std::static_pointer_cast<AttrValue>(GetNode());
}

std::int32_t AttrChild::GetHashCode() const {
  if (_kind == Kind::Absent) return 0;
  const Attr* container = GetContainer();
  return container ? container->GetHashCode() : GetValue().GetHashCode();
}

void AttrChild::Print(std::string& text, Attr::Style style) const {
  if (_kind == Kind::Absent) return;
  if (const Attr* container = GetContainer()) {
    container->Print(text, style);
  } else {
    AttrValue::PrintValue(GetValue(), text, style);
  }
}

bool operator==(const AttrChild& a, const AttrChild& b) {
  const Attr* first = a.GetContainer();
  const Attr* second = b.GetContainer();
  if (first || second) return first && second && Attr::Equals(first, second);
  if (a._kind == AttrChild::Kind::Node && b._kind == AttrChild::Kind::Node) {
    return Attr::Equals(a.As<AttrChild::Node>(), b.As<AttrChild::Node>());
  }
  return a.IsAbsent() == b.IsAbsent() && a.GetValue() == b.GetValue();
}

}  // namespace Quarrow::Attributes
