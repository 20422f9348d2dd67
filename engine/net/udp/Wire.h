#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Errors.h"

/// The form of the engine's datagram messages: numbers from the lowest byte up, and texts and blocks of bytes
/// behind their length.
namespace Engine {

static_assert(std::endian::native == std::endian::little);

template <class T>
concept WireNumber = (std::is_arithmetic_v<T> || std::is_enum_v<T>)&&!std::same_as<T, bool>;

class WireWriter {
 public:
  template <WireNumber T>
  WireWriter& Write(T value) {
    return WriteRaw(std::bit_cast<std::array<std::uint8_t, sizeof(T)>>(value));
  }
  WireWriter& WriteFlag(bool value) { return Write<std::uint8_t>(value); }
  WireWriter& WriteText(std::string_view text) {
    return WriteBlock({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
  }
  WireWriter& WriteBlock(std::span<const std::uint8_t> bytes) {
    return Write(static_cast<std::uint32_t>(bytes.size())).WriteRaw(bytes);
  }
  /// Without their length.
  WireWriter& WriteRaw(std::span<const std::uint8_t> bytes) {
    _bytes.insert(_bytes.end(), bytes.begin(), bytes.end());
    return *this;
  }

  const std::vector<std::uint8_t>& GetBytes() const { return _bytes; }

 private:
  std::vector<std::uint8_t> _bytes;
};

/// Throws `FormatError` where the message ends too early. The bytes stay the caller's.
class WireReader {
 public:
  explicit WireReader(std::span<const std::uint8_t> bytes) : _left(bytes) {}

  template <WireNumber T>
  T Read() {
    std::array<std::uint8_t, sizeof(T)> bytes;
    std::ranges::copy(ReadRaw(sizeof(T)), bytes.begin());
    return std::bit_cast<T>(bytes);
  }
  bool ReadFlag() { return Read<std::uint8_t>() != 0; }
  std::string ReadText() {
    const auto bytes = ReadBlock();
    return {bytes.begin(), bytes.end()};
  }
  std::span<const std::uint8_t> ReadBlock() { return ReadRaw(Read<std::uint32_t>()); }
  std::span<const std::uint8_t> ReadRaw(std::size_t count) {
    if (count > _left.size()) throw FormatError("The message ends too early");
    const auto bytes = _left.first(count);
    _left = _left.subspan(count);
    return bytes;
  }

 private:
  std::span<const std::uint8_t> _left;
};

}  // namespace Engine
