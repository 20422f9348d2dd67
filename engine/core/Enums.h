#pragma once

#include <array>
#include <boost/describe.hpp>
#include <optional>
#include <span>
#include <string>
#include <string_view>

/// Names of enumerators. `BOOST_DESCRIBE_ENUM(Rarity, Common, Rare)` beside an enumeration gives its names;
/// above 52 enumerators, specialise `kEnumTable` with an array of `EnumEntry`.
namespace Engine {

template <class E>
struct EnumEntry {
  E Value;
  std::string_view Name;
};

namespace Detail {
template <class E, template <class...> class L, class... D>
constexpr auto MakeEnumTable(L<D...>) {
  return std::array<EnumEntry<E>, sizeof...(D)>{EnumEntry<E>{D::value, D::name}...};
}
}  // namespace Detail

/// For the letters A to Z.
bool EqualIgnoringCase(std::string_view a, std::string_view b);

template <class E>
inline constexpr auto kEnumTable = Detail::MakeEnumTable<E>(boost::describe::describe_enumerators<E>());

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires {
  kEnumTable<E>.size();
};

/// All enumerators in the order in which they are declared.
template <class E>
constexpr std::span<const EnumEntry<E>> GetEnumEntries() {
  return kEnumTable<E>;
}

/// The enumerator's name, or its number where the value has none.
template <class E>
std::string GetEnumName(E value) {
  for (const EnumEntry<E>& entry : kEnumTable<E>) {
    if (entry.Value == value) return std::string(entry.Name);
  }
  return std::to_string(static_cast<std::int64_t>(value));
}

template <class E>
std::optional<E> FindEnum(std::string_view name, bool ignoresCase = false) {
  for (const EnumEntry<E>& entry : kEnumTable<E>) {
    if (entry.Name == name || (ignoresCase && EqualIgnoringCase(entry.Name, name))) return entry.Value;
  }
  return std::nullopt;
}

}  // namespace Engine
