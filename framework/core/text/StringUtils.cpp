#include "framework/core/text/StringUtils.h"

#include <langinfo.h>
#include <locale.h>

#include <algorithm>
#include <charconv>
#include <cwctype>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "framework/core/text/NumberText.h"
#include "framework/core/text/Utf8.h"

namespace Quarrow::Utils {

using Utils::NumberText::ParseInteger;

namespace StringUtils {
namespace {

constexpr std::size_t kMostBuilders = 10;

std::vector<std::string>& Builders() {
  static std::vector<std::string> builders;
  return builders;
}

bool IsMatch(char32_t pattern, char32_t value) {
  return pattern == WildcardOneChar || pattern == value;
}

/// No wildcard crosses a slash.
bool MatchSegments(std::u32string_view pattern, std::u32string_view value) {
  std::size_t at = 0;
  std::size_t star = std::string_view::npos;
  std::size_t afterStar = 0;
  for (std::size_t i = 0; i < value.size();) {
    if (at < pattern.size() && pattern[at] == WildcardMultiChar) {
      star = at++;
      afterStar = i;
    } else if (at < pattern.size() && IsMatch(pattern[at], value[i]) &&
               (pattern[at] == '/') == (value[i] == '/')) {
      at++;
      i++;
    } else if (star != std::string_view::npos && value[afterStar] != '/') {
      // The last star takes one character more.
      at = star + 1;
      i = ++afterStar;
    } else {
      return false;
    }
  }
  return pattern.find_first_not_of(WildcardMultiChar, at) == std::string_view::npos;
}

bool Match(std::u32string_view pattern, std::u32string_view value) {
  constexpr std::u32string_view kDeep = U"**";
  if (pattern.find(kDeep) == std::string_view::npos) return MatchSegments(pattern, value);

  std::u32string single;
  for (std::size_t i = 0; i < pattern.size(); i++) {
    single += pattern[i];
    if (pattern.substr(i).starts_with(kDeep)) i++;
  }
  const std::size_t star = single.find(WildcardMultiChar);
  if (value.size() < star || !std::equal(single.begin(), single.begin() + static_cast<std::ptrdiff_t>(star),
                                         value.begin(), IsMatch)) {
    return false;
  }
  const std::u32string_view rest = std::u32string_view(single).substr(star + 1);
  for (std::size_t end = star; end <= value.size(); end++) {
    if (Match(rest, value.substr(end))) return true;
  }
  return false;
}

}  // namespace

std::string StartBuilder() {
  if (Builders().empty()) return {};
  std::string builder = std::move(Builders().back());
  Builders().pop_back();
  return builder;
}

std::string FinishBuilder(std::string builder) {
  std::string text(builder);
  builder.clear();
  if (Builders().size() < kMostBuilders) Builders().push_back(std::move(builder));
  return text;
}

std::string DictionaryToQuery(const Dictionary& parameters) {
  std::string query;
  for (const auto& [key, value] : parameters) {
    if (!query.empty()) query += QuerySeparator;
    ((query += key) += QueryAssign) += value;
  }
  return query;
}

Dictionary QueryToDictionary(std::string_view query) {
  Dictionary parameters;
  for (const std::string& pair : Split(query, QuerySeparator)) {
    if (pair.empty()) continue;
    const std::vector<std::string> parts = Split(pair, QueryAssign);
    parameters[UnescapeUrl(parts[0])] = parts.size() > 1 ? UnescapeUrl(parts[1]) : "";
  }
  return parameters;
}

std::string GetJoinedUrlParams(std::span<const std::pair<std::string, std::string>> parameters) {
  std::string query;
  for (const auto& [key, value] : parameters) {
    (((query += QuerySeparator) += key) += QueryAssign) += Engine::EscapeUrl(value);
  }
  return query;
}

std::string UnescapeUrl(std::string_view text) {
  std::string bytes;
  while (!text.empty()) {
    std::uint8_t byte = 0;
    const bool isSequence = text[0] == '%' && text.size() > 2 &&
                            std::from_chars(&text[1], &text[1] + 2, byte, 16).ptr == &text[1] + 2;
    bytes += isSequence ? static_cast<char>(byte) : text[0];
    text.remove_prefix(isSequence ? 3 : 1);
  }
  return Utf8::Repair(bytes);
}

void AppendHex(std::string& text, std::uint8_t byte) {
  constexpr std::string_view kLowerDigits = "0123456789abcdef";
  (text += kLowerDigits[byte >> 4]) += kLowerDigits[byte & 15];
}

std::string FixBaseUri(std::string_view uri) {
  std::string fixed(uri);
  if (!uri.empty() && uri.back() != UriSeparator) fixed += UriSeparator;
  return fixed;
}

std::string CombineUri(std::string_view baseUri, std::string_view relativeUri) {
  relativeUri.remove_prefix(std::min(relativeUri.find_first_not_of(UriSeparator), relativeUri.size()));
  return FixBaseUri(baseUri).append(relativeUri);
}

std::u32string ToUpper(std::string_view text) {
  static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::u32string upper;
  while (!text.empty()) {
    char32_t character = Utf8::Take(text);
    // Turkish has a capital of its own for the "i" of all languages.
    if (character == U'İ') character = U'I';
    upper += static_cast<char32_t>(unicode ? towupper_l(character, unicode) : std::towupper(character));
  }
  return upper;
}

bool GlobMatch(std::string_view pattern, std::string_view value) {
  return Match(ToUpper(pattern), ToUpper(value));
}

bool IsWildcard(std::string_view path) {
  return path.find_first_of("*?") != std::string_view::npos;
}

bool StartsWith(std::string_view a, std::string_view b) {
  return a.starts_with(b) || b.starts_with(a);
}
bool EndsWith(std::string_view a, std::string_view b) {
  return a.ends_with(b) || b.ends_with(a);
}

void ParseServer(std::string_view input, std::string& address, int& port) {
  const std::size_t colon = std::min(input.find(ServerSeparator), input.size());
  const std::string_view rest = input.substr(std::min(colon + 1, input.size()));
  port = ParseInteger<std::int32_t>(rest.substr(0, rest.find(ServerSeparator))).value_or(0);
  address = input.substr(0, colon);
}

std::string GetIsoTimeStr(TimeSpan sinceEpoch) {
  const DateTime date(sinceEpoch);
  const auto day = std::chrono::floor<std::chrono::days>(date);
  const std::chrono::year_month_day parts(day);
  const std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::seconds>(date - day));
  return Format("{0:0000}{1:00}{2:00}T{3:00}{4:00}{5:00}Z", static_cast<int>(parts.year()),
                static_cast<unsigned>(parts.month()), static_cast<unsigned>(parts.day()),
                time.hours().count(), time.minutes().count(), time.seconds().count());
}

std::string GetIsoTimeStr(std::string_view date) {
  if (date.size() == 8 && date.find_first_not_of("0123456789") == std::string_view::npos) {
    const int number = *ParseInteger<std::int32_t>(date);
    const std::chrono::year_month_day parts(std::chrono::year(number / 10000),
                                            std::chrono::month(static_cast<unsigned>(number / 100 % 100)),
                                            std::chrono::day(static_cast<unsigned>(number % 100)));
    if (parts.ok() && number >= 10000) return GetIsoTimeStr(DateTime(std::chrono::sys_days(parts)));
  }
  throw Engine::FormatError("Not a date: " + std::string(date));
}

std::vector<std::uint8_t> GetBytes(std::string_view text) {
  std::vector<std::uint8_t> bytes;
  const auto append = [&](std::uint32_t unit) {
    bytes.push_back(static_cast<std::uint8_t>(unit));
    bytes.push_back(static_cast<std::uint8_t>(unit >> 8));
  };
  while (!text.empty()) {
    const char32_t character = Utf8::Take(text);
    if (character < 0x10000) {
      append(character);
    } else {
      append(0xD7C0 + (character >> 10));
      append(0xDC00 + (character & 0x3FF));
    }
  }
  return bytes;
}

std::string GetString(std::span<const std::uint8_t> bytes) {
  if (bytes.size() % 2 != 0) throw Engine::ArgumentError("Half a character at the end of the bytes");
  std::string text;
  const auto unitAt = [&](std::size_t i) -> char32_t {
    return i < bytes.size() ? bytes[i] | bytes[i + 1] << 8 : 0;
  };
  for (std::size_t i = 0; i < bytes.size(); i += 2) {
    char32_t character = unitAt(i);
    if (Utf8::IsHighSurrogate(character) && Utf8::IsLowSurrogate(unitAt(i + 2))) {
      character = Utf8::Combine(character, unitAt(i + 2));
      i += 2;
    }
    Utf8::Append(text, character);
  }
  return text;
}

}  // namespace StringUtils

void StringBuilderExtension::Append(std::string& builder, std::span<const std::string> texts) {
  for (const std::string& text : texts) builder += text;
}

std::string Formatters::ResourceAmount(int amount) {
  static const std::string point = [] {
    const locale_t device = newlocale(LC_NUMERIC_MASK, "", nullptr);
    std::string found = device ? nl_langinfo_l(RADIXCHAR, device) : ".";
    if (device) freelocale(device);
    return found;
  }();
  const auto value = static_cast<float>(amount);
  if (value <= 10'000) return ToText(value);
  const bool isInMillions = value > 10'000'000;
  std::string text = ToText(value / (isInMillions ? 1'000'000 : 1'000), "0.00");
  return text.replace(text.find('.'), 1, point) + (isInMillions ? 'M' : 'K');
}

}  // namespace Quarrow::Utils
