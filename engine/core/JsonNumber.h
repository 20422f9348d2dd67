#pragma once

#include <charconv>
#include <cstdint>
#include <string_view>

namespace Engine {

/// Converts a number that RapidJSON has handed over as text, and gives it to a handler's `Int64` or `Double`.
/// False where it fits neither. The library's own exact conversion crashes on extreme exponents.
template <class Handler>
bool ReadJsonNumber(std::string_view text, Handler& handler) {
  const auto isRead = [text](auto& number) {
    const auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    return result.ec == std::errc() && result.ptr == text.data() + text.size();
  };
  if (std::int64_t whole = 0; isRead(whole)) return handler.Int64(whole);
  double real = 0;
  return isRead(real) && handler.Double(real);
}

}  // namespace Engine
