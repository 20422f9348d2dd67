#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

/// Texts are kept and broken into lines in the order in which they are read. On a line, scripts that run from
/// right to left stand the other way round, as the bidirectional algorithm of Unicode says.
namespace Engine::ReadingOrder {

/// 0 for what reads from left to right; odd levels read from right to left, and higher ones lie within lower.
using Level = std::uint8_t;

/// The level of each byte's character. Empty where all are 0.
std::vector<Level> FindLevels(std::string_view text);

/// Which of a line's pieces stands where, from the left.
std::vector<std::size_t> PutInLine(const std::vector<Level>& levels);

}  // namespace Engine::ReadingOrder
