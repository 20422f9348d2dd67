#include "framework/attributes/AttrList.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/math/CryptographyUtils.h"

namespace Quarrow::Attributes {

AttrList::AttrList(const AttrList& other) : AttrList() {
  _children.reserve(other._children.size());
  for (const AttrChild& child : other._children) _children.push_back(child.Clone());
}

AttrList::AttrList(const AttrDic& dictionary) : AttrList() {
  _children.reserve(static_cast<std::size_t>(dictionary.GetCount()));
  dictionary.Visit([&](const std::string&, const AttrChild& child) { _children.push_back(child.Clone()); });
}

AttrChild& AttrList::ChildAt(int index) const {
  return Engine::At(_children, index);
}

int AttrList::Find(const AttrChild& child) const {
  const auto found = std::find(_children.begin(), _children.end(), child);
  return found == _children.end() ? -1 : static_cast<int>(found - _children.begin());
}

bool AttrList::Append(AttrChild child) {
  if (Refuses(child)) return false;
  _changes++;
  _children.push_back(std::move(child));
  return true;
}

bool AttrList::Replace(int index, AttrChild child) {
  if (Refuses(child)) return false;
  ChildAt(index) = std::move(child);
  _changes++;
  return true;
}

bool AttrList::InsertChild(int index, AttrChild child) {
  if (index < 0 || index > GetCount() || Refuses(child)) return false;
  _changes++;
  _children.insert(_children.begin() + index, std::move(child));
  return true;
}

std::shared_ptr<Attr> AttrList::Get(int index) const {
  return index >= GetCount() ? Invalid() : ChildAt(index).GetNode();
}

std::shared_ptr<AttrValue> AttrList::GetValue(int index) const {
  return ChildAt(index).GetValueNode();
}

bool AttrList::Remove(const std::shared_ptr<Attr>& node) {
  const int index = IndexOf(node);
  if (index >= 0) RemoveAt(index);
  return index >= 0;
}

void AttrList::RemoveAt(int index) {
  ChildAt(index);
  _changes++;
  _children.erase(_children.begin() + index);
}

void AttrList::Clear() {
  _changes++;
  _children.clear();
}

std::shared_ptr<AttrList> AttrList::Clone() const {
  return Make<AttrList>(*this);
}

std::int32_t AttrList::GetHashCode() const {
  std::int32_t hash = 0;
  for (const AttrChild& child : _children)
    hash = Utils::CryptographyUtils::HashCombine(hash, child.GetHashCode());
  return hash ^ static_cast<std::int32_t>(AttrType::LIST);
}

void AttrList::Print(std::string& text, Style style) const {
  text += '[';
  const char* separator = "";
  for (const AttrChild& child : _children) {
    text += separator;
    separator = ",";
    child.Print(text, style);
  }
  text += ']';
}

void AttrList::Dispose() {
  for (const AttrChild& child : _children) child.Dispose();
}

AttrList::Iterator& AttrList::Iterator::operator++() {
  if (_changes != _list->_changes) {
    throw Engine::InvalidOperationError("The list was changed inside a loop over it");
  }
  _index++;
  return *this;
}

}  // namespace Quarrow::Attributes
