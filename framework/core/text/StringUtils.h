#pragma once

#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Text.h"
#include "framework/core/DateTime.h"
#include "framework/core/collections/OrderedMap.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Utils {

/// Texts are UTF-8.
namespace StringUtils {

inline constexpr char QuerySeparator = '&';
inline constexpr char QueryAssign = '=';
inline constexpr char WildcardMultiChar = '*';
inline constexpr std::string_view WildcardDeep = "**";
inline constexpr char WildcardOneChar = '?';
inline constexpr std::string_view DefaultJoinSeparator = ", ";
inline constexpr char UriSeparator = '/';
inline constexpr char ServerSeparator = ':';

using Dictionary = OrderedMap<std::string, std::string>;

/// An empty text to build in, with the memory of one that was finished before; ten are kept.
std::string StartBuilder();
/// The text that was built.
std::string FinishBuilder(std::string builder);

/// One piece for every pair, its key as {0} and its value as {1}.
template <class Pairs>
std::string DictToString(const Pairs& items, std::string_view format = {}) {
  std::string text;
  for (const auto& [key, value] : items) text += Format(format.empty() ? "{0}='{1}' " : format, key, value);
  return text;
}

/// Leaves out the items that are null.
template <class Items>
std::string Join(const Items& items, std::string_view separator = DefaultJoinSeparator) {
  std::string text;
  bool isFirst = true;
  const auto append = [&](const auto& item) {
    if (!std::exchange(isFirst, false)) text += separator;
    text += ToText(item);
  };
  for (const auto& item : items) {
    if constexpr (std::is_convertible_v<decltype(item), const char*>) {
      if (const char* letters = item) append(std::string_view(letters));
    } else if constexpr (requires { *item, !item; }) {
      if (item) append(*item);
    } else {
      append(item);
    }
  }
  return text;
}

using Engine::Split;

/// "key=value" joined with "&", as they stand: whoever has values from outside escapes them first.
std::string DictionaryToQuery(const Dictionary& parameters);
/// A later pair with the same key replaces the earlier value.
Dictionary QueryToDictionary(std::string_view query);
/// "&key=value" for every pair, the value escaped.
std::string GetJoinedUrlParams(std::span<const std::pair<std::string, std::string>> parameters);
/// Undoes `Engine::EscapeUrl`. What isn't a percent sequence stays, "+" included.
std::string UnescapeUrl(std::string_view text);

/// Two digits in lower case.
void AppendHex(std::string& text, std::uint8_t byte);

/// With a closing slash. An empty text stays empty.
std::string FixBaseUri(std::string_view uri);
/// Both with exactly one slash between them.
std::string CombineUri(std::string_view baseUri, std::string_view relativeUri);

/// The characters of a text in upper case, whatever the device's language.
std::u32string ToUpper(std::string_view text);

/// Ignores the case. "?" stands for one character and "*" for any number of them within a segment of the
/// path. In a pattern with "**", the first star also crosses slashes.
bool GlobMatch(std::string_view pattern, std::string_view value);
bool IsWildcard(std::string_view path);
/// Whether either text begins with the other.
bool StartsWith(std::string_view a, std::string_view b);
/// Whether either text ends with the other.
bool EndsWith(std::string_view a, std::string_view b);

/// Reads "host:port"; the port is 0 when there is none.
void ParseServer(std::string_view input, std::string& address, int& port);

/// "20240131T235959Z", from the date's own reading.
std::string GetIsoTimeStr(TimeSpan sinceEpoch);
template <class Clock>
std::string GetIsoTimeStr(AnyDateTime<Clock> date) {
  return GetIsoTimeStr(date.time_since_epoch());
}
/// The same from "20240131", at midnight. Throws `FormatError` for another text.
std::string GetIsoTimeStr(std::string_view date);

/// The text in UTF-16, the lower byte of each unit first.
std::vector<std::uint8_t> GetBytes(std::string_view text);
std::string GetString(std::span<const std::uint8_t> bytes);

}  // namespace StringUtils

namespace StringBuilderExtension {

void Append(std::string& builder, std::span<const std::string> texts);
inline bool IsNullOrEmpty(const std::string& builder) {
  return builder.empty();
}

}  // namespace StringBuilderExtension

namespace Formatters {

/// "9999", "12.35K", "25.00M", with the point of the device's language.
std::string ResourceAmount(int amount);

}  // namespace Formatters
}  // namespace Quarrow::Utils
