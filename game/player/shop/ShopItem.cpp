#include "game/player/shop/ShopItem.h"

#include "framework/core/text/Format.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"

namespace KT::Model::Shop::ShopItems {

ShopItem::ShopItem(const ShopItemJsonModel& row, EShopResourceType priceResourceType, UserData& userData)
    : _name(row.Name),
      _description(row.Description),
      _shopId(row.ShopId),
      _priceShopResourceType(priceResourceType),
      _userData(userData),
      _id(row.Id),
      _isHidden(row.Hidden) {}

Resource::Type ShopItem::GetPriceGameResource() const {
  return GetPrice() == 0 ? Resource::Type::NONE : Resource::FromShopResourceType(_priceShopResourceType);
}

bool ShopItem::HasEnoughResourcesToBuy() const {
  return _userData.GetCity().CanPayResourcePrice(GetPriceGameResource(), GetPrice());
}

std::string ShopItem::ToString() const {
  return Quarrow::Utils::Format("[ShopItem: Id={0}, Name={1}, Price={2}]", _id, _name, GetPrice());
}

}  // namespace KT::Model::Shop::ShopItems
