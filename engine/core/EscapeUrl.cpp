#include "engine/core/EscapeUrl.h"

namespace Engine {

std::string EscapeUrl(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                         std::string_view("-_.~!*'()").find(c) != std::string_view::npos;
    if (isPlain) {
      escaped += c;
    } else {
      static constexpr char kDigits[] = "0123456789ABCDEF";
      const auto byte = static_cast<unsigned char>(c);
      escaped += {'%', kDigits[byte >> 4], kDigits[byte & 15]};
    }
  }
  return escaped;
}

}  // namespace Engine
