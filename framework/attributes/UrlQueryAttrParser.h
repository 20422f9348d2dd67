#pragma once

#include "framework/attributes/IAttrParser.h"

namespace Quarrow::Attributes {

/// Reads the query of an address, or a form, into a dictionary whose values are all STRING nodes. Brackets in
/// names build what lies below: `a[b]=1` a dictionary, `a[]=1` and `a[0]=1` a list. What has no "=" goes to
/// the list under the empty key.
///
/// Throws for a negative index, and a FormatError for names and gaps between indices out of all proportion.
class UrlQueryAttrParser final : public IAttrParser {
 public:
  std::shared_ptr<Attr> Parse(std::span<const std::uint8_t> data) const override;
  std::shared_ptr<Attr> ParseString(std::string data) const override;
};

}  // namespace Quarrow::Attributes
