#pragma once

#include "framework/core/io/IWriter.h"

namespace Quarrow::IO {

/// Base of writers that know single values only: bytes are written one by one.
class SimpleWriter : public IWriter {
 public:
  using IWriter::Write;
  void Write(std::span<const std::uint8_t> buffer, std::int32_t offset, std::int32_t count) override;
  void Write(std::span<const std::uint8_t> buffer, std::int32_t count) override { Write(buffer, 0, count); }
};

}  // namespace Quarrow::IO
