#pragma once

#include <string>
#include <string_view>

namespace KT {

/// A text in capitals, as the player's language writes them.
std::string ToUpper(std::string_view text);

}  // namespace KT
