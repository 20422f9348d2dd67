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

namespace Quarrow::Attributes {

/// An ordered list of nodes; an element may be absent.
///
///     for (const auto& element : list->GetElements()) …
///
/// hands out the same nodes as `Get`. Changing the list inside such a loop makes the loop throw.
class AttrList final : public Attr {
 public:
  AttrList() : Attr(AttrType::LIST) {}
  /// A deep copy, which allows duplicates whatever the other did.
  AttrList(const AttrList& other);
  /// Copies of the children in their order.
  explicit AttrList(const AttrDic& dictionary);
  /// From a list of texts, which become STRING nodes, or of nodes, which are copied.
  template <std::ranges::input_range Elements>
  requires(!std::derived_from<Elements, Attr>) explicit AttrList(const Elements& elements);
  explicit AttrList(std::vector<AttrChild> children) : Attr(AttrType::LIST), _children(std::move(children)) {}

  /// Where they aren't allowed, `Add`, `Set` and `Insert` refuse a node that equals one in the list.
  bool GetAllowDuplicates() const { return _allowDuplicates; }
  void SetAllowDuplicates(bool value) { _allowDuplicates = value; }
  int GetCount() const { return static_cast<int>(_children.size()); }

  // These store the node itself, or a new value node of the argument's kind, and return false where they
  // refuse to. `Set` throws for an index outside the list; `Insert` refuses it.
  bool Add(std::shared_ptr<Attr> node) { return Append(AttrChild(std::move(node))); }
  bool AddValue(const PlainValue& value) { return Append(AttrChild(value)); }
  bool Set(int index, std::shared_ptr<Attr> node) { return Replace(index, AttrChild(std::move(node))); }
  bool SetValue(int index, const PlainValue& value) { return Replace(index, AttrChild(value)); }
  bool Insert(int index, std::shared_ptr<Attr> node) {
    return InsertChild(index, AttrChild(std::move(node)));
  }
  bool InsertValue(int index, const PlainValue& value) { return InsertChild(index, AttrChild(value)); }

  /// The element itself; a new EMPTY node behind the end. Throws for a negative index.
  std::shared_ptr<Attr> Get(int index) const;
  /// The element where it is a value; a new EMPTY node where it is anything else. Throws outside the list.
  std::shared_ptr<AttrValue> GetValue(int index) const;
  /// The element as a T, without making its node; T's zero value for an absent one.
  template <class T>
  T Get(int index) const {
    return index >= GetCount() ? AttrValue::ConvertTo<T>({}) : ConvertTo<T>(ChildAt(index));
  }
  /// All elements as plain values.
  template <class T>
  std::vector<T> ToList() const;
  template <class T>
  std::vector<T> ToArray() const {
    return ToList<T>();
  }

  /// The first element that equals the node, or -1.
  int IndexOf(const std::shared_ptr<Attr>& node) const { return Find(AttrChild(node)); }
  bool Contains(const std::shared_ptr<Attr>& node) const { return IndexOf(node) >= 0; }
  bool Remove(const std::shared_ptr<Attr>& node);
  /// Throws for an index outside the list.
  void RemoveAt(int index);
  void Clear();

  std::shared_ptr<AttrList> Clone() const;
  std::int32_t GetHashCode() const override;
  void Dispose() override;

  class Iterator;
  AttrRange<Iterator> GetElements() const;
  /// A loop over `*node->AsList()` would walk a list that may be gone: loop over `GetElements()`.
  void begin() const = delete;

  /// The elements as they are kept, for those who need no nodes.
  const std::vector<AttrChild>& GetChildren() const { return _children; }

 private:
  friend class Attr;

  void Print(std::string& text, Style style) const override;
  std::shared_ptr<Attr> CloneNode() const override { return Clone(); }

  AttrChild& ChildAt(int index) const;
  int Find(const AttrChild& child) const;
  bool Refuses(const AttrChild& child) const { return !_allowDuplicates && Find(child) >= 0; }
  bool Append(AttrChild child);
  bool Replace(int index, AttrChild child);
  bool InsertChild(int index, AttrChild child);
  template <class T>
  static T ConvertTo(const AttrChild& child) {
    return child.IsAbsent() ? T() : AttrValue::ConvertTo<T>(child.GetValue());
  }

  bool _allowDuplicates = true;
  std::uint32_t _changes = 0;
  /// Mutable, since looking up a child may make its node.
  mutable std::vector<AttrChild> _children;
};

class AttrList::Iterator {
 public:
  using difference_type = std::ptrdiff_t;
  using value_type = std::shared_ptr<Attr>;

  explicit Iterator(const AttrList& list) : _list(&list), _changes(list._changes) {}
  std::shared_ptr<Attr> operator*() const { return _list->_children[_index].GetNode(); }
  Iterator& operator++();
  void operator++(int) { ++*this; }
  bool operator==(std::default_sentinel_t) const { return _index >= _list->_children.size(); }

 private:
  const AttrList* _list;
  std::uint32_t _changes;
  std::size_t _index = 0;
};

inline AttrRange<AttrList::Iterator> AttrList::GetElements() const {
  return AttrRange<Iterator>(*this);
}

template <std::ranges::input_range Elements>
requires(!std::derived_from<Elements, Attr>) AttrList::AttrList(const Elements& elements) : AttrList() {
  for (const auto& element : elements) {
    if constexpr (std::convertible_to<decltype(element), std::shared_ptr<Attr>>) {
      Add(element ? element->Clone() : nullptr);
    } else {
      AddValue(std::string_view(element));
    }
  }
}

template <class T>
std::vector<T> AttrList::ToList() const {
  std::vector<T> values;
  values.reserve(_children.size());
  for (const AttrChild& child : _children) values.push_back(ConvertTo<T>(child));
  return values;
}

}  // namespace Quarrow::Attributes
