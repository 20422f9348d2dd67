#pragma once

#include <string_view>

namespace Engine {

/// Where the character begins that ends at this place of a UTF-8 text. It takes along what belongs to a
/// picture and isn't seen by itself, so that each backspace shows.
std::size_t StepBack(std::string_view text, std::size_t place);

}  // namespace Engine
