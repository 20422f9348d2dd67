#include "framework/attributes/AttrDic.h"

#include "engine/core/Errors.h"
#include "framework/attributes/AttrList.h"
#include "framework/core/math/CryptographyUtils.h"

namespace Quarrow::Attributes {

AttrDic::AttrDic(const AttrDic& other) : AttrDic() {
  if (other._keys->GetCount() < other._children.size()) {
    // The places that the original has freed are none of the copy's business.
    other.Visit([this](const std::string& key, const AttrChild& child) { Store(key, child.Clone()); });
    return;
  }
  _keys = other._keys;
  _children.reserve(other._children.size());
  for (const AttrChild& child : other._children) _children.push_back(child.Clone());
}

AttrDic::AttrDic(const AttrList& list) : AttrDic() {
  int index = 0;
  for (const AttrChild& child : list.GetChildren()) Store(std::to_string(index++), child.Clone());
}

AttrDic::AttrDic(std::shared_ptr<AttrKeys> keys, std::vector<AttrChild> children)
    : Attr(AttrType::DICTIONARY), _keys(std::move(keys)), _children(std::move(children)) {}

std::vector<std::string> AttrDic::GetKeys() const {
  std::vector<std::string> keys;
  keys.reserve(_keys->GetCount());
  Visit([&](const std::string& key, const AttrChild&) { keys.push_back(key); });
  return keys;
}

AttrChild* AttrDic::Find(std::string_view key) const {
  const AttrKeys::Place place = _keys->Find(AttrKeys::Name(key));
  return place == AttrKeys::kNone ? nullptr : &_children[static_cast<std::size_t>(place)];
}

bool AttrDic::Has(std::string_view key) const {
  const AttrChild* child = Find(key);
  return child && (child->GetContainer() || !child->GetValue().IsEmpty());
}

bool AttrDic::Store(std::string_view key, AttrChild child) {
  _changes++;
  const AttrKeys::Name name(key);
  auto place = static_cast<std::size_t>(_keys->Find(name));
  if (static_cast<AttrKeys::Place>(place) == AttrKeys::kNone) {
    place = static_cast<std::size_t>(AttrKeys::Own(_keys).Add(name));
    if (place == _children.size()) _children.emplace_back();
  }
  _children[place] = std::move(child);
  return true;
}

bool AttrDic::Remove(std::string_view key) {
  const AttrKeys::Place place = _keys->Find(AttrKeys::Name(key));
  if (place == AttrKeys::kNone) return false;
  _changes++;
  AttrKeys::Own(_keys).Remove(place);
  _children[static_cast<std::size_t>(place)] = AttrChild();
  return true;
}

void AttrDic::Clear() {
  _changes++;
  _keys = AttrKeys::None();
  _children.clear();
}

std::shared_ptr<Attr> AttrDic::Get(std::string_view key) const {
  AttrChild* child = Find(key);
  return child ? child->GetNode() : Invalid();
}

std::shared_ptr<AttrValue> AttrDic::GetValue(std::string_view key) const {
  AttrChild* child = Find(key);
  return child ? child->GetValueNode() : InvalidValue();
}

bool AttrDic::ContainsChild(const AttrChild& wanted) const {
  bool contains = false;
  Visit([&](const std::string&, const AttrChild& child) { contains = contains || child == wanted; });
  return contains;
}

bool AttrDic::HasSameAs(const AttrDic& other) const {
  if (GetCount() != other.GetCount()) return false;
  if (_keys == other._keys) return _children == other._children;
  bool same = true;
  Visit([&](const std::string& key, const AttrChild& child) {
    const AttrChild* counterpart = same ? other.Find(key) : nullptr;
    same = counterpart && child == *counterpart;
  });
  return same;
}

std::shared_ptr<AttrDic> AttrDic::Clone() const {
  return Make<AttrDic>(*this);
}

std::int32_t AttrDic::GetHashCode() const {
  std::int32_t hash = 0;
  for (AttrKeys::Place place = 0; place < _keys->GetPlaces(); place++) {
    if (_keys->IsFree(place)) continue;
    hash = Utils::CryptographyUtils::HashCombine(hash, static_cast<std::int32_t>(_keys->HashAt(place)));
    hash =
        Utils::CryptographyUtils::HashCombine(hash, _children[static_cast<std::size_t>(place)].GetHashCode());
  }
  return hash ^ static_cast<std::int32_t>(AttrType::DICTIONARY);
}

void AttrDic::Print(std::string& text, Style style) const {
  const bool isJson = style == Style::Json;
  text += '{';
  const char* separator = "";
  Visit([&](const std::string& key, const AttrChild& child) {
    text += separator;
    separator = ", ";
    if (isJson) text += '"';
    text += key;
    text += isJson ? "\" : " : " = ";
    child.Print(text, style);
  });
  text += '}';
}

void AttrDic::Dispose() {
  for (const AttrChild& child : _children) child.Dispose();
}

AttrDic::Iterator::Iterator(const AttrDic& dictionary)
    : _dictionary(&dictionary), _keys(dictionary._keys), _changes(dictionary._changes) {
  SkipFree();
}

AttrDic::Entry AttrDic::Iterator::operator*() const {
  return {_keys->At(_place), _dictionary->_children[static_cast<std::size_t>(_place)].GetNode()};
}

AttrDic::Iterator& AttrDic::Iterator::operator++() {
  if (_changes != _dictionary->_changes) {
    throw Engine::InvalidOperationError("The dictionary was changed inside a loop over it");
  }
  _place++;
  SkipFree();
  return *this;
}

void AttrDic::Iterator::SkipFree() {
  while (_place < _keys->GetPlaces() && _keys->IsFree(_place)) _place++;
}

}  // namespace Quarrow::Attributes
