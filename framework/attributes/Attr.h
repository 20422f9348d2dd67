#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/Watched.h"

namespace Quarrow::Attributes {

using Engine::Make;

class AttrValue;
class AttrDic;
class AttrList;

enum class AttrType : int { VALUE, DICTIONARY, LIST };

/// A node of the tree that holds every document of the client: replies of the backend, stored settings,
/// configuration. A node is a value (AttrValue), a dictionary (AttrDic) or a list (AttrList).
///
/// Nodes are made with `Make` and are shared: whoever looks one up changes the tree itself, and one node may
/// stand in several places. `Clone` gives an independent tree. An absent node is a null pointer.
/// `==` on pointers compares addresses; `Attr::Equals` compares what the trees hold.
///
/// A tree is used by one thread at a time.
class Attr : public std::enable_shared_from_this<Attr> {
 public:
  /// No reader builds a deeper tree, since trees are walked by recursion.
  static constexpr int kMaxDepth = 500;

  virtual ~Attr() = default;

  AttrType GetAttrType() const { return _attrType; }
  bool IsValue() const { return _attrType == AttrType::VALUE; }
  bool IsDic() const { return _attrType == AttrType::DICTIONARY; }
  bool IsList() const { return _attrType == AttrType::LIST; }

  /// The node itself where it has the kind. A list is copied into a dictionary with the keys "0", "1", …, a
  /// dictionary's children into a list; anything else gives a new empty node. Never null.
  std::shared_ptr<AttrValue> AsValue() const;
  std::shared_ptr<AttrDic> AsDic() const;
  std::shared_ptr<AttrList> AsList() const;
  std::shared_ptr<AttrValue> AssertValue() const;
  std::shared_ptr<AttrDic> AssertDic() const;
  std::shared_ptr<AttrList> AssertList() const;

  /// New empty nodes, each time.
  static std::shared_ptr<Attr> Invalid();
  static std::shared_ptr<AttrValue> InvalidValue();
  static std::shared_ptr<AttrDic> InvalidDic();
  static std::shared_ptr<AttrList> InvalidList();

  /// Absent, or an EMPTY value. An empty text, dictionary or list is something.
  static bool IsNullOrEmpty(const Attr* node);
  static bool IsNullOrEmpty(const std::shared_ptr<Attr>& node) { return IsNullOrEmpty(node.get()); }

  /// Equal in kind and content: the INT 1 differs from the LONG 1. The order in a dictionary doesn't count.
  /// Absent nodes are equal to each other only.
  static bool Equals(const Attr* a, const Attr* b);
  static bool Equals(const std::shared_ptr<Attr>& a, const std::shared_ptr<Attr>& b) {
    return Equals(a.get(), b.get());
  }
  friend bool operator==(const Attr& a, const Attr& b) { return Equals(&a, &b); }

  /// Trees that were built in the same way have the same hash, within one run of the program.
  virtual std::int32_t GetHashCode() const = 0;

  std::shared_ptr<Attr> Clone() const { return CloneNode(); }
  static std::shared_ptr<Attr> Copy(const Attr& node) { return node.Clone(); }

  /// The text of a value; of dictionaries and lists a text for people.
  std::string ToString() const;
  /// For people as well: `JsonAttrSerializer` writes JSON.
  std::string ToJsonString() const;

  /// Ends what the tree's nodes hold besides the tree; the tree stays as it is.
  virtual void Dispose() {}

 protected:
  explicit Attr(AttrType type) : _attrType(type) {}
  Attr(const Attr&) = default;
  Attr& operator=(const Attr&) = delete;

  enum class Style : int { Plain, Json };
  virtual void Print(std::string& text, Style style) const = 0;
  virtual std::shared_ptr<Attr> CloneNode() const = 0;

 private:
  friend class AttrChild;

  const AttrType _attrType;
};

}  // namespace Quarrow::Attributes
