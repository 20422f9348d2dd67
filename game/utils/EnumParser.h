#pragma once

#include "engine/core/Enums.h"

/// Enumerators from the names that game data, alliance messages and settings use.
namespace KT::Utils {

/// Reads one enumeration. The case of letters is ignored; a text that names no enumerator reads as the value
/// 0, which need not be the first one, and numbers are no names.
template <class T>
class EnumParser {
 public:
  T Parse(std::string_view name) const { return Engine::FindEnum<T>(name, true).value_or(T{}); }

  /// Tells a name of the value 0 from a text that names nothing.
  bool TryParse(std::string_view name, T& parsed) const {
    const std::optional<T> found = Engine::FindEnum<T>(name, true);
    parsed = found.value_or(T{});
    return found.has_value();
  }
};

/// Where readers take their parsers from. The names stand in tables made by the compiler, so that there is
/// nothing to build or to keep.
class EnumParserProvider {
 public:
  template <class T>
  const EnumParser<T>& GetParser() const {
    static const EnumParser<T> parser;
    return parser;
  }
};

namespace EnumUtils {

template <class T>
T ToEnum(std::string_view name) {
  return EnumParser<T>().Parse(name);
}

/// The name as it is declared: "GEMS" for "gems".
template <class T>
std::string ToAlias(std::string_view name) {
  return Engine::GetEnumName(ToEnum<T>(name));
}

}  // namespace EnumUtils

}  // namespace KT::Utils
