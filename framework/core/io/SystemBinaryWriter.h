#pragma once

#include <ostream>
#include <vector>

#include "framework/core/io/IWriter.h"

namespace Quarrow::IO {

/// Writes the binary form in which battles travel and are stored: numbers from the lowest byte up, a bool as
/// one byte, a text as its count of UTF-8 bytes (seven bits in each byte, the lowest first) and those bytes.
/// Nothing lies between the values.
///
/// The bytes are kept for `GetBytes`, or go to a stream where there is one.
class SystemBinaryWriter final : public IWriter {
 public:
  SystemBinaryWriter() = default;
  /// The stream stays the caller's.
  explicit SystemBinaryWriter(std::ostream& stream) : _stream(&stream) {}

  const std::vector<std::uint8_t>& GetBytes() const { return _bytes; }
  /// Pushes what was written out of the stream's own buffer. Throws where the stream has failed.
  void Flush();

  using IWriter::Write;
  void Write(bool value) override { WriteNumber<std::uint8_t>(value); }
  void Write(std::span<const std::uint8_t> buffer, std::int32_t offset, std::int32_t count) override;
  void Write(std::uint16_t value) override { WriteNumber(value); }
  void Write(std::int16_t value) override { WriteNumber(static_cast<std::uint16_t>(value)); }
  void Write(std::int8_t value) override { WriteNumber(static_cast<std::uint8_t>(value)); }
  void Write(std::uint8_t value) override { WriteNumber(value); }
  /// As UTF-8, without a length.
  void Write(char16_t value) override;
  void Write(std::int32_t value) override { WriteNumber(static_cast<std::uint32_t>(value)); }
  void Write(std::span<const std::uint8_t> buffer, std::int32_t count) override { Write(buffer, 0, count); }
  void Write(std::string_view value) override;
  void Write(double value) override;
  void Write(float value) override;
  void Write(std::uint64_t value) override { WriteNumber(value); }
  void Write(std::int64_t value) override { WriteNumber(static_cast<std::uint64_t>(value)); }
  void Write(std::uint32_t value) override { WriteNumber(value); }

 private:
  template <class T>
  void WriteNumber(T value);
  void Put(std::span<const std::uint8_t> bytes);
  void Put(std::string_view text) { Put({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()}); }

  std::vector<std::uint8_t> _bytes;
  std::ostream* _stream = nullptr;
};

}  // namespace Quarrow::IO
