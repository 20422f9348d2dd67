#pragma once

#include <initializer_list>

#include "framework/attributes/AttrDic.h"

namespace Quarrow::Attributes {

/// A key with a scalar or a node, as `MakeDic` takes them. It lives no longer than the call.
struct DicEntry {
  DicEntry(std::string_view key, PlainValue value) : Key(key), Value(value) {}
  template <std::derived_from<Attr> T>
  DicEntry(std::string_view key, std::shared_ptr<T> node) : Key(key), Node(std::move(node)) {}

  std::string_view Key;
  PlainValue Value;
  std::shared_ptr<Attr> Node;
};

/// Stores the entries in their order. A null node is stored as an EMPTY value.
void SetAll(AttrDic& dictionary, std::initializer_list<DicEntry> entries);

/// A document written down as it reads: `MakeDic({{"slot", 2}, {"chest", MakeDic({{"type", "gold"}})}})`.
std::shared_ptr<AttrDic> MakeDic(std::initializer_list<DicEntry> entries = {});

}  // namespace Quarrow::Attributes
