#pragma once

#include <cstddef>
#include <iterator>
#include <memory>
#include <string>

#include "framework/attributes/Attr.h"
#include "framework/attributes/AttrValue.h"

namespace Quarrow::Attributes {

/// A child as its container keeps it. A scalar lies here as a plain value, which takes a fifth of a node's
/// memory; its node is made when somebody asks for it, and holds the value from then on.
class AttrChild {
 public:
  /// An absent child.
  AttrChild() = default;
  explicit AttrChild(const PlainValue& value);
  explicit AttrChild(std::shared_ptr<Attr> node);
  AttrChild(AttrChild&& other) noexcept { Take(other); }
  AttrChild& operator=(AttrChild&& other) noexcept {
    if (this != &other) {
      Clear();
      Take(other);
    }
    return *this;
  }
  ~AttrChild() { Clear(); }

  /// A deep copy.
  AttrChild Clone() const;

  bool IsAbsent() const { return _kind == Kind::Absent; }
  /// The dictionary or list that stands here, or null.
  const Attr* GetContainer() const {
    return _kind == Kind::Node && !As<Node>()->IsValue() ? As<Node>().get() : nullptr;
  }
  /// The scalar that stands here; EMPTY where there is none. Its text lives as long as the child.
  PlainValue GetValue() const;
  /// The node, the same one each time. Null for an absent child.
  std::shared_ptr<Attr> GetNode();
  /// The node where it is a value, else a new EMPTY one.
  std::shared_ptr<AttrValue> GetValueNode();

  std::int32_t GetHashCode() const;
  void Print(std::string& text, Attr::Style style) const;
  void Dispose() const {
    if (_kind == Kind::Node) As<Node>()->Dispose();
  }
  friend bool operator==(const AttrChild& a, const AttrChild& b);

 private:
  using Node = std::shared_ptr<Attr>;
  struct LongText {
    std::unique_ptr<char[]> Letters;
    std::size_t Length;
  };
  enum class Kind : std::uint8_t { Absent, Plain, ShortText, LongText, Node };

  template <class T>
  T& As() {
    return *std::launder(reinterpret_cast<T*>(_data));
  }
  template <class T>
  const T& As() const {
    return *std::launder(reinterpret_cast<const T*>(_data));
  }
  void Clear() {
    if (_kind == Kind::Node) As<Node>().~Node();
    if (_kind == Kind::LongText) As<LongText>().~LongText();
    _kind = Kind::Absent;
  }
  void Take(AttrChild& other) noexcept;

  /// Holds a PlainValue, a short text, a LongText or a Node.
  alignas(8) std::byte _data[22];
  std::uint8_t _length = 0;
  Kind _kind = Kind::Absent;
};

static_assert(sizeof(AttrChild) == 24);

/// What a loop over a container walks. It holds the container: `node->AsList()->GetElements()` may be the
/// last that anyone hears of that list.
template <class Iterator>
class AttrRange {
 public:
  template <class Container>
  explicit AttrRange(const Container& container)
      : _container(container.weak_from_this().lock()), _begin(container) {}

  Iterator begin() const { return _begin; }
  std::default_sentinel_t end() const { return {}; }

 private:
  std::shared_ptr<const Attr> _container;
  Iterator _begin;
};

}  // namespace Quarrow::Attributes
