/*
 * Turns a text into a number by running a digest over its bytes and packing the first four in
 * `FirstBytes`.
 */
#include "game/model/base/StringHashingExtensions.h"

#include <openssl/evp.h>

#include <array>

#include "engine/core/Errors.h"

namespace KT::Model::Game::Base::StringHashingExtensions {
namespace {

// The bytes 01 02 03 80 give 0x80030201, a negative id. The last byte is shifted as unsigned
// because it can reach the sign bit.
std::int32_t FirstBytes(const unsigned char* digest) {
  return static_cast<std::int32_t>(digest[0] | digest[1] << 8 | digest[2] << 16 |
                                   static_cast<std::uint32_t>(digest[3]) << 24);
}

std::int32_t Digest(std::string_view text, const EVP_MD* kind) {
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest{};
  if (EVP_Digest(text.data(), text.size(), digest.data(), nullptr, kind, nullptr) != 1) {
    throw Engine::NotSupportedError("the digest is not available");
  }
  return FirstBytes(digest.data());
}

}  // namespace

// The hash object is a copy, so the caller's keeps its state; `Initialize` drops whatever the copy
// had already taken in.
std::int32_t ComputeHash(std::string_view text, Crc32 hashFunc) {
  hashFunc.Initialize();
  hashFunc.HashCore({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
  return FirstBytes(hashFunc.HashFinal().data());
}

std::int32_t MD5(std::string_view text) {
  return Digest(text, EVP_md5());
}

std::int32_t SHA1(std::string_view text) {
  return Digest(text, EVP_sha1());
}

// The table is built at compile time and copied for each call. For "123456789" the usual CRC is
// 0xCBF43926, so the id is 0x2639F4CB.
std::int32_t CRC32(std::string_view text) {
  static constexpr Crc32 kStandard;
  return ComputeHash(text, kStandard);
}

}  // namespace KT::Model::Game::Base::StringHashingExtensions
