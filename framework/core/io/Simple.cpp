#include "framework/core/io/SimpleReader.h"
#include "framework/core/io/SimpleWriter.h"

namespace Quarrow::IO {

std::vector<std::uint8_t> SimpleReader::ReadBytes(std::int32_t count) {
  if (count < 0) throw Engine::ArgumentError("The count of bytes is negative");
  std::vector<std::uint8_t> bytes;
  for (std::int32_t i = 0; i < count; i++) bytes.push_back(ReadByte());
  return bytes;
}

void SimpleWriter::Write(std::span<const std::uint8_t> buffer, std::int32_t offset, std::int32_t count) {
  if (offset < 0) Engine::ThrowIndex(static_cast<std::size_t>(offset), buffer.size());
  if (static_cast<std::int64_t>(buffer.size()) - offset < count)
    throw Engine::ArgumentError("buffer too short");
  for (std::int32_t i = 0; i < count; i++) Write(buffer[static_cast<std::size_t>(offset + i)]);
}

}  // namespace Quarrow::IO
