#include "framework/core/io/SystemBinaryReader.h"

#include <bit>
#include <iterator>

#include "framework/core/text/Utf8.h"

namespace Quarrow::IO {

SystemBinaryReader::SystemBinaryReader(std::istream& stream)
    : _bytes(std::istreambuf_iterator<char>(stream), std::istreambuf_iterator<char>()) {}

std::span<const std::uint8_t> SystemBinaryReader::Take(std::size_t count) {
  if (count > _bytes.size() - _position)
    throw Engine::FormatError("Unable to read beyond the end of the stream.");
  _position += count;
  return std::span(_bytes).subspan(_position - count, count);
}

template <class T>
T SystemBinaryReader::ReadNumber() {
  std::uint64_t number = 0;
  int shift = 0;
  for (const std::uint8_t byte : Take(sizeof(T))) {
    number |= std::uint64_t{byte} << shift;
    shift += 8;
  }
  return static_cast<T>(number);
}
template std::uint8_t SystemBinaryReader::ReadNumber();
template std::uint16_t SystemBinaryReader::ReadNumber();
template std::uint32_t SystemBinaryReader::ReadNumber();
template std::uint64_t SystemBinaryReader::ReadNumber();

float SystemBinaryReader::ReadSingle() {
  return std::bit_cast<float>(ReadUInt32());
}
double SystemBinaryReader::ReadDouble() {
  return std::bit_cast<double>(ReadUInt64());
}

std::vector<std::uint8_t> SystemBinaryReader::ReadBytes(std::int32_t count) {
  if (count < 0) throw Engine::ArgumentError("The count of bytes is negative");
  const auto bytes = Take(std::min(static_cast<std::size_t>(count), _bytes.size() - _position));
  return {bytes.begin(), bytes.end()};
}

std::string SystemBinaryReader::ReadString() {
  std::uint32_t length = 0;
  for (int shift = 0;; shift += 7) {
    const std::uint8_t byte = ReadByte();
    length |= static_cast<std::uint32_t>(byte & 0x7F) << shift;
    if (byte < 0x80) break;
    if (shift == 28) throw Engine::FormatError("The length of a text has too many bytes");
  }
  const auto letters = Take(length);
  return Utils::Utf8::Repair({reinterpret_cast<const char*>(letters.data()), letters.size()});
}

}  // namespace Quarrow::IO
