#pragma once

#include <string>

namespace KT {

/// What the player did last, for crash reports. Nothing where nobody collects them.
void LeaveBreadcrumb(const std::string& text);

}  // namespace KT
