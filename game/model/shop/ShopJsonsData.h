#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/model/GlobalsModel.h"
#include "game/model/base/OrderedMap.h"
#include "game/model/cards/DragonTypes.h"
#include "game/model/shop/ShopEnums.h"

namespace KT::Model::Shop {

using Game::Dragons::DragonTypes::Rarity;

struct Price {
  int Amount = 0;
  EShopResourceType ResourceType = EShopResourceType::Unused;
};

namespace Persistence {

/// Something that the shop can sell.
struct ShopItemJsonModel {
  int Id = 0;
  /// What is sold: a chest's name id or a card's type.
  std::string EntityId;
  /// Localisation keys.
  std::string Name;
  std::string Description;
  std::string ResourceImageName;
  int Price = 0;
  /// The same price, with the cents of real money.
  double ShopPrice = 0;
  EShopItemType ItemType = EShopItemType::Undefined;
  /// The product's id in the platform's store; empty for what isn't paid with real money.
  std::string ShopId;
  std::string AnalyticsCategory;
  std::string AnalyticsSubCategory;
  bool Hidden = false;
  EShopResourceType PriceResourceType = EShopResourceType::Unused;
  EShopResourceType GrantedResourceType = EShopResourceType::Unused;
  /// For items that fill a storage, per cent of its capacity.
  int GrantedAmount = 0;
};

}  // namespace Persistence

/// A pool from which the backend draws the single cards on sale.
struct ShopCardsData {
  int Id = 0;
  std::string LeagueId;
  /// The shop's slot.
  int PoolId = 0;
  Shop::Rarity Rarity = Shop::Rarity::Common;
  /// The currency of the prices.
  std::string ResourceName;
  int Cycle = 0;
};

/// What the shop can sell, and for how much. The first match counts unless something else is said; null means
/// none.
class ShopJsonsData {
 public:
  using ShopItemJsonModel = Persistence::ShopItemJsonModel;

  static constexpr int kInvalidPricePerCard = -1;

  /// Prices of single cards, the first one bought, the second, …; for each rarity that cards have.
  Base::OrderedMap<Rarity, std::vector<int>> CardBasePrice;
  std::vector<ShopItemJsonModel> ShopItemsData;
  std::vector<ShopCardsData> ShopCards;
  Common::Services::GlobalsModel ShopGlobalsModel;

  ShopJsonsData();

  // The last match counts; without one the price is 0 of nothing.
  Price FindPriceForItem(std::string_view entityId) const;
  Price FindPriceForShopId(int id) const;
  static Price CreatePrice(const ShopItemJsonModel& shopItem) {
    return {shopItem.Price, shopItem.PriceResourceType};
  }

  const ShopItemJsonModel* GetShopItemByShopId(std::string_view shopId) const;
  const ShopItemJsonModel* GetShopItemById(int id) const;
  const ShopItemJsonModel* GetShopItemByEntityId(std::string_view entityId) const;

  const ShopCardsData* GetPoolCardByRarity(std::string_view leagueId, Rarity rarity) const;
  std::vector<const ShopCardsData*> GetPoolCardBySlot(std::string_view leagueId, int slot) const;

  int GetMaxCardToBuyPerRarity(Rarity rarity) const;
  /// After the last price of the list, that one goes on. `kInvalidPricePerCard` where there is no price.
  int GetPricePerRarity(Rarity rarity, int numBought) const;
};

}  // namespace KT::Model::Shop
