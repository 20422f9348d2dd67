#pragma once

#include <boost/describe.hpp>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "game/player/shop/OfferPackModel.h"
#include "game/player/shop/ShopCardsModel.h"
#include "game/player/shop/ShopItem.h"

namespace KT::Model::Shop {

namespace ShopItems {
class OfferPackShopItem;
}

using ShopItemList = std::vector<std::shared_ptr<ShopItems::ShopItem>>;

/// The tabs of the shop.
enum class TypeShop : int { Invalid, DragonCards, Chests, Gold, Gems };
BOOST_DESCRIBE_ENUM(TypeShop, Invalid, DragonCards, Chests, Gold, Gems)

/// A tab with its items.
struct ShopCategoryModel {
  TypeShop Type = TypeShop::Invalid;
  ShopItemList Items;

  bool IsDragonCardsCategory() const { return Type == TypeShop::DragonCards; }
  bool IsChestCategory() const { return Type == TypeShop::Chests; }
  bool IsGoldCategory() const { return Type == TypeShop::Gold; }
  bool IsGemsCategory() const { return Type == TypeShop::Gems; }
  /// Those that are shown and may be bought.
  int GetAvailableItemsCount() const;
  /// A sprite.
  std::string GetShopIcon() const;
  /// In the player's language.
  std::string GetShopName() const;
};

/// What somebody pays for with real money: a row of the catalogue and, where it sells one, the offer.
struct PaidItem {
  int ItemId = 0;
  std::string OfferId;
};

/// The shop as it is for one player: an item for each row of the catalogue, the card shop, and the offers
/// that the backend has made. Look-ups give the first match, and null where there is none.
class ShopModel {
 public:
  using OfferList = std::vector<std::shared_ptr<OfferPackModel>>;
  using TypeOfferEnum = OfferPackModel::TypeOfferEnum;

  // Keys of the backend's list of offers.
  static constexpr char kUidOffersKey[] = "id";
  static constexpr char kOffersKey[] = "offers";
  // Keys of the shop's global values.
  static constexpr char kEpicChestNameKey[] = "EpicIdChestName";
  static constexpr char kLegendaryIdChestNameKey[] = "LegendaryIDChestName";

  explicit ShopModel(User::UserData& userData);

  // ---- Items

  /// Makes items and tabs anew from the catalogue. The card shop's slots keep their cards and prices.
  void UpdateItems();
  const ShopItemList& GetItems() const { return _items; }
  const std::vector<ShopCategoryModel>& GetCategories() const { return _categories; }
  // The items of each tab, the highest id first.
  ShopItemList GetUnitCards() const;
  ShopItemList GetChestShopLinks() const;
  ShopItemList GetGold() const;
  ShopItemList GetGems() const;
  /// Those that are shown, in reverse order.
  static ShopItemList FilterHiddenItems(const ShopItemList& items);

  std::shared_ptr<ShopItems::ShopItem> FindItemById(int id) const;
  /// By the product of the phone's store.
  std::shared_ptr<ShopItems::ShopItem> FindItemByShopId(std::string_view id) const;
  /// An item that isn't there throws.
  std::shared_ptr<ShopItems::ShopItem> GetItemById(int id) const;
  int GetAvailableItemsCount() const;
  /// Without the card shop.
  int GetAvailableItemsCountButShopOnes() const;

  // Both are saved, to outlast a restart.
  /// What the store is asking money for; the item 0 for nothing.
  PaidItem PendingItem;
  /// What was paid for and isn't checked to the end, by the ids of the store's orders.
  std::map<std::string, PaidItem> OpenOrders;
  int GetShopPendingItemId() const { return PendingItem.ItemId; }
  void SetShopPendingItemId(int id) { PendingItem = {id}; }
  static PaidItem Describe(const ShopItems::ShopItem& item);
  /// Null where there is no such row.
  std::shared_ptr<ShopItems::ShopItem> FindItem(const PaidItem& paid);
  /// Takes the marks off new cards and new offers.
  void ShopHasBeenOpened();

  // ---- The card shop

  ShopCardsModel& GetShopCardsModel() { return _shopCards; }
  const ShopCardsModel& GetShopCardsModel() const { return _shopCards; }
  /// The most copies that a slot sells; -1000 without slots.
  int GetMaxCardAllowed() const;
  /// A slot that the catalogue lacks is ignored.
  void SetInfoCardShop(int slotId, int cardId, Game::Resource::Type type, std::vector<int> pricesCard);
  bool ExistCardToBuy(int id) const;
  /// Empties the slots of a pool that has ended, and saves the player.
  void ResetShopDragonCards();

  // ---- Offers

  /// Replaces all offers by those of the backend's list.
  void ParseOffers(const Quarrow::Attributes::AttrDic& offers);
  /// What the backend called its last list.
  const std::string& GetOffersId() const { return _offersId; }
  void ParseOffersId(std::string id) { _offersId = std::move(id); }
  /// The player hasn't opened the shop since new offers came.
  bool IsNewOfferRefreshed() const { return _isNewOfferRefreshed; }
  void ParseNewNotification(bool flag) { _isNewOfferRefreshed = flag; }
  void NewOfferAvailable() { _isNewOfferRefreshed = true; }

  /// The offers of that kind that are to be shown now.
  OfferList FindOffersPack(TypeOfferEnum typeOffer) const;
  /// Whether one of the offers that the shop shows now brings this card.
  bool IsCardInOffer(int cardId) const;
  std::shared_ptr<OfferPackModel> FindOfferPackMostPriority(TypeOfferEnum typeOffer) const;
  std::shared_ptr<OfferPackModel> FindOfferByOfferId(std::string_view uid) const;
  /// What the offer is bought through, with its present contents noted. It stays for as long as the player,
  /// for a payment that is still under way when the offer goes. Null where the row sells no offers.
  std::shared_ptr<ShopItems::OfferPackShopItem> PrepareOfferItem(const OfferPackModel& offer);
  /// The first one that is sold through that row of the catalogue.
  std::shared_ptr<OfferPackModel> FindOfferByShopId(int shopId) const;

  /// Marks the offer as bought.
  void BuyOffer(std::string_view uid);
  /// Tells the backend as well, and asks it for the offers again afterwards.
  void BuyOfferPack(const std::string& uid);
  void RemoveOfferPack(std::string_view uid) { _offers.Remove(uid); }
  void OfferPackExpired(std::string_view uid);
  /// Takes those of that kind away whose time has run out, and asks the backend for others.
  void DropExpiredOffers(TypeOfferEnum typeOffer);
  /// Saves the player, by whom the backend chooses, and then asks for the offers. The callback hears of
  /// success only.
  void RefreshOffers(Engine::Callback<void(bool)> callback = {});

 private:
  void AnnounceOffer(const OfferPackModel& offer) const;

  User::UserData& _userData;
  ShopItemList _items;
  std::vector<ShopCategoryModel> _categories;
  ShopCardsModel _shopCards;
  Base::OrderedMap<std::string, std::shared_ptr<OfferPackModel>> _offers;
  std::string _offersId;
  /// A list that is on its way may not know of these yet.
  std::set<std::string, std::less<>> _boughtOffers;
  /// By the ids of the offers.
  std::map<std::string, std::shared_ptr<ShopItems::OfferPackShopItem>> _offerItems;
  bool _isNewOfferRefreshed = false;
};

}  // namespace KT::Model::Shop
