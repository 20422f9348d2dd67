#pragma once

#include <string>
#include <string_view>

namespace Engine {

/// With the standard alphabet and padding, on one line.
std::string ToBase64(std::string_view bytes);
/// Skips white space; throws a `FormatError` for any other sign outside the alphabet, and for wrong padding.
std::string FromBase64(std::string_view text);

}  // namespace Engine
