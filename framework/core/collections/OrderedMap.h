#pragma once

#include <list>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "engine/core/Errors.h"

namespace Quarrow::Utils {

/// A map that is walked in the order in which its keys were added, also after removals. Entries keep their
/// address while they are in the map, and looking up a text allocates nothing.
template <class Key, class Value>
class OrderedMap {
  using Entries = std::list<std::pair<const Key, Value>>;

 public:
  /// What keys are found by: a text through a view of the entry's own key.
  using Handle = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, Key>;

  OrderedMap() = default;
  OrderedMap(const OrderedMap& other) {
    for (const auto& [key, value] : other) Add(key, value);
  }
  OrderedMap(OrderedMap&&) noexcept = default;
  OrderedMap& operator=(OrderedMap other) noexcept {
    _entries.swap(other._entries);
    _places.swap(other._places);
    return *this;
  }

  auto begin() { return _entries.begin(); }
  auto end() { return _entries.end(); }
  auto begin() const { return _entries.begin(); }
  auto end() const { return _entries.end(); }
  int GetCount() const { return static_cast<int>(_places.size()); }
  bool IsEmpty() const { return _places.empty(); }

  /// The value under the key, or null.
  const Value* Find(Handle key) const {
    const auto place = _places.find(key);
    return place == _places.end() ? nullptr : &place->second->second;
  }
  Value* Find(Handle key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
  bool ContainsKey(Handle key) const { return _places.contains(key); }

  /// Adds a key that isn't there yet; one that is, is an error.
  Value& Add(Key key, Value value) {
    if (ContainsKey(key)) throw Engine::DuplicateKeyError("the key is already in the map");
    return Append(std::move(key), std::move(value));
  }
  /// The value under the key, added with its default where it is missing.
  Value& operator[](Handle key) {
    if (Value* present = Find(key)) return *present;
    return Append(Key(key), Value());
  }
  bool Remove(Handle key) {
    const auto place = _places.find(key);
    if (place == _places.end()) return false;
    const auto entry = place->second;
    _places.erase(place);
    _entries.erase(entry);
    return true;
  }
  void Clear() {
    _places.clear();
    _entries.clear();
  }

 private:
  Value& Append(Key key, Value value) {
    const auto entry = _entries.emplace(_entries.end(), std::move(key), std::move(value));
    _places.emplace(entry->first, entry);
    return entry->second;
  }

  Entries _entries;
  std::unordered_map<Handle, typename Entries::iterator> _places;
};

}  // namespace Quarrow::Utils
