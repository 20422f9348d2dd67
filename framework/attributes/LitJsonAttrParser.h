#pragma once

#include "framework/attributes/IAttrParser.h"

namespace Quarrow::Attributes {

/// Reads strict JSON, and besides it texts that are one bare value: a quoted text in which only quotes and
/// backslashes are escaped, a number as people write it, "True", "NULL". What follows the first element is
/// not looked at.
class LitJsonAttrParser final : public IAttrParser {
 public:
  std::shared_ptr<Attr> Parse(std::span<const std::uint8_t> data) const override;
  std::shared_ptr<Attr> ParseString(std::string data) const override;
};

}  // namespace Quarrow::Attributes
