#pragma once

#include <cstddef>
#include <stdexcept>
#include <string>

/// The kinds of exceptions. Each marks a programming error or data that can't be read;
/// a failure that is expected travels as a value instead.
namespace Engine {

struct NullReferenceError : std::logic_error {
  using std::logic_error::logic_error;
};
struct ArgumentError : std::invalid_argument {
  using std::invalid_argument::invalid_argument;
};
struct InvalidOperationError : std::logic_error {
  using std::logic_error::logic_error;
};
struct NotSupportedError : std::logic_error {
  using std::logic_error::logic_error;
};
struct NotImplementedError : std::logic_error {
  using std::logic_error::logic_error;
};
struct KeyNotFoundError : std::out_of_range {
  using std::out_of_range::out_of_range;
};
struct DuplicateKeyError : std::invalid_argument {
  using std::invalid_argument::invalid_argument;
};
struct DivideByZeroError : std::domain_error {
  using std::domain_error::domain_error;
};
/// Text or bytes that don't have the form they should have.
struct FormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

[[noreturn]] void ThrowNull(const char* typeName);
[[noreturn]] void ThrowIndex(std::size_t index, std::size_t count);

/// The pointer itself, or an exception where it is null.
template <class Pointer>
Pointer&& Require(Pointer&& pointer) {
  if (!pointer) ThrowNull(typeid(decltype(*pointer)).name());
  return static_cast<Pointer&&>(pointer);
}

/// The element of a list, or an exception where there is none.
template <class List, class Index>
decltype(auto) At(List&& list, Index index) {
  // A negative index becomes a huge one.
  if (static_cast<std::size_t>(index) >= std::size(list))
    ThrowIndex(static_cast<std::size_t>(index), std::size(list));
  return list[static_cast<std::size_t>(index)];
}

/// A readable name for what `typeid(T).name()` gives.
std::string Readable(const char* typeName);

}  // namespace Engine
