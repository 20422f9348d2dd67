#pragma once

#include <optional>
#include <vector>

#include "game/player/Reason.h"
#include "game/player/shop/ShopItem.h"

/// The kinds of things that the shop sells.
namespace KT::Model::Shop::ShopItems {

/// An amount of gold or gems.
class ResourceShopItem : public ShopItem {
 public:
  ResourceShopItem(const ShopItemJsonModel& row, EShopResourceType priceResourceType, UserData& userData,
                   Resource::Type grantedResourceType, int grantedAmount);

  int GetPrice() const override { return _price; }
  Resource::Type GetGrantedResourceType() const { return _grantedResourceType; }
  void SetGrantedResourceType(Resource::Type type) { _grantedResourceType = type; }
  virtual int GetGrantedAmount() const { return _grantedAmount; }
  void SetGrantedAmount(int amount) { _grantedAmount = amount; }
  int CompareTo(const ShopItem* other) const override;

 private:
  int _price;
  Resource::Type _grantedResourceType;
  int _grantedAmount;
};

/// Gold for gems.
class GoldPackResourceShopItem final : public ResourceShopItem {
 public:
  GoldPackResourceShopItem(const ShopItemJsonModel& row, UserData& userData);

  ShopItemKind GetKind() const override { return ShopItemKind::Gold; }
  bool Consume(const Receipt& receipt) override;
  int CompareTo(const ShopItem* other) const override;
};

/// Gems for real money.
class GemsPackResourceShopItem final : public ResourceShopItem {
 public:
  GemsPackResourceShopItem(const ShopItemJsonModel& row, UserData& userData);

  ShopItemKind GetKind() const override { return ShopItemKind::Gems; }
  bool Consume(const Receipt& receipt) override;
  int CompareTo(const ShopItem* other) const override;
};

/// A share of what the purse can hold, at its worth in gems.
class ResourceFillShopItem final : public ResourceShopItem {
 public:
  ResourceFillShopItem(const ShopItemJsonModel& row, UserData& userData);

  ShopItemKind GetKind() const override { return ShopItemKind::Refill; }
  int GetGrantedAmount() const override;
  int GetPrice() const override;
  bool IsUnlocked() const override { return GetCapacity() > 0; }
  bool HasEnoughResourcesToBuy() const override;
  int CompareTo(const ShopItem* other) const override;

 private:
  int GetCapacity() const;

  float _fraction;
};

class ChestItem final : public ShopItem {
 public:
  ChestItem(const ShopItemJsonModel& row, const Chests::ChestModel& chest, UserData& userData);

  ShopItemKind GetKind() const override { return ShopItemKind::Chest; }

  /// Never null.
  const Chests::ChestModel* GetChestModelRef() const { return _chest; }
  int GetShopPrice() const { return _shopPrice; }
  int GetPrice() const override { return _shopPrice; }
  /// Not any more, once it can only hold cards that are at their last level.
  bool IsUnlocked() const override;
  bool Consume(const Receipt& receipt) override;
  int CompareTo(const ShopItem* other) const override;

 private:
  const Chests::ChestModel* _chest;
  int _shopPrice;
};

/// What an offer is bought through: one for each offer, since several may share a row of the catalogue. Its
/// price is that of the row or of the store's product.
class OfferPackShopItem final : public ShopItem {
 public:
  OfferPackShopItem(const ShopItemJsonModel& row, UserData& userData);

  ShopItemKind GetKind() const override { return ShopItemKind::Offer; }
  int GetPrice() const override { return -1; }
  int CompareTo(const ShopItem* other) const override;

  /// Notes what the player is shown. That is what a purchase grants, even if the offer has expired or been
  /// replaced by the time the store has the money.
  void AddResourcesToBuy(std::vector<Resource> resourcesBought, User::Reason reason, std::string offerUID);
  const std::vector<Resource>& GetResourcesBought() const { return _goods.Resources; }
  /// Empty until something is noted.
  std::string GetOfferId() const { return _goods.OfferId.value_or(""); }

  /// Grants what was noted, or else the current offer that is sold through this item, and marks the offer as
  /// bought. False where there is neither.
  bool AddResourcesOffer();
  /// The same, and saves the player.
  bool AddResources();
  bool Consume(const Receipt& receipt) override;
  /// The chest of the last purchase, which the caller opens; of several the last one. Null without one.
  const std::shared_ptr<User::Chests::ChestInstance>& GetChestInstance() const { return _chestInstance; }

 private:
  struct Goods {
    std::vector<Resource> Resources;
    User::Reason Why;
    /// Absent until something is noted.
    std::optional<std::string> OfferId;
  };

  void NoteCurrentOffer();
  void Grant(const Resource& resource, const Goods& goods);

  Goods _goods;
  std::shared_ptr<User::Chests::ChestInstance> _chestInstance;
};

/// Something that the player needs a level for.
class GameEntityShopItem : public ShopItem {
 public:
  virtual int GetMinHQLevelToUnlock() const = 0;
  virtual bool IsBought() const = 0;
  virtual bool CanBuyByHQLevel() const;
  bool IsAllowedToBuy() const override { return CanBuyByHQLevel(); }
  int CompareMinHQLevelToUnlock(const GameEntityShopItem& other) const;
  int CompareTo(const ShopItem* other) const override;

 protected:
  using ShopItem::ShopItem;
};

/// One slot of the card shop; its id is the slot's number.
class UnitCardShopItem final : public GameEntityShopItem {
 public:
  UnitCardShopItem(const ShopItemJsonModel& row, UserData& userData);

  ShopItemKind GetKind() const override { return ShopItemKind::Card; }

  const std::string& GetEntityID() const { return _entityId; }
  /// The card on sale; 0 for none.
  int GetCardId() const { return _cardId; }
  Resource::Type GetTypeResource() const { return _typeResource; }
  /// The price of the first copy bought, of the second, and so on.
  const std::vector<int>& GetPricesCard() const { return _pricesCard; }
  /// The price of all copies that are left.
  int GetMaxPrices(int numCardsBought) const;
  void SetInfoCardShop(int cardId, Resource::Type type, std::vector<int> pricesCard);
  void ResetCard() { _cardId = 0; }

  /// For sorting only: see `GetPricesCard`.
  int GetPrice() const override { return 10; }
  int GetMinHQLevelToUnlock() const override { return 1; }
  bool IsBought() const override { return true; }
  bool CanBuyByHQLevel() const override { return true; }

 private:
  std::string _entityId;
  int _cardId = 0;
  Resource::Type _typeResource = Resource::Type::GOLD;
  std::vector<int> _pricesCard;
};

namespace ShopItemFactory {

/// Null for a row that sells nothing, or a chest that the configuration lacks.
std::shared_ptr<ShopItem> CreateFromJsonModel(const ShopItemJsonModel& row, UserData& userData);
/// Leaves those rows out.
std::vector<std::shared_ptr<ShopItem>> CreateFromJsonModel(const std::vector<ShopItemJsonModel>& rows,
                                                           UserData& userData);

}  // namespace ShopItemFactory

}  // namespace KT::Model::Shop::ShopItems
