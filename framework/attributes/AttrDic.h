#pragma once

#include <concepts>
#include <iterator>
#include <memory>
#include <ranges>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "framework/attributes/AttrChild.h"
#include "framework/attributes/AttrKeys.h"

namespace Quarrow::Attributes {

/// A dictionary from text keys to nodes; a child may be absent.
///
/// Keys keep the order in which they came, and that order reaches the wire. Storing under an existing key
/// leaves it in its place. A new key takes the place freed last, or goes to the end where none is free.
///
///     for (const auto& [key, child] : dictionary->GetEntries()) …
///
/// hands out the same nodes as `Get`. Changing the dictionary inside such a loop makes the loop throw.
class AttrDic : public Attr {
 public:
  AttrDic() : Attr(AttrType::DICTIONARY) {}
  /// A deep copy.
  AttrDic(const AttrDic& other);
  /// Copies of the elements, with the keys "0", "1", ….
  explicit AttrDic(const AttrList& list);
  /// From a map or a list of pairs, in its order: texts become STRING nodes, nodes are copied.
  template <class Entries>
  requires(!std::derived_from<Entries, Attr> &&
           std::ranges::input_range<Entries>) explicit AttrDic(const Entries& entries);
  /// Children that stand in the places of their keys.
  AttrDic(std::shared_ptr<AttrKeys> keys, std::vector<AttrChild> children);

  int GetCount() const { return static_cast<int>(_keys->GetCount()); }
  std::vector<std::string> GetKeys() const;
  bool ContainsKey(std::string_view key) const { return _keys->Find(AttrKeys::Name(key)) != AttrKeys::kNone; }
  /// Whether there is anything but null. For answers of servers, many of which write every member.
  bool Has(std::string_view key) const;
  bool ContainsValue(const std::shared_ptr<Attr>& node) const { return ContainsChild(AttrChild(node)); }
  /// Whether a child is a STRING with exactly this text.
  bool ContainsValue(std::string_view text) const { return ContainsChild(AttrChild(text)); }
  bool ContainsValue(const char* text) const { return ContainsChild(AttrChild(text)); }

  /// Stores the node itself. Always true, as `SetValue`.
  bool Set(std::string_view key, std::shared_ptr<Attr> node) {
    return Store(key, AttrChild(std::move(node)));
  }
  /// Stores a new value node of the argument's kind.
  bool SetValue(std::string_view key, const PlainValue& value) { return Store(key, AttrChild(value)); }

  /// The child itself, or a new EMPTY node that stands in no tree. Null only where an absent child was
  /// stored.
  std::shared_ptr<Attr> Get(std::string_view key) const;
  /// `Get`, where the child is a value; a new EMPTY node where it is anything else. Never null.
  std::shared_ptr<AttrValue> GetValue(std::string_view key) const;
  /// Reads the value without making its node: `Get<int>("level")` is `GetValue("level")->ToValue<int>()`.
  template <class T>
  T Get(std::string_view key) const {
    const AttrChild* child = Find(key);
    return AttrValue::ConvertTo<T>(child ? child->GetValue() : PlainValue());
  }

  /// Whether the key was there.
  bool Remove(std::string_view key);
  void Clear();

  /// Every child as a T, and T's zero value for absent ones.
  template <class T>
  std::vector<std::pair<std::string, T>> ToDictionary() const;

  std::shared_ptr<AttrDic> Clone() const;
  std::int32_t GetHashCode() const override;
  void Dispose() override;

  struct Entry {
    const std::string& Key;
    std::shared_ptr<Attr> Node;
  };
  class Iterator;
  AttrRange<Iterator> GetEntries() const;
  /// A loop over `*node->AsDic()` would walk a dictionary that may be gone: loop over `GetEntries()`.
  void begin() const = delete;

  /// Calls `visit(key, child)` for each AttrChild, without making nodes.
  template <class Visitor>
  void Visit(Visitor&& visit) const {
    for (AttrKeys::Place place = 0; place < _keys->GetPlaces(); place++) {
      if (!_keys->IsFree(place)) visit(_keys->At(place), _children[static_cast<std::size_t>(place)]);
    }
  }

 protected:
  void Print(std::string& text, Style style) const override;
  std::shared_ptr<Attr> CloneNode() const override { return Clone(); }

 private:
  friend class Attr;

  AttrChild* Find(std::string_view key) const;
  bool Store(std::string_view key, AttrChild child);
  bool ContainsChild(const AttrChild& child) const;
  bool HasSameAs(const AttrDic& other) const;

  std::uint32_t _changes = 0;
  std::shared_ptr<AttrKeys> _keys = AttrKeys::None();
  /// Mutable, since looking up a child may make its node.
  mutable std::vector<AttrChild> _children;
};

class AttrDic::Iterator {
 public:
  using difference_type = std::ptrdiff_t;
  using value_type = Entry;

  explicit Iterator(const AttrDic& dictionary);
  Entry operator*() const;
  Iterator& operator++();
  void operator++(int) { ++*this; }
  bool operator==(std::default_sentinel_t) const { return _place >= _keys->GetPlaces(); }

 private:
  void SkipFree();

  const AttrDic* _dictionary;
  /// Keeps the texts that were handed out, whatever becomes of the dictionary.
  std::shared_ptr<AttrKeys> _keys;
  std::uint32_t _changes;
  AttrKeys::Place _place = 0;
};

inline AttrRange<AttrDic::Iterator> AttrDic::GetEntries() const {
  return AttrRange<Iterator>(*this);
}

template <class Entries>
requires(!std::derived_from<Entries, Attr> &&
         std::ranges::input_range<Entries>) AttrDic::AttrDic(const Entries& entries)
    : AttrDic() {
  for (const auto& [key, value] : entries) {
    if constexpr (std::convertible_to<decltype(value), std::shared_ptr<Attr>>) {
      Set(key, value ? value->Clone() : nullptr);
    } else {
      SetValue(key, std::string_view(value));
    }
  }
}

template <class T>
std::vector<std::pair<std::string, T>> AttrDic::ToDictionary() const {
  std::vector<std::pair<std::string, T>> values;
  Visit([&](const std::string& key, const AttrChild& child) {
    values.emplace_back(key, child.IsAbsent() ? T() : AttrValue::ConvertTo<T>(child.GetValue()));
  });
  return values;
}

}  // namespace Quarrow::Attributes
