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
  return true;
};

template <auto List>
const RowFormat<DragonCardModelDictionary> kLevelFormat = {
    {"common", Level<List, Rarity::Common>},
    {"rare", Level<List, Rarity::Rare>},
    {"epic", Level<List, Rarity::Epic>},
    {"legendary", Level<List, Rarity::Legendary>},
};

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[CardsParser] couldn't be parsed");
  ReadMembers(reader, [&](std::string_view table) {
    const auto readLevels = [&](const RowFormat<DragonCardModelDictionary>& format) {
      ReadElements(reader, [&] { format.Read(gameData.GetDragons().DragonCards, reader, version); });
      return true;
    };
    if (table == "levelup_cards") return readLevels(kLevelFormat<&DragonCardModel::Levels>);
    if (table == "levelup_gold") return readLevels(kLevelFormat<&DragonCardModel::Gold>);
    return false;
  });
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::CardsParser
