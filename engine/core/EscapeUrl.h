#pragma once

#include <string>
#include <string_view>

namespace Engine {

/// `text` with everything but letters, digits and "-_.~!*'()" written as %XX.
std::string EscapeUrl(std::string_view text);

}  // namespace Engine
