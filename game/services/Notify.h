#pragma once

#include <string>

namespace KT {

/// Shows a line that comes and goes by itself, over whatever is on the screen.
void Notify(std::string text);

}  // namespace KT
