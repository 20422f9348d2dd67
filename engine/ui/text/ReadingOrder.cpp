#include "engine/ui/text/ReadingOrder.h"

#include <fribidi.h>

#include <numeric>

#include "engine/ui/text/Text.h"

namespace Engine::ReadingOrder {
namespace {

/// Hebrew is the first script of its kind; all before it begin with lower bytes.
constexpr unsigned char kFirstRightToLeft = 0xD6;

void FindInParagraph(std::string_view text, std::size_t begin, std::size_t end, std::vector<Level>& levels) {
  std::vector<FriBidiChar> characters;
  std::vector<std::size_t> places;
  for (std::size_t place = begin; place < end;) {
    const auto [character, length] = ReadCharacter(text, place);
    characters.push_back(character);
    places.push_back(place);
    place += length;
  }
  if (characters.empty()) return;
  const auto count = static_cast<FriBidiStrIndex>(characters.size());
  std::vector<FriBidiCharType> types(characters.size());
  std::vector<FriBidiBracketType> brackets(characters.size());
  std::vector<FriBidiLevel> found(characters.size());
  FriBidiParType direction = FRIBIDI_PAR_ON;
  fribidi_get_bidi_types(characters.data(), count, types.data());
  fribidi_get_bracket_types(characters.data(), count, types.data(), brackets.data());
  // It fails only for want of memory.
  if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, found.data()))
    return;
  for (std::size_t i = 0; i < places.size(); i++) {
    const std::size_t next = i + 1 < places.size() ? places[i + 1] : end;
    std::fill(levels.begin() + static_cast<std::ptrdiff_t>(places[i]),
              levels.begin() + static_cast<std::ptrdiff_t>(next), static_cast<Level>(found[i]));
  }
}

}  // namespace

std::vector<Level> FindLevels(std::string_view text) {
  const auto isSuspect = [](char byte) { return static_cast<unsigned char>(byte) >= kFirstRightToLeft; };
  if (std::ranges::none_of(text, isSuspect)) return {};
  std::vector<Level> levels(text.size());
  for (std::size_t begin = 0; begin < text.size();) {
    const std::size_t end = std::min(text.find('\n', begin), text.size());
    FindInParagraph(text, begin, end, levels);
    begin = end + 1;
  }
  return std::ranges::any_of(levels, [](Level level) { return level > 0; }) ? levels : std::vector<Level>();
}

std::vector<std::size_t> PutInLine(const std::vector<Level>& levels) {
  std::vector<std::size_t> order(levels.size());
  std::iota(order.begin(), order.end(), std::size_t{0});
  const Level highest = levels.empty() ? Level{0} : std::ranges::max(levels);
  // Whatever lies deepest is turned around first, and again with all that surrounds it.
  for (Level level = highest; level > 0; level--) {
    const auto isDeep = [&](std::size_t piece) { return levels[piece] >= level; };
    for (auto begin = std::find_if(order.begin(), order.end(), isDeep); begin != order.end();) {
      const auto end = std::find_if_not(begin, order.end(), isDeep);
      std::reverse(begin, end);
      begin = std::find_if(end, order.end(), isDeep);
    }
  }
  return order;
}

}  // namespace Engine::ReadingOrder
