#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "framework/attributes/AttrChild.h"

namespace Quarrow::Attributes {

/// Writes a tree as the query of an address or as a form: `a=1&b[c]=x%20y&d[]=1&d[]=2`.
class UrlQueryAttrSerializer final {
 public:
  std::string SerializeString(const Attr& node) const;
  std::vector<std::uint8_t> Serialize(const Attr& node) const;
  std::string SerializeString(const std::shared_ptr<Attr>& node) const {
    return SerializeString(*Engine::Require(node));
  }
  std::vector<std::uint8_t> Serialize(const std::shared_ptr<Attr>& node) const {
    return Serialize(*Engine::Require(node));
  }

  /// One node under the name that leads to it, which is written as it is.
  std::string Convert(const std::shared_ptr<Attr>& data, const std::string& prefix) const;
};

}  // namespace Quarrow::Attributes
