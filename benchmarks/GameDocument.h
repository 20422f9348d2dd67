#pragma once

#include <string>

namespace Figures {

/// A game data document like the backend's: sheets of flat rows with many named columns, some of which most
/// rows leave out. The same text in every run, a little longer than asked.
std::string GameDocument(std::size_t bytes);

}  // namespace Figures
