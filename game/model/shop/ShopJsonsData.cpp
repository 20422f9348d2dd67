#include "game/model/shop/ShopJsonsData.h"

#include <algorithm>

#include "game/model/base/FindRow.h"

namespace KT::Model::Shop {

using Base::FindRow;
using Persistence::ShopItemJsonModel;

template <class Match>
static Price PriceOfLast(const std::vector<ShopItemJsonModel>& items, Match match) {
  const auto found = std::find_if(items.rbegin(), items.rend(), match);
  return found == items.rend() ? Price() : ShopJsonsData::CreatePrice(*found);
}

ShopJsonsData::ShopJsonsData() {
  for (Rarity rarity : {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary})
    CardBasePrice.Add(rarity, {});
}

Price ShopJsonsData::FindPriceForItem(std::string_view entityId) const {
  return PriceOfLast(ShopItemsData, [entityId](const auto& item) { return item.EntityId == entityId; });
}
Price ShopJsonsData::FindPriceForShopId(int id) const {
  return PriceOfLast(ShopItemsData, [id](const auto& item) { return item.Id == id; });
}

const ShopItemJsonModel* ShopJsonsData::GetShopItemByShopId(std::string_view shopId) const {
  return FindRow(ShopItemsData, &ShopItemJsonModel::ShopId, shopId);
}
const ShopItemJsonModel* ShopJsonsData::GetShopItemById(int id) const {
  return FindRow(ShopItemsData, &ShopItemJsonModel::Id, id);
}
const ShopItemJsonModel* ShopJsonsData::GetShopItemByEntityId(std::string_view entityId) const {
  return FindRow(ShopItemsData, &ShopItemJsonModel::EntityId, entityId);
}

const ShopCardsData* ShopJsonsData::GetPoolCardByRarity(std::string_view leagueId, Rarity rarity) const {
  for (const ShopCardsData& pool : ShopCards) {
    if (pool.LeagueId == leagueId && pool.Rarity == rarity) return &pool;
  }
  return nullptr;
}

std::vector<const ShopCardsData*> ShopJsonsData::GetPoolCardBySlot(std::string_view leagueId,
                                                                   int slot) const {
  std::vector<const ShopCardsData*> pools;
  for (const ShopCardsData& pool : ShopCards) {
    if (pool.LeagueId == leagueId && pool.PoolId == slot) pools.push_back(&pool);
  }
  return pools;
}

int ShopJsonsData::GetMaxCardToBuyPerRarity(Rarity rarity) const {
  const std::vector<int>* prices = CardBasePrice.Find(rarity);
  return prices ? static_cast<int>(prices->size()) : 0;
}

int ShopJsonsData::GetPricePerRarity(Rarity rarity, int numBought) const {
  const int count = GetMaxCardToBuyPerRarity(rarity);
  if (count == 0) return kInvalidPricePerCard;
  return Engine::At(*CardBasePrice.Find(rarity), std::min(numBought, count - 1));
}

}  // namespace KT::Model::Shop
