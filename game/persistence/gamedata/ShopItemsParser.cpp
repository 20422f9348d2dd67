#include "game/model/GameData.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/persistence/gamedata/GlobalsParser.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::ShopItemsParser {

using Shop::Rarity;
using Shop::ShopCardsData;
using Shop::Persistence::ShopItemJsonModel;

namespace {

const RowFormat<ShopItemJsonModel> kItemFormat = {
    {"Id", Columns::Id<&ShopItemJsonModel::Id>},
    {"ItemType", Columns::Enum<&ShopItemJsonModel::ItemType>},
    {"PriceResourceType", Columns::Enum<&ShopItemJsonModel::PriceResourceType>},
    {"Price",
     [](ShopItemJsonModel& item, IStreamReader& reader) {
       item.Price = GetIntValue(reader);
       item.ShopPrice = GetDoubleValue(reader);
     }},
    {"EntityId", Columns::Text<&ShopItemJsonModel::EntityId>},
    {"GrantedResourceType", Columns::Enum<&ShopItemJsonModel::GrantedResourceType>},
    {"GrantedAmount", Columns::Int<&ShopItemJsonModel::GrantedAmount>},
    {"ResourceImageName", Columns::Text<&ShopItemJsonModel::ResourceImageName>},
    {"NameKey", Columns::Text<&ShopItemJsonModel::Name>},
    {"Hidden", Columns::Bool<&ShopItemJsonModel::Hidden>},
    {"DescriptionKey", Columns::Text<&ShopItemJsonModel::Description>},
    {"AnalyticsOffer", Columns::Text<&ShopItemJsonModel::AnalyticsCategory>},
    {"AnalyticsSuboffer", Columns::Text<&ShopItemJsonModel::AnalyticsSubCategory>},
    {"ShopId", Columns::Text<&ShopItemJsonModel::ShopId>},
};

const RowFormat<ShopCardsData> kPoolFormat = {
    {"Id", Columns::Id<&ShopCardsData::Id>},
    {"League_id", Columns::Text<&ShopCardsData::LeagueId>},
    {"Pool", Columns::Int<&ShopCardsData::PoolId>},
    {"Rarity",
     [](ShopCardsData& pool, IStreamReader& reader) {
       const std::string letter = GetStringValue(reader);
       for (const Rarity rarity : {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary}) {
         if (letter == Engine::GetEnumName(rarity).substr(0, 1)) pool.Rarity = rarity;
       }
     }},
    {"Resource", Columns::Text<&ShopCardsData::ResourceName>},
    {"Cycle", Columns::Int<&ShopCardsData::Cycle>},
};

/// A row names rarities and the price of their next card; 0 is no price.
void ParseCardBasePrice(Shop::ShopJsonsData& shop, IStreamReader& reader, std::string_view version) {
  ReadRow(
      reader, version,
      [&](std::string_view name) { return shop.CardBasePrice.Find(Utils::EnumUtils::ToEnum<Rarity>(name)); },
      [&](std::vector<int>* prices) {
        const int price = GetIntValue(reader);
        if (prices && price != 0) prices->push_back(price);
        return true;
      });
}

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[ShopItemsParser] couldn't be parsed");
  Shop::ShopJsonsData& shop = gameData.GetShopData();
  ReadMembers(reader, [&](std::string_view table) {
    if (table == "shop_items") {
      ReplaceRows(shop.ShopItemsData, reader, kItemFormat, version);
    } else if (table == "shop_cards_pool") {
      ReplaceRows(shop.ShopCards, reader, kPoolFormat, version);
    } else if (table == "shop_card_base_price") {
      for (auto& [rarity, prices] : shop.CardBasePrice) prices.clear();
      ReadElements(reader, [&] { ParseCardBasePrice(shop, reader, version); });
    } else if (table == "globals") {
      GlobalsParser::ParseSingleSheet(shop.ShopGlobalsModel, reader, version);
    } else {
      return false;
    }
    return true;
  });
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::ShopItemsParser
