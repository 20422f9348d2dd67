#pragma once

#include "framework/core/text/Format.h"

namespace Quarrow::Utils {

/// A name or another text of a player's, to stand among the game's own words: if it reads from right to left,
/// invisible marks around it keep those in their order.
std::string Isolate(std::string text);

/// `Format` for what players read: names in any script leave the words around them in their order.
template <class... T>
std::string FormatSentence(std::string_view pattern, const T&... values) {
  constexpr auto isolate = []<class V>(const V& value) -> decltype(auto) {
    if constexpr (std::is_convertible_v<const V&, std::string_view>) {
      return Isolate(std::string(std::string_view(value)));
    } else {
      return (value);
    }
  };
  return Format(pattern, isolate(values)...);
}

}  // namespace Quarrow::Utils
