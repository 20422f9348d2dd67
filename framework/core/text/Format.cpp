#include "framework/core/text/Format.h"

#include <charconv>
#include <cmath>

#include "engine/core/Errors.h"
#include "framework/core/text/Decimal.h"
#include "framework/core/text/NumberText.h"

namespace Quarrow::Utils {
namespace {

std::string WholeText(bool isNegative, std::string digits, std::string_view format) {
  if (format.empty()) return isNegative ? '-' + digits : digits;
  const int point = static_cast<int>(digits.size());
  return Decimal(isNegative, std::move(digits), point).ToString(format);
}

template <class T>
std::string RealText(T value, std::string_view format) {
  if (!format.empty() && std::isfinite(value)) {
    return Decimal::FromReal(value, std::numeric_limits<T>::digits10 + (sizeof(T) == 4)).ToString(format);
  }
  std::string text;
  Utils::NumberText::Append(text, value);
  return text;
}

}  // namespace

std::string ToText(std::uint64_t value, std::string_view format) {
  return WholeText(false, std::to_string(value), format);
}
std::string ToText(std::int64_t value, std::string_view format) {
  const auto magnitude = static_cast<std::uint64_t>(value);
  return WholeText(value < 0, std::to_string(value < 0 ? -magnitude : magnitude), format);
}
std::string ToText(float value, std::string_view format) {
  return RealText(value, format);
}
std::string ToText(double value, std::string_view format) {
  return RealText(value, format);
}

std::string FormatWith(std::string_view pattern, std::span<const FormatArgument> values) {
  const auto fail = [&](const char* reason) {
    throw Engine::FormatError(std::string(reason) + " in the format \"" + std::string(pattern) + '"');
  };
  std::string text;
  for (std::size_t i = 0; i < pattern.size(); i++) {
    const char c = pattern[i];
    if (c != '{' && c != '}') {
      text += c;
      continue;
    }
    if (i + 1 < pattern.size() && pattern[i + 1] == c) {
      text += c;
      i++;
      continue;
    }
    const std::size_t end = pattern.find('}', i);
    if (c == '}' || end == std::string_view::npos) fail("A lone brace");
    const std::string_view place = pattern.substr(i + 1, end - i - 1);
    const std::size_t colon = std::min(place.find(':'), place.size());
    std::size_t index = 0;
    const auto read = std::from_chars(place.data(), place.data() + colon, index);
    if (read.ec != std::errc() || read.ptr != place.data() + colon) fail("A place without a number");
    if (index >= values.size()) fail("A place without a value");
    text += values[index].ToString(place.substr(std::min(colon + 1, place.size())));
    i = end;
  }
  return text;
}

std::string Format(std::string_view pattern, const std::vector<std::string>& values) {
  return FormatWith(pattern, std::vector<FormatArgument>(values.begin(), values.end()));
}

}  // namespace Quarrow::Utils
