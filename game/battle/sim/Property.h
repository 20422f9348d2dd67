#pragma once

#include <type_traits>

namespace Game::DeterministicBattle {
/// How a value is handed in and out: small ones are copied.
template <class T>
using Passed = std::conditional_t<std::is_trivially_copyable_v<T> && sizeof(T) <= 16, T, const T&>;
}  // namespace Game::DeterministicBattle

/// Declares a value of a battle object together with `GetName()` and `SetName(value)`. The member itself, and
/// what follows until the next access specifier, is protected.
#define BATTLE_VALUE(Type, Name, member, ...) \
 public:                                      \
  Passed<Type> Get##Name() const {            \
    return member;                            \
  }                                           \
  void Set##Name(Passed<Type> value) {        \
    member = value;                           \
  }                                           \
                                              \
 protected:                                   \
  Type member {                               \
    __VA_ARGS__                               \
  }

/// The same for a yes or no, which is read as `Name()`.
#define BATTLE_FLAG(Name, member, ...) \
 public:                               \
  bool Name() const {                  \
    return member;                     \
  }                                    \
  void Set##Name(bool value) {         \
    member = value;                    \
  }                                    \
                                       \
 protected:                            \
  bool member {                        \
    __VA_ARGS__                        \
  }
