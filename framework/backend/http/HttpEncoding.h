#pragma once

#include <array>
#include <string>
#include <string_view>

/// The content codings of bodies. An empty coding leaves the data as it is; an unknown one is a
/// `FormatError`.
namespace Quarrow::Network::HttpEncoding {

inline constexpr std::string_view Deflate = "deflate";
inline constexpr std::string_view Gzip = "gzip";
inline constexpr std::array CompressedEncodings = {Deflate, Gzip};
inline constexpr std::string_view DefaultBodyCompression = Gzip;
/// In bytes: many times the largest answer of the backend.
inline constexpr std::size_t LargestDecodedSize = 64u << 20;

bool IsCompressed(std::string_view encoding);
std::string Encode(std::string_view data, std::string_view encoding);
/// Also throws for damaged data, and for more than `LargestDecodedSize` of it.
std::string Decode(std::string_view data, std::string_view encoding);

}  // namespace Quarrow::Network::HttpEncoding
