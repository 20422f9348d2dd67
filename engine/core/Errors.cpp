#include "engine/core/Errors.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace Engine {

std::string Readable(const char* typeName) {
  int status = 0;
  const std::unique_ptr<char, decltype(&std::free)> text(
      abi::__cxa_demangle(typeName, nullptr, nullptr, &status), &std::free);
  return status == 0 ? text.get() : typeName;
}

void ThrowNull(const char* typeName) {
  throw NullReferenceError("There is no " + Readable(typeName) + " here: never set, or gone");
}

void ThrowIndex(std::size_t index, std::size_t count) {
  throw std::out_of_range("Index " + std::to_string(static_cast<std::ptrdiff_t>(index)) + " in a list of " +
                          std::to_string(count));
}

}  // namespace Engine
