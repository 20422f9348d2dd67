#include "framework/backend/http/HttpEncoding.h"

#include "engine/core/Errors.h"
#include "engine/net/Compression.h"

namespace Quarrow::Network::HttpEncoding {
namespace {

Engine::Compression GetFormat(std::string_view encoding) {
  if (!IsCompressed(encoding)) throw Engine::FormatError("Unknown encoding.");
  return encoding == Gzip ? Engine::Compression::Gzip : Engine::Compression::Deflate;
}

}  // namespace

bool IsCompressed(std::string_view encoding) {
  return encoding == Deflate || encoding == Gzip;
}

std::string Encode(std::string_view data, std::string_view encoding) {
  return encoding.empty() ? std::string(data) : Engine::Compress(data, GetFormat(encoding));
}

std::string Decode(std::string_view data, std::string_view encoding) {
  return encoding.empty() ? std::string(data)
                          : Engine::Decompress(data, GetFormat(encoding), LargestDecodedSize);
}

}  // namespace Quarrow::Network::HttpEncoding
