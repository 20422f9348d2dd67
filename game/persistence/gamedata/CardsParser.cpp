#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::CardsParser {

using Game::Dragons::DragonCardModel;
using Game::Dragons::DragonCardModelDictionary;
using Game::Dragons::DragonTypes::Rarity;

namespace {

template <auto List, Rarity R>
constexpr auto Level = [](DragonCardModelDictionary& cards, IStreamReader& reader) {
  (cards[R].*List).push_back(GetIntValue(reader));
};

template <auto List>
const RowFormat<DragonCardModelDictionary> kLevelFormat = {
    {"common", Level<List, Rarity::Common>},
    {"rare", Level<List, Rarity::Rare>},
    {"epic", Level<List, Rarity::Epic>},
    {"legendary", Level<List, Rarity::Legendary>},
};

}  // namespace

/// One table, in place of the levels that there were.
template <auto List>
static bool ReadLevels(DragonCardModelDictionary& cards, IStreamReader& reader, std::string_view version) {
  for (auto& [rarity, card] : cards) (card.*List).clear();
  ReadElements(reader, [&] { kLevelFormat<List>.Read(cards, reader, version); });
  return true;
}

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[CardsParser] couldn't be parsed");
  DragonCardModelDictionary& cards = gameData.GetDragons().DragonCards;
  ReadMembers(reader, [&](std::string_view table) {
    if (table == "levelup_cards") return ReadLevels<&DragonCardModel::Levels>(cards, reader, version);
    if (table == "levelup_gold") return ReadLevels<&DragonCardModel::Gold>(cards, reader, version);
    return false;
  });
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::CardsParser
