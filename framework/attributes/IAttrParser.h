#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "framework/attributes/Attr.h"

namespace Quarrow::Attributes {

/// Reads trees from a form of text; throws a FormatError for a text that has another form.
class IAttrParser {
 public:
  virtual ~IAttrParser() = default;
  /// From UTF-8.
  virtual std::shared_ptr<Attr> Parse(std::span<const std::uint8_t> data) const = 0;
  virtual std::shared_ptr<Attr> ParseString(std::string data) const = 0;
};

/// Writes trees in a form of text.
class IAttrSerializer {
 public:
  virtual ~IAttrSerializer() = default;
  /// The text in UTF-8.
  virtual std::vector<std::uint8_t> Serialize(const Attr& node) const = 0;
  virtual std::string SerializeString(const Attr& node) const = 0;

  std::vector<std::uint8_t> Serialize(const std::shared_ptr<Attr>& node) const {
    return Serialize(*Engine::Require(node));
  }
  std::string SerializeString(const std::shared_ptr<Attr>& node) const {
    return SerializeString(*Engine::Require(node));
  }
};

/// Makes an object of the client from a tree.
template <class T>
class IAttrObjParser {
 public:
  virtual ~IAttrObjParser() = default;
  virtual T Parse(const std::shared_ptr<Attr>& data) = 0;
};

template <class T>
class IAttrObjSerializer {
 public:
  virtual ~IAttrObjSerializer() = default;
  virtual std::shared_ptr<Attr> Serialize(const T& object) = 0;
};

}  // namespace Quarrow::Attributes
