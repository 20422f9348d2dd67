#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace Engine {

enum class Compression : int {
  Gzip,     ///< RFC 1952
  Deflate,  ///< RFC 1951: the bare stream, without header and checksum
};

std::string Compress(std::string_view bytes, Compression format);

/// A piece of a text that is compressed by itself, so that a piece which many texts share needs it only once.
struct CompressedPart {
  explicit CompressedPart(std::string_view bytes);

  std::string Bytes;
  std::uint32_t Checksum;
  std::size_t Size;
};
/// The text that the pieces make in a row, as gzip.
std::string JoinAsGzip(std::initializer_list<const CompressedPart*> parts);

/// Reads a deflated stream in zlib's wrapper as well. Throws a `FormatError` for data that is damaged or cut
/// off, and as soon as the result would have more than `largestSize` bytes: a few kilobytes can stand for
/// gigabytes.
std::string Decompress(std::string_view bytes, Compression format, std::size_t largestSize);

}  // namespace Engine
