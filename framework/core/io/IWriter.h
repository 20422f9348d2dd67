#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string_view>
#include <type_traits>

#include "engine/core/Errors.h"

namespace Quarrow::IO {

/// Takes values one after the other, in the width of the argument's type: cast to the one that the reader
/// will read. Implementations say `using IWriter::Write;` beside their own overloads.
class IWriter {
 public:
  virtual ~IWriter() = default;

  virtual void Write(bool value) = 0;
  /// Bytes have no length of their own: where the reader needs one, write it before them.
  virtual void Write(std::span<const std::uint8_t> buffer, std::int32_t offset, std::int32_t count) = 0;
  virtual void Write(std::uint16_t value) = 0;
  virtual void Write(std::int16_t value) = 0;
  virtual void Write(std::int8_t value) = 0;
  virtual void Write(std::uint8_t value) = 0;
  virtual void Write(char16_t value) = 0;
  virtual void Write(std::int32_t value) = 0;
  virtual void Write(std::span<const std::uint8_t> buffer, std::int32_t count) = 0;
  virtual void Write(std::string_view value) = 0;
  virtual void Write(double value) = 0;
  virtual void Write(float value) = 0;
  virtual void Write(std::uint64_t value) = 0;
  virtual void Write(std::int64_t value) = 0;
  virtual void Write(std::uint32_t value) = 0;

  void Write(const char* value) {
    if (!value) throw Engine::ArgumentError("An absent text can't be written");
    Write(std::string_view(value));
  }
  /// The other type of 64 bits: `long long` or `long`.
  template <std::integral T>
  requires(sizeof(T) == 8) void Write(T value) {
    Write(static_cast<std::conditional_t<std::is_signed_v<T>, std::int64_t, std::uint64_t>>(value));
  }
  /// Would silently become an int of four bytes.
  void Write(char value) = delete;
  /// Would silently become a bool.
  template <class T>
  requires(!std::same_as<std::remove_cv_t<T>, char>) void Write(T* value) = delete;
};

inline namespace IWriterExtensions {

/// The count, then each element by one call of `write(element, writer)`.
template <class Elements, class WriteElement>
void WriteArray(IWriter& writer, const Elements& elements, WriteElement&& write) {
  writer.Write(static_cast<std::int32_t>(std::size(elements)));
  for (const auto& element : elements) write(element, writer);
}

inline void WriteInt32Array(IWriter& writer, std::span<const std::int32_t> elements) {
  WriteArray(writer, elements, [](std::int32_t element, IWriter& to) { to.Write(element); });
}

}  // namespace IWriterExtensions
}  // namespace Quarrow::IO
