#pragma once

#include <cstdint>
#include <string_view>

#include "game/model/base/Crc32.h"

/// Ids made from texts: the first four bytes of a digest of the UTF-8 text, the lowest first.
namespace KT::Model::Game::Base::StringHashingExtensions {

std::int32_t ComputeHash(std::string_view text, Crc32 hashFunc);
std::int32_t MD5(std::string_view text);
std::int32_t SHA1(std::string_view text);
/// The digest holds its highest byte first, so this is the usual CRC-32 with its bytes in reverse order.
std::int32_t CRC32(std::string_view text);

}  // namespace KT::Model::Game::Base::StringHashingExtensions
