#pragma once

#include <cstdint>
#include <functional>
#include <sstream>
#include <string>
#include <tuple>
#include <utility>

namespace KT::DataTypes {

/// Two to four values that belong together. `Tuple::Create` makes one from its items.
template <class... T>
struct TupleOf;

template <class T1, class T2>
struct TupleOf<T1, T2> {
  T1 Item1{};
  T2 Item2{};
  auto GetItems() const { return std::tie(Item1, Item2); }
  friend bool operator==(const TupleOf&, const TupleOf&) = default;
};

template <class T1, class T2, class T3>
struct TupleOf<T1, T2, T3> {
  T1 Item1{};
  T2 Item2{};
  T3 Item3{};
  auto GetItems() const { return std::tie(Item1, Item2, Item3); }
  friend bool operator==(const TupleOf&, const TupleOf&) = default;
};

template <class T1, class T2, class T3, class T4>
struct TupleOf<T1, T2, T3, T4> {
  T1 Item1{};
  T2 Item2{};
  T3 Item3{};
  T4 Item4{};
  auto GetItems() const { return std::tie(Item1, Item2, Item3, Item4); }
  friend bool operator==(const TupleOf&, const TupleOf&) = default;
};

namespace Tuple {

template <class... T>
TupleOf<T...> Create(T... items) {
  return {std::move(items)...};
}

/// An item that is null counts as 0.
template <class... T>
std::int32_t GetHashCode(const TupleOf<T...>& tuple) {
  const auto hashItem = []<class I>(const I& item) -> std::uint32_t {
    if constexpr (requires { item == nullptr; }) {
      if (item == nullptr) return 0;
    }
    return static_cast<std::uint32_t>(std::hash<I>()(item));
  };
  std::uint32_t hash = 17;
  std::apply([&](const T&... items) { ((hash = hash * 23 + hashItem(items)), ...); }, tuple.GetItems());
  return static_cast<std::int32_t>(hash);
}

template <class T1, class T2>
std::string ToString(const TupleOf<T1, T2>& pair) {
  std::ostringstream text;
  text << "Tuple(" << pair.Item1 << ", " << pair.Item2 << ")";
  return text.str();
}

}  // namespace Tuple

}  // namespace KT::DataTypes
