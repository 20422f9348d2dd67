#pragma once

#include <concepts>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Quarrow::Utils {

// The text of a value, the same in every language of the device. Without a format, a number is written as it
// is: 5, 0.1, 1E+20. `Decimal` lists the formats.
std::string ToText(std::int64_t value, std::string_view format = {});
std::string ToText(std::uint64_t value, std::string_view format = {});
std::string ToText(float value, std::string_view format = {});
std::string ToText(double value, std::string_view format = {});

template <class T>
std::string ToText(const T& value, std::string_view format = {}) {
  if constexpr (std::is_same_v<T, bool>) {
    return value ? "True" : "False";
  } else if constexpr (std::is_integral_v<T>) {
    return ToText(static_cast<std::conditional_t<std::is_signed_v<T>, std::int64_t, std::uint64_t>>(value),
                  format);
  } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
    return std::string(std::string_view(value));
  } else if constexpr (requires { value.ToString(format); }) {
    return format.empty() ? value.ToString() : value.ToString(format);
  } else {
    return value.ToString();
  }
}

/// A value on its way into a text: it refers to the value, and lives no longer than the call.
class FormatArgument {
 public:
  template <class T>
  requires(!std::same_as<T, FormatArgument>) FormatArgument(const T& value)
      : _value(&value), _write([](const void* object, std::string_view format) {
          return ToText(*static_cast<const T*>(object), format);
        }) {}

  std::string ToString(std::string_view format) const { return _write(_value, format); }

 private:
  const void* _value;
  std::string (*_write)(const void*, std::string_view);
};

/// Puts values in the places of "{0}", "{1}" and so on; "{0:0.00}" names a format, "{{" and "}}" are braces.
/// Throws `FormatError` for a place without a value and for a lone brace.
std::string FormatWith(std::string_view pattern, std::span<const FormatArgument> values);

template <class... T>
std::string Format(std::string_view pattern, const T&... values) {
  if constexpr (sizeof...(T) == 0) {
    return FormatWith(pattern, {});
  } else {
    const FormatArgument arguments[] = {values...};
    return FormatWith(pattern, arguments);
  }
}
std::string Format(std::string_view pattern, const std::vector<std::string>& values);

}  // namespace Quarrow::Utils
