#pragma once

#include <string_view>

#include "framework/attributes/IAttrParser.h"
#include "framework/attributes/IStreamReader.h"

namespace Quarrow::Attributes {

/// Reads one element from what a stream reader gives. A blank text gives an EMPTY value, and one that is cut
/// off what there is of it; any other failure is the FormatError "Error reading data".
class StreamReaderAttrParser : public IAttrParser {
 public:
  std::shared_ptr<Attr> Parse(std::span<const std::uint8_t> data) const override;
  std::shared_ptr<Attr> ParseString(std::string data) const override;

  static bool IsEmptyString(std::string_view data);

 protected:
  virtual std::unique_ptr<IStreamReader> CreateStreamReader(std::string data) const = 0;
};

class FastJsonAttrParser : public StreamReaderAttrParser {
 protected:
  std::unique_ptr<IStreamReader> CreateStreamReader(std::string data) const override;
};

/// The parser for every JSON text of the client.
class JsonAttrParser final : public FastJsonAttrParser {};

}  // namespace Quarrow::Attributes
