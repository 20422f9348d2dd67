#pragma once

#include <string>

/// Walks name texts in English, whatever language they play in.
namespace Walks::English {

/// Whether a shown text is the meant one, or its translation. The case is ignored, and "*" stands for
/// anything.
bool Matches(const std::string& shown, const std::string& meant);

}  // namespace Walks::English
