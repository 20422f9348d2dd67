#include "framework/core/io/SystemBinaryWriter.h"

#include <array>
#include <bit>
#include <limits>
#include <string>

#include "framework/core/text/Utf8.h"

namespace Quarrow::IO {

void SystemBinaryWriter::Put(std::span<const std::uint8_t> bytes) {
  if (_stream) {
    _stream->write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  } else {
    _bytes.insert(_bytes.end(), bytes.begin(), bytes.end());
  }
}

void SystemBinaryWriter::Flush() {
  if (_stream && !_stream->flush()) throw std::ios_base::failure("The stream took no more bytes");
}

template <class T>
void SystemBinaryWriter::WriteNumber(T value) {
  std::array<std::uint8_t, sizeof(T)> bytes;
  for (std::size_t i = 0; i < sizeof(T); i++) bytes[i] = static_cast<std::uint8_t>(value >> (8 * i));
  Put(bytes);
}
template void SystemBinaryWriter::WriteNumber(std::uint8_t);
template void SystemBinaryWriter::WriteNumber(std::uint16_t);
template void SystemBinaryWriter::WriteNumber(std::uint32_t);
template void SystemBinaryWriter::WriteNumber(std::uint64_t);

void SystemBinaryWriter::Write(float value) {
  Write(std::bit_cast<std::uint32_t>(value));
}
void SystemBinaryWriter::Write(double value) {
  Write(std::bit_cast<std::uint64_t>(value));
}

void SystemBinaryWriter::Write(std::span<const std::uint8_t> buffer, std::int32_t offset,
                               std::int32_t count) {
  if (offset < 0 || count < 0 || std::int64_t{offset} + count > static_cast<std::int64_t>(buffer.size())) {
    throw Engine::ArgumentError("The bytes to write lie outside the buffer");
  }
  Put(buffer.subspan(static_cast<std::size_t>(offset), static_cast<std::size_t>(count)));
}

void SystemBinaryWriter::Write(char16_t value) {
  std::string text;
  Utils::Utf8::Append(text, value);
  Put(text);
}

void SystemBinaryWriter::Write(std::string_view value) {
  if (value.size() > std::numeric_limits<std::int32_t>::max())
    throw Engine::ArgumentError("The text is too long");
  std::size_t length = value.size();
  for (; length >= 0x80; length >>= 7) Write(static_cast<std::uint8_t>(length | 0x80));
  Write(static_cast<std::uint8_t>(length));
  Put(value);
}

}  // namespace Quarrow::IO
