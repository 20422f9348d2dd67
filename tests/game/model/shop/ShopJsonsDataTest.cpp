#include "game/model/shop/ShopJsonsData.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace KT::Model::Shop {
namespace {

TEST(ShopJsonsData, TakesTheLastPriceButTheFirstItem) {
  ShopJsonsData shop;
  shop.ShopItemsData = {
      {.Id = 1, .EntityId = "chest", .Price = 10, .PriceResourceType = EShopResourceType::Gems},
      {.Id = 2, .EntityId = "chest", .Price = 20, .PriceResourceType = EShopResourceType::Gold}};
  EXPECT_EQ(shop.GetShopItemByEntityId("chest")->Id, 1);
  EXPECT_EQ(shop.FindPriceForItem("chest").Amount, 20);
  EXPECT_EQ(shop.FindPriceForItem("chest").ResourceType, EShopResourceType::Gold);
  EXPECT_EQ(shop.FindPriceForItem("egg").Amount, 0);
  EXPECT_EQ(shop.FindPriceForItem("egg").ResourceType, EShopResourceType::Unused);
  EXPECT_EQ(shop.GetShopItemById(3), nullptr);
}

TEST(ShopJsonsData, GoesOnWithTheLastPriceOfACard) {
  ShopJsonsData shop;
  *shop.CardBasePrice.Find(Rarity::Epic) = {10, 20, 40};
  EXPECT_EQ(shop.GetPricePerRarity(Rarity::Epic, 0), 10);
  EXPECT_EQ(shop.GetPricePerRarity(Rarity::Epic, 7), 40);
  EXPECT_EQ(shop.GetPricePerRarity(Rarity::Common, 0), ShopJsonsData::kInvalidPricePerCard);
  EXPECT_EQ(shop.GetPricePerRarity(Rarity::None, 0), ShopJsonsData::kInvalidPricePerCard);
  EXPECT_EQ(shop.GetMaxCardToBuyPerRarity(Rarity::Epic), 3);
}

}  // namespace
}  // namespace KT::Model::Shop
