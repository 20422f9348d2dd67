#pragma once

#include <utility>

#include "framework/core/collections/OrderedMap.h"

namespace KT::DataTypes {

/// A dictionary that forgives: reading a missing key gives the default value and adds nothing, and adding a
/// present key replaces its value.
template <class K, class V>
class SafeDictionary {
  using Map = Quarrow::Utils::OrderedMap<K, V>;

 public:
  using Key = typename Map::Handle;

  V operator[](Key key) const {
    const V* value = _dictionary.Find(key);
    return value ? *value : V();
  }
  /// A missing key throws.
  const V& GetValueOrThrow(Key key) const {
    const V* value = _dictionary.Find(key);
    if (!value) throw Engine::KeyNotFoundError("the key is not in the dictionary");
    return *value;
  }
  bool TryGetValue(Key key, V& value) const {
    value = (*this)[key];
    return ContainsKey(key);
  }
  bool ContainsKey(Key key) const { return _dictionary.ContainsKey(key); }

  void Add(Key key, V value) { _dictionary[key] = std::move(value); }
  bool Remove(Key key) { return _dictionary.Remove(key); }
  void Clear() { _dictionary.Clear(); }

  int GetCount() const { return _dictionary.GetCount(); }
  /// Pairs, in the order in which their keys were first added.
  auto begin() const { return _dictionary.begin(); }
  auto end() const { return _dictionary.end(); }

 private:
  Map _dictionary;
};

}  // namespace KT::DataTypes
