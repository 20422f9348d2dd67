/*
 * Declares the plain data that shop code sends through the event system, from empty signals to
 * records of a purchase or an offer. Two of the events also override MatchesWithData, so that data
 * given by key can be compared with one of their fields. Model and purchase types are only
 * forward-declared here, so code that looks inside them needs their own headers.
 */
#pragma once

#include <memory>

#include "game/events/GameEvent.h"

namespace KT::Model::Game::Dragons::DragonTypes {
// The fixed underlying type makes the enum complete enough to be passed by value without its
// enumerators. It has to agree with the full definition.
enum class Rarity : int;
}
namespace KT::Model::Shop::ShopItems {
class ShopItem;
}
namespace Quarrow::Purchase {
struct Receipt;
enum class PurchaseResponseType : int;
}  // namespace Quarrow::Purchase

namespace KT::Common::Events {

struct OpenShopEvent : GameEvent {};
struct CloseShopEvent : GameEvent {};
struct OfferRefreshPrice : GameEvent {};
struct RefreshOfferPackEvent : GameEvent {};
struct ResetOfferPackEvent : GameEvent {};
struct ShopCardLoadedEvent : GameEvent {};
struct ShopCardReloadEvent : GameEvent {};
struct ShopCardResetEvent : GameEvent {};

struct ShopOpenedEvent : GameEvent {
  enum class OpenSource : int { None, PlusGold, PlusGems, MissingGems, ShopButton, PlusCards, DetailView };
  explicit ShopOpenedEvent(OpenSource source = OpenSource::None) : Source(source) {}
  OpenSource Source;
};
// Default construction leaves the source at None, through the base class, and the card fields at
// zero or empty.
struct ShopCardOpenedEvent : ShopOpenedEvent {
  ShopCardOpenedEvent() = default;
  ShopCardOpenedEvent(OpenSource source, int cardId, Model::Game::Dragons::DragonTypes::Rarity rarity,
                      int amount, std::string category);
  int CardId = 0;
  std::string RarityName;
  int Amount = 0;
  std::string Category;
};
struct OpenShopTabEvent : GameEvent {
  // The key has to be spelled as in the data. The tab's name is the sole criterion.
  bool MatchesWithData(const AttrDic* data) const override { return IsMatching(data, "TabName", TabName); }
  std::string TabName;
};

struct BuyShopItemEvent : GameEvent {
  // The item's id alone decides; the transaction, shop and price have no influence on the match.
  bool MatchesWithData(const AttrDic* data) const override { return IsMatching(data, "ItemId", ItemId); }
  std::string TransactionId;
  int ItemId = 0;
  std::string ShopId;
  int Price = 0;
};
struct ShopItemPurchaseCompletedEvent : GameEvent {
  std::shared_ptr<Model::Shop::ShopItems::ShopItem> ShopItem;
  std::shared_ptr<const Quarrow::Purchase::Receipt> Receipt;
  // The braces make this the value 0 until a sender sets it. Without them it would be
  // indeterminate.
  Quarrow::Purchase::PurchaseResponseType ResponseType{};
};
struct ShowOfferEvent : GameEvent {
  ShowOfferEvent() = default;
  ShowOfferEvent(std::string typeShownOffer, std::string offer, std::string suboffer, int shopId,
                 std::string typeCurrency, float price, std::string productId, bool isAvailableCommand)
      : TypeShownOffer(std::move(typeShownOffer)),
        Offer(std::move(offer)),
        Suboffer(std::move(suboffer)),
        ShopId(shopId),
        TypeCurrency(std::move(typeCurrency)),
        Price(price),
        ProductId(std::move(productId)),
        IsAvailableCommand(isAvailableCommand) {}
  std::string TypeShownOffer;
  std::string Offer;
  std::string Suboffer;
  int ShopId = 0;
  std::string TypeCurrency;
  float Price = 0;
  std::string ProductId;
  bool IsAvailableCommand = false;
};

}  // namespace KT::Common::Events
