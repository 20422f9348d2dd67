#include "game/persistence/gamedata/RowFormat.h"

#include <bit>
#include <cstring>

namespace KT::Model::Persistence::Parsers::GameDataParsers {

ColumnNames::ColumnNames(std::vector<std::string_view> names)
    : _names(std::move(names)),
      _slots(std::bit_ceil(2 * _names.size() + 1), -1),
      _mask(static_cast<std::uint32_t>(_slots.size() - 1)) {
  for (std::size_t place = 0; place < _names.size(); place++) {
    std::uint32_t slot = Hash(_names[place]);
    while (_slots[slot & _mask] >= 0) slot++;
    _slots[slot & _mask] = static_cast<std::int16_t>(place);
  }
}

std::uint32_t ColumnNames::Hash(std::string_view name) {
  // Column names differ in their first or their last letters.
  std::uint64_t first = 0;
  std::uint64_t last = 0;
  if (name.size() >= 8) {
    std::memcpy(&first, name.data(), 8);
    std::memcpy(&last, name.data() + name.size() - 8, 8);
  } else {
    for (const char letter : name) first = first << 8 | static_cast<unsigned char>(letter);
  }
  const std::uint64_t mixed = (first ^ std::rotl(last, 29) ^ name.size()) * 0x9E3779B97F4A7C15;
  return static_cast<std::uint32_t>(mixed >> 32);
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
