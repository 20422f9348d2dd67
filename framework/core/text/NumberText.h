#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Numbers as texts, the same on every device whatever its language.
namespace Quarrow::Utils::NumberText {

/// Optional white space, an optional sign, digits, optional white space; nothing where the text has another
/// form or the number doesn't fit.
template <class T>
std::optional<T> ParseInteger(std::string_view text);
extern template std::optional<std::int32_t> ParseInteger(std::string_view);
extern template std::optional<std::int64_t> ParseInteger(std::string_view);

/// Anything that a person may have meant as a number: 1,000.5, (2) for -2, 5- for -5, 1e3, NaN.
template <class T>
std::optional<T> ParseNumber(std::string_view text);
extern template std::optional<float> ParseNumber(std::string_view);
extern template std::optional<double> ParseNumber(std::string_view);

/// A sign, digits with at most one point, an exponent, and nothing else.
std::optional<double> ParseDecimal(std::string_view text);

void Append(std::string& text, std::int64_t value);
/// At most 7 significant digits, or 15: 0.1, 1E+15, 1E-05.
void Append(std::string& text, float value);
void Append(std::string& text, double value);

std::string_view Trim(std::string_view text);

}  // namespace Quarrow::Utils::NumberText
