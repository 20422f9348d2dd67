#include "framework/attributes/Attr.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"

namespace Quarrow::Attributes {
namespace {

/// Nodes are shared, so a constant one is constant only for those who look at it this way.
template <class T>
std::shared_ptr<T> Itself(const Attr& node) {
  return std::const_pointer_cast<T>(std::static_pointer_cast<const T>(node.shared_from_this()));
}

}  // namespace

std::shared_ptr<AttrValue> Attr::AsValue() const {
  return IsValue() ? Itself<AttrValue>(*this) : InvalidValue();
}

std::shared_ptr<AttrDic> Attr::AsDic() const {
  if (IsDic()) return Itself<AttrDic>(*this);
  return IsList() ? Make<AttrDic>(static_cast<const AttrList&>(*this)) : InvalidDic();
}

std::shared_ptr<AttrList> Attr::AsList() const {
  if (IsList()) return Itself<AttrList>(*this);
  return IsDic() ? Make<AttrList>(static_cast<const AttrDic&>(*this)) : InvalidList();
}

std::shared_ptr<AttrValue> Attr::AssertValue() const {
  return AsValue();
}
std::shared_ptr<AttrDic> Attr::AssertDic() const {
  return AsDic();
}
std::shared_ptr<AttrList> Attr::AssertList() const {
  return AsList();
}

std::shared_ptr<Attr> Attr::Invalid() {
  return Make<AttrEmpty>();
}
std::shared_ptr<AttrValue> Attr::InvalidValue() {
  return Make<AttrEmpty>();
}
std::shared_ptr<AttrDic> Attr::InvalidDic() {
  return Make<AttrDic>();
}
std::shared_ptr<AttrList> Attr::InvalidList() {
  return Make<AttrList>();
}

bool Attr::IsNullOrEmpty(const Attr* node) {
  return !node ||
         (node->IsValue() && static_cast<const AttrValue*>(node)->GetAttrValueType() == AttrValueType::EMPTY);
}

bool Attr::Equals(const Attr* a, const Attr* b) {
  if (a == b) return true;
  if (!a || !b || a->_attrType != b->_attrType) return false;
  switch (a->_attrType) {
    case AttrType::VALUE:
      return static_cast<const AttrValue*>(a)->GetValue() == static_cast<const AttrValue*>(b)->GetValue();
    case AttrType::DICTIONARY:
      return static_cast<const AttrDic*>(a)->HasSameAs(*static_cast<const AttrDic*>(b));
    case AttrType::LIST:
      return static_cast<const AttrList*>(a)->_children == static_cast<const AttrList*>(b)->_children;
  }
  return false;
}

std::string Attr::ToString() const {
  std::string text;
  Print(text, Style::Plain);
  return text;
}

std::string Attr::ToJsonString() const {
  std::string text;
  Print(text, Style::Json);
  return text;
}

}  // namespace Quarrow::Attributes
