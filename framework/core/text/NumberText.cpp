#include "framework/core/text/NumberText.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace Quarrow::Utils::NumberText {
namespace {

constexpr std::string_view kCurrency = "\u00A4";

bool IsBlank(char c) {
  return c == ' ' || (c >= '\t' && c <= '\r');
}
bool IsDigit(char c) {
  return c >= '0' && c <= '9';
}

/// Whether the number, already known to be out of range, is too small rather than too large.
bool IsTiny(std::string_view text) {
  const std::size_t exponentAt = text.find_first_of("eE");
  const std::string_view digits = text.substr(0, exponentAt);
  const std::size_t point = std::min(digits.find('.'), digits.size());
  const std::size_t first = digits.find_first_of("123456789");
  std::int64_t exponent = 0;
  if (exponentAt != std::string_view::npos) {
    std::string_view number = text.substr(exponentAt + 1);
    if (number.starts_with('+')) number.remove_prefix(1);
    const auto read = std::from_chars(number.data(), number.data() + number.size(), exponent);
    if (read.ec == std::errc::result_out_of_range) return number.starts_with('-');
  }
  return exponent < static_cast<std::int64_t>(first) - static_cast<std::int64_t>(point);
}

/// Digits, point and exponent without a sign.
template <class T>
std::optional<T> ParseUnsigned(std::string_view text) {
  if (text.empty() || !(IsDigit(text[0]) || text[0] == '.')) return {};
  T value = 0;
  const char* end = text.data() + text.size();
  const auto read = std::from_chars(text.data(), end, value);
  if (read.ptr != end) return {};
  if (read.ec == std::errc::result_out_of_range) return IsTiny(text) ? std::optional<T>(T(0)) : std::nullopt;
  if (read.ec != std::errc()) return {};
  return value;
}

template <class T>
void AppendReal(std::string& text, T value, int digits) {
  if (std::isnan(value)) {
    text += "NaN";
    return;
  }
  if (std::isinf(value)) {
    text += value < 0 ? "-Infinity" : "Infinity";
    return;
  }
  if (value == 0) {
    text += '0';
    return;
  }
  // The shortest exact form is found fastest. It is the rounded one where T holds all the digits asked for.
  char buffer[48];
  char* end = std::to_chars(buffer, std::end(buffer), value, std::chars_format::scientific).ptr;
  char* exponentAt = std::find(buffer, end, 'e');
  const auto digitsOf = [&] { return exponentAt - buffer - (buffer[0] == '-') - (exponentAt - buffer > 2); };
  if (digits > std::numeric_limits<T>::digits10 || !std::isnormal(value) || digitsOf() > digits) {
    end = std::to_chars(buffer, std::end(buffer), value, std::chars_format::scientific, digits - 1).ptr;
    exponentAt = std::find(buffer, end, 'e');
  }

  const char* first = buffer;
  if (*first == '-') {
    text += '-';
    first++;
  }
  char significant[24];
  int count = 0;
  for (const char* c = first; c != exponentAt; c++) {
    if (*c != '.') significant[count++] = *c;
  }
  while (count > 1 && significant[count - 1] == '0') count--;
  int exponent = 0;
  std::from_chars(exponentAt + (exponentAt[1] == '+' ? 2 : 1), end, exponent);

  const std::string_view number(significant, static_cast<std::size_t>(count));
  if (exponent < -4 || exponent >= digits) {
    text += number[0];
    if (count > 1) (text += '.') += number.substr(1);
    text += exponent < 0 ? "E-" : "E+";
    exponent = std::abs(exponent);
    if (exponent < 10) text += '0';
    Append(text, static_cast<std::int64_t>(exponent));
  } else if (exponent < 0) {
    text += "0.";
    text.append(static_cast<std::size_t>(-exponent - 1), '0') += number;
  } else if (exponent + 1 >= count) {
    text += number;
    text.append(static_cast<std::size_t>(exponent + 1 - count), '0');
  } else {
    const auto whole = static_cast<std::size_t>(exponent + 1);
    ((text += number.substr(0, whole)) += '.') += number.substr(whole);
  }
}

}  // namespace

std::string_view Trim(std::string_view text) {
  while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
  while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
  return text;
}

template <class T>
std::optional<T> ParseInteger(std::string_view text) {
  text = Trim(text);
  if (text.starts_with('+') && text.size() > 1 && IsDigit(text[1])) text.remove_prefix(1);
  T value = 0;
  const char* end = text.data() + text.size();
  const auto read = std::from_chars(text.data(), end, value);
  if (read.ec != std::errc() || read.ptr != end) return {};
  return value;
}
template std::optional<std::int32_t> ParseInteger(std::string_view);
template std::optional<std::int64_t> ParseInteger(std::string_view);

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
  text = Trim(text);
  if (text == "NaN") return std::numeric_limits<T>::quiet_NaN();
  if (text == "Infinity") return std::numeric_limits<T>::infinity();
  if (text == "-Infinity") return -std::numeric_limits<T>::infinity();

  // Sign, parentheses and currency may each stand once, on either side of the number.
  bool negative = false, hasSign = false, hasCurrency = false, opened = false, closed = false;
  const auto takeSign = [&](char c) {
    if (hasSign || opened || (c != '-' && c != '+')) return false;
    hasSign = true;
    negative = c == '-';
    return true;
  };
  for (bool going = true; going && !text.empty();) {
    if (!hasCurrency && text.starts_with(kCurrency)) {
      hasCurrency = true;
      text.remove_prefix(kCurrency.size());
    } else if (text.front() == '(' && !hasSign && !opened) {
      opened = negative = true;
      text.remove_prefix(1);
    } else if (IsBlank(text.front()) || takeSign(text.front())) {
      text.remove_prefix(1);
    } else {
      going = false;
    }
  }
  for (bool going = true; going && !text.empty();) {
    if (!hasCurrency && text.ends_with(kCurrency)) {
      hasCurrency = true;
      text.remove_suffix(kCurrency.size());
    } else if (text.back() == ')' && opened && !closed) {
      closed = true;
      text.remove_suffix(1);
    } else if (IsBlank(text.back()) || takeSign(text.back())) {
      text.remove_suffix(1);
    } else {
      going = false;
    }
  }
  if (opened != closed) return {};

  std::string ungrouped;
  if (const std::size_t comma = text.find(','); comma != std::string_view::npos) {
    if (comma == 0 || text.find_last_of(',') > text.find_first_of(".eE")) return {};
    ungrouped = text;
    std::erase(ungrouped, ',');
    text = ungrouped;
  }
  const auto value = ParseUnsigned<T>(text);
  return value && negative ? std::optional<T>(-*value) : value;
}
template std::optional<float> ParseNumber(std::string_view);
template std::optional<double> ParseNumber(std::string_view);

std::optional<double> ParseDecimal(std::string_view text) {
  const bool negative = text.starts_with('-');
  if (negative || text.starts_with('+')) text.remove_prefix(1);
  const auto value = ParseUnsigned<double>(text);
  return value && negative ? std::optional<double>(-*value) : value;
}

void Append(std::string& text, std::int64_t value) {
  char buffer[24];
  text.append(buffer, std::to_chars(buffer, std::end(buffer), value).ptr);
}
void Append(std::string& text, float value) {
  AppendReal(text, value, 7);
}
void Append(std::string& text, double value) {
  AppendReal(text, value, 15);
}

}  // namespace Quarrow::Utils::NumberText
