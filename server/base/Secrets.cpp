#include "server/base/Secrets.h"

#include <openssl/crypto.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <span>
#include <stdexcept>

namespace Server::Secrets {
namespace {

std::string ToHex(std::span<const unsigned char> bytes) {
  constexpr char kDigits[] = "0123456789abcdef";
  std::string text;
  for (const unsigned char byte : bytes) text += {kDigits[byte >> 4], kDigits[byte & 15]};
  return text;
}

}  // namespace

std::string Make() {
  unsigned char bytes[16];
  if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("The system has no random numbers");
  return ToHex(bytes);
}

std::string Digest(std::string_view secret) {
  unsigned char digest[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(secret.data()), secret.size(), digest);
  return ToHex(digest);
}

bool Matches(std::string_view secret, std::string_view digest) {
  const std::string actual = Digest(secret);
  return !secret.empty() && actual.size() == digest.size() &&
         CRYPTO_memcmp(actual.data(), digest.data(), actual.size()) == 0;
}

}  // namespace Server::Secrets
