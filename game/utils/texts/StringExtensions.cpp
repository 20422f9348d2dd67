#include "game/utils/texts/StringExtensions.h"

#include <algorithm>
#include <cctype>

namespace KT::Utils::Extensions::StringExtensions {

std::string JoinUrls(std::string baseUrl, const std::vector<std::string>& subUrls) {
  if (!baseUrl.empty() && !baseUrl.ends_with('/')) baseUrl += '/';
  for (const std::string& step : subUrls) {
    if (&step != &subUrls.front()) baseUrl += '/';
    std::ranges::remove_copy(step, std::back_inserter(baseUrl), '/');
  }
  return baseUrl;
}

bool ToBool(std::string_view str) {
  constexpr std::string_view kBlanks = " \t\n\v\f\r";
  str.remove_prefix(std::min(str.size(), str.find_first_not_of(kBlanks)));
  str = str.substr(0, str.find_last_not_of(kBlanks) + 1);
  return std::ranges::equal(str, std::string_view("true"),
                            [](unsigned char given, char wanted) { return std::tolower(given) == wanted; });
}

}  // namespace KT::Utils::Extensions::StringExtensions
