/*
 * Hashes text with OpenSSL's one-call digest and spells the bytes out as grouped hex.
 */
#include "framework/core/math/CryptographyUtils.h"

#include <openssl/evp.h>

#include "engine/core/Errors.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::Utils::CryptographyUtils {

std::string GetHashSha256(std::string_view text) {
  const std::vector<std::uint8_t> bytes = StringUtils::GetBytes(text);
  std::uint8_t digest[32];
  // No length is asked back, since SHA-256 fills exactly the 32 bytes of `digest`.
  if (EVP_Digest(bytes.data(), bytes.size(), digest, nullptr, EVP_sha256(), nullptr) != 1) {
    throw Engine::NotSupportedError("SHA-256 is not available");
  }
  std::string hash;
  for (std::size_t i = 0; i < sizeof digest; i++) {
    // Bytes 4, 8 and so on to 28 get a dash before them, so none leads or trails.
    if (i > 0 && i % 4 == 0) hash += '-';
    StringUtils::AppendHex(hash, digest[i]);
  }
  return hash;
}

}  // namespace Quarrow::Utils::CryptographyUtils
