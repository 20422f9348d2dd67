#include "game/ui/helpers/UpperCase.h"

#include <locale>

#include "engine/ui/text/Localize.h"
#include "framework/core/text/Utf8.h"

namespace KT {

std::string ToUpper(std::string_view text) {
  namespace Utf8 = Quarrow::Utils::Utf8;
  static const std::locale allScripts("C.UTF-8");
  const auto& languages = Engine::TextTable::GetLanguages();
  const bool isTurkish = !languages.empty() && languages.front() == "tr";
  std::string upper;
  while (!text.empty()) {
    const char32_t letter = Utf8::Take(text);
    if (letter == U'ß') {
      upper += "SS";
    } else {
      Utf8::Append(
          upper, isTurkish && letter == U'i' ? U'İ' : std::toupper(static_cast<wchar_t>(letter), allScripts));
    }
  }
  return upper;
}

}  // namespace KT
