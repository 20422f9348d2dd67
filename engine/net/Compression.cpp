#include "engine/net/Compression.h"

#define ZLIB_CONST
#include <zlib.h>

#include <algorithm>
#include <limits>
#include <memory>

#include "engine/core/Errors.h"

namespace Engine {
namespace {

constexpr int kUsualMemoryLevel = 8;
/// What a flush adds beyond zlib's own estimate.
constexpr std::size_t kRoomForFlush = 16;
/// zlib counts in 32 bits, and compressed data may be a little larger than its source.
constexpr std::size_t kLargestPiece = std::numeric_limits<int>::max();

/// zlib reads the format from the number of window bits.
int GetWindowBits(Compression format) {
  return format == Compression::Gzip ? MAX_WBITS + 16 : -MAX_WBITS;
}

/// Whether a deflated stream stands in zlib's wrapper, which HTTP asks for and many servers leave out.
/// Without it, none begins with these bits.
bool IsWrapped(std::string_view bytes) {
  return !bytes.empty() && (bytes[0] & 0xf) == Z_DEFLATED;
}

z_stream StreamFrom(std::string_view bytes) {
  if (bytes.size() > kLargestPiece) throw ArgumentError("The data is too large for compression");
  z_stream stream{};
  stream.next_in = reinterpret_cast<const Bytef*>(bytes.data());
  stream.avail_in = static_cast<uInt>(bytes.size());
  return stream;
}

/// Makes `result` as long as `size`, and lets the stream go on writing where it stopped.
void MakeRoom(z_stream& stream, std::string& result, std::size_t size) {
  result.resize(size);
  stream.next_out = reinterpret_cast<Bytef*>(result.data()) + stream.total_out;
  stream.avail_out = static_cast<uInt>(size - stream.total_out);
}

std::string Deflate(std::string_view bytes, Compression format, int flush) {
  z_stream stream = StreamFrom(bytes);
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GetWindowBits(format), kUsualMemoryLevel,
                   Z_DEFAULT_STRATEGY) != Z_OK)
    throw std::bad_alloc();
  const std::unique_ptr<z_stream, decltype(&deflateEnd)> closer(&stream, &deflateEnd);

  std::string result;
  MakeRoom(stream, result, deflateBound(&stream, stream.avail_in) + kRoomForFlush);
  if (deflate(&stream, flush) != (flush == Z_FINISH ? Z_STREAM_END : Z_OK) || stream.avail_out == 0)
    throw InvalidOperationError("The compression failed");
  result.resize(stream.total_out);
  return result;
}

}  // namespace

std::string Compress(std::string_view bytes, Compression format) {
  return Deflate(bytes, format, Z_FINISH);
}

// A flushed stream ends with a whole byte, so that another can follow.
CompressedPart::CompressedPart(std::string_view bytes)
    : Bytes(Deflate(bytes, Compression::Deflate, Z_SYNC_FLUSH)),
      Checksum(static_cast<std::uint32_t>(
          crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), static_cast<uInt>(bytes.size())))),
      Size(bytes.size()) {}

std::string JoinAsGzip(std::initializer_list<const CompressedPart*> parts) {
  static constexpr std::string_view kHead("\x1f\x8b\x08\0\0\0\0\0\0\xff", 10);
  static constexpr std::string_view kLastBlock("\x03\0", 2);
  std::string result(kHead);
  uLong checksum = 0;
  std::size_t size = 0;
  for (const CompressedPart* part : parts) {
    result += part->Bytes;
    checksum = crc32_combine(checksum, part->Checksum, static_cast<z_off_t>(part->Size));
    size += part->Size;
  }
  result += kLastBlock;
  for (const std::size_t number : {std::size_t{checksum}, size}) {
    for (int shift = 0; shift < 32; shift += 8) result += static_cast<char>(number >> shift);
  }
  return result;
}

std::string Decompress(std::string_view bytes, Compression format, std::size_t largestSize) {
  z_stream stream = StreamFrom(bytes);
  const bool isWrapped = format == Compression::Deflate && IsWrapped(bytes);
  if (inflateInit2(&stream, isWrapped ? MAX_WBITS : GetWindowBits(format)) != Z_OK) throw std::bad_alloc();
  const std::unique_ptr<z_stream, decltype(&inflateEnd)> closer(&stream, &inflateEnd);

  largestSize = std::min(largestSize, kLargestPiece);
  std::string result;
  for (int state = Z_OK; state != Z_STREAM_END;) {
    // One byte above the limit tells a result that fits exactly from one that goes on.
    if (stream.avail_out == 0)
      MakeRoom(stream, result, std::min(largestSize + 1, std::max(2 * result.size(), 4 * bytes.size() + 64)));
    state = inflate(&stream, Z_NO_FLUSH);
    if (stream.total_out > largestSize) throw FormatError("The decompressed data is too large");
    if (state != Z_OK && state != Z_STREAM_END)
      throw FormatError("The compressed data is damaged or cut off");
  }
  result.resize(stream.total_out);
  return result;
}

}  // namespace Engine
