#pragma once

#include "framework/core/io/IReader.h"

namespace Quarrow::IO {

/// Base of readers that know single values only: bytes are read one by one.
class SimpleReader : public IReader {
 public:
  std::vector<std::uint8_t> ReadBytes(std::int32_t count) override;
};

}  // namespace Quarrow::IO
