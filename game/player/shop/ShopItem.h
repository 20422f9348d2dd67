#pragma once

#include <memory>
#include <string>

#include "game/model/resources/Resource.h"
#include "game/model/shop/ShopEnums.h"
#include "game/player/Forward.h"

namespace Quarrow::Purchase {
struct Receipt;
}
namespace KT::Model::Shop::Persistence {
struct ShopItemJsonModel;
}

namespace KT::Model::Shop::ShopItems {

using Game::Resource;
using Persistence::ShopItemJsonModel;
using Quarrow::Purchase::Receipt;
using User::UserData;

/// What an item is, which decides its class too.
enum class ShopItemKind : int { Refill, Gold, Gems, Chest, Card, Offer };

/// A row of the catalogue as it is on sale to one player. The shop makes its items anew whenever prices
/// change: keep an id to find an item again, and a shared pointer for the length of a purchase.
class ShopItem {
 public:
  virtual ~ShopItem() = default;

  virtual ShopItemKind GetKind() const = 0;
  /// That of the catalogue's row.
  int GetId() const { return _id; }
  // Localisation keys.
  const std::string& GetName() const { return _name; }
  const std::string& GetDescription() const { return _description; }
  const std::string& GetResourceImageName() const { return _resourceImageName; }
  void SetResourceImageName(std::string name) { _resourceImageName = std::move(name); }
  /// The product in the phone's store; empty for what isn't paid with real money.
  const std::string& GetShopId() const { return _shopId; }
  bool IsHidden() const { return _isHidden; }
  void SetIsHidden(bool value) { _isHidden = value; }
  UserData& GetUserDataRef() const { return _userData; }

  // What analytics are told that a purchase grants.
  const std::string& GetAnalyticsResourceType() const { return _analyticsResourceType; }
  void SetAnalyticsResourceType(std::string type) { _analyticsResourceType = std::move(type); }
  int GetAnalyticsQuantity() const { return _analyticsQuantity; }
  void SetAnalyticsQuantity(int quantity) { _analyticsQuantity = quantity; }

  virtual int GetPrice() const = 0;
  EShopResourceType GetPriceShopResourceType() const { return _priceShopResourceType; }
  /// `NONE` for what is free.
  Resource::Type GetPriceGameResource() const;
  virtual bool IsUnlocked() const { return true; }
  virtual bool IsAllowedToBuy() const { return true; }
  virtual bool HasEnoughResourcesToBuy() const;
  bool CanBuy() const { return IsAllowedToBuy() && HasEnoughResourcesToBuy(); }

  /// Hands out what real money has bought. False where that can't be done and the player has got nothing.
  virtual bool Consume(const Receipt&) { return true; }

  /// Negative where this item comes first. It orders the items of one tab, not items of different classes,
  /// and takes many for equal: sort stably, one tab at a time.
  virtual int CompareTo(const ShopItem* other) const = 0;
  std::string ToString() const;

 protected:
  ShopItem(const ShopItemJsonModel& row, EShopResourceType priceResourceType, UserData& userData);

  std::string _name;
  std::string _description;
  std::string _shopId;
  EShopResourceType _priceShopResourceType;

 private:
  UserData& _userData;
  int _id;
  std::string _resourceImageName;
  std::string _analyticsResourceType;
  int _analyticsQuantity = 0;
  bool _isHidden;
};

}  // namespace KT::Model::Shop::ShopItems
