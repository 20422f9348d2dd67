#pragma once

#include <istream>
#include <span>

#include "framework/core/io/IReader.h"

namespace Quarrow::IO {

/// Reads the binary form in which battles travel and are stored, as `SystemBinaryWriter` writes it. No count
/// in the data makes it take more memory than there is data.
class SystemBinaryReader final : public IReader {
 public:
  explicit SystemBinaryReader(std::vector<std::uint8_t> bytes) : _bytes(std::move(bytes)) {}
  /// Takes all that is left in the stream, which isn't needed any more.
  explicit SystemBinaryReader(std::istream& stream);

  /// How many bytes have been read.
  std::size_t GetPosition() const { return _position; }
  bool IsEof() const { return _position == _bytes.size(); }

  /// Any byte but 0 is true.
  bool ReadBoolean() override { return ReadByte() != 0; }
  std::uint8_t ReadByte() override { return ReadNumber<std::uint8_t>(); }
  /// Fewer where the data ends first.
  std::vector<std::uint8_t> ReadBytes(std::int32_t count) override;
  double ReadDouble() override;
  std::int16_t ReadInt16() override { return static_cast<std::int16_t>(ReadUInt16()); }
  std::int32_t ReadInt32() override { return static_cast<std::int32_t>(ReadUInt32()); }
  std::int64_t ReadInt64() override { return static_cast<std::int64_t>(ReadUInt64()); }
  float ReadSingle() override;
  std::string ReadString() override;
  std::uint16_t ReadUInt16() override { return ReadNumber<std::uint16_t>(); }
  std::uint32_t ReadUInt32() override { return ReadNumber<std::uint32_t>(); }
  std::uint64_t ReadUInt64() override { return ReadNumber<std::uint64_t>(); }

 private:
  template <class T>
  T ReadNumber();
  std::span<const std::uint8_t> Take(std::size_t count);

  std::vector<std::uint8_t> _bytes;
  std::size_t _position = 0;
};

}  // namespace Quarrow::IO
