#pragma once

#include <locale>
#include <string>
#include "framework/core/text/Utf8.h"

namespace KT {

inline std::string ToUpper(std::string_view text) {
  namespace Utf8 = Quarrow::Utils::Utf8;
  static const std::locale allScripts("C.UTF-8");
  std::string upper;
  while (!text.empty()) Utf8::Append(upper, std::toupper(static_cast<wchar_t>(Utf8::Take(text)), allScripts));
  return upper;
}

}  // namespace KT
