#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Errors.h"

namespace Quarrow::IO {

/// Gives back, in the same order, what was written to an `IWriter`. The values carry no names or types: who
/// reads knows what comes next. Throws where the data ends too early.
class IReader {
 public:
  virtual ~IReader() = default;

  virtual bool ReadBoolean() = 0;
  virtual std::uint8_t ReadByte() = 0;
  virtual std::vector<std::uint8_t> ReadBytes(std::int32_t count) = 0;
  virtual double ReadDouble() = 0;
  virtual std::int16_t ReadInt16() = 0;
  virtual std::int32_t ReadInt32() = 0;
  virtual std::int64_t ReadInt64() = 0;
  virtual float ReadSingle() = 0;
  virtual std::string ReadString() = 0;
  virtual std::uint16_t ReadUInt16() = 0;
  virtual std::uint32_t ReadUInt32() = 0;
  virtual std::uint64_t ReadUInt64() = 0;
};

inline namespace IReaderExtensions {

/// A count, then that many elements, each from one call of `read(reader)`.
template <class T, std::invocable<IReader&> Read>
std::vector<T> ReadArray(IReader& reader, Read&& read) {
  const std::int32_t count = reader.ReadInt32();
  if (count < 0) throw Engine::FormatError("An array can't have " + std::to_string(count) + " elements");
  std::vector<T> elements;
  // The count comes from outside: memory follows only as elements do.
  elements.reserve(static_cast<std::size_t>(std::min(count, 64)));
  for (std::int32_t i = 0; i < count; i++) elements.push_back(read(reader));
  return elements;
}

inline std::vector<std::int32_t> ReadInt32Array(IReader& reader) {
  return ReadArray<std::int32_t>(reader, [](IReader& from) { return from.ReadInt32(); });
}

}  // namespace IReaderExtensions
}  // namespace Quarrow::IO
