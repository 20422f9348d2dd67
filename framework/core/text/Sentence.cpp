#include "framework/core/text/Sentence.h"

#include "framework/core/text/Utf8.h"

namespace Quarrow::Utils {

/// Hebrew, Arabic and their kin, in the blocks that Unicode keeps for them.
static bool ReadsFromRight(char32_t c) {
  return (c >= 0x590 && c < 0x900) || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF) ||
         (c >= 0x10800 && c < 0x11000) || (c >= 0x1E800 && c < 0x1F000);
}

std::string Isolate(std::string text) {
  for (std::string_view rest = text; !rest.empty();) {
    if (ReadsFromRight(Utf8::Take(rest))) return "\u2068" + text + "\u2069";
  }
  return text;
}

}  // namespace Quarrow::Utils
