#pragma once

#include <memory>
#include <span>
#include <type_traits>
#include <typeinfo>

#include "engine/core/Described.h"

/// Classes that are known and made by name, but list no members. A table of hundreds of them compiles in a
/// fraction of the time that `Register` takes for each.
namespace Engine {

struct PlainType {
  const std::type_info* Type;
  const char* FullName;
  /// Null for classes without a default constructor.
  std::unique_ptr<Described> (*Make)();
};

template <class T>
constexpr PlainType DescribePlainType(const char* fullName) {
  if constexpr (std::is_default_constructible_v<T>) {
    // `make_unique` would instantiate a pointer class for each type, which is what takes the time.
    return {&typeid(T), fullName, [] { return std::unique_ptr<Described>(new T()); }};
  } else {
    return {&typeid(T), fullName, nullptr};
  }
}

struct PlainRegistration {
  explicit PlainRegistration(std::span<const PlainType> types);
};

}  // namespace Engine
