#include "server/rules/Shop.h"

#include "engine/core/Enums.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/model/shop/ShopJsonsData.h"
#include "server/social/Gifts.h"
#include "server/tables/Cards.h"

namespace Server::Shop {
namespace {

constexpr int kOrderValid = 200;
constexpr int kOrderNotDelivered = 264;
constexpr int kOrderDelivered = 265;
constexpr int kOrderInvalid = 480;

constexpr std::size_t kMostRemembered = 200;
constexpr std::size_t kLongestOrderId = 200;

/// Throws the same for one player throughout a period.
Dice MakeDice(const Player& player, std::int64_t period, int salt) {
  return Dice(static_cast<std::uint64_t>(player.Id) * 31 + static_cast<std::uint64_t>(period * 1000 + salt));
}

struct Offer {
  const OfferRow* Row;
  std::int64_t Period;
  std::string OfferId;
  bool IsBought;
};

std::vector<Offer> FindOffers(const Realm& realm, const Player& player) {
  std::vector<Offer> offers;
  for (const OfferRow& row : realm.Tables.Offers) {
    if (row.FromLeague > realm.Tables.GetLeague(player.Statistics.HighestLeague).LeagueIndex) continue;
    const std::int64_t period = row.Lasts > 0 ? realm.GetNow() / row.Lasts : 0;
    const std::string id = row.Offer + "-" + std::to_string(period);
    const bool isBought = std::ranges::count(player.BoughtOffers, id) > 0;
    if (!isBought || row.Lasts > 0) offers.push_back({&row, period, id, isBought});
  }
  return offers;
}

List DescribeContents(const Realm& realm, const Player& player, const Offer& offer) {
  const OfferRow& row = *offer.Row;
  List contents = MakeList();
  const auto add = [&](const char* setting, const char* usualType, const Dic& params) {
    const std::string type = realm.Tables.Game.GetShopData().ShopGlobalsModel.GetString(setting, usualType);
    contents->Add(MakeDic({{"type", type}, {"params", params}}));
  };
  if (row.Cards > 0) {
    const Cards::Pool pool = Cards::Find(realm.Tables, {.League = row.FromLeague},
                                         Engine::FindEnum<Cards::Rarity>(row.CardRarity).value());
    const int card = MakeDice(player, offer.Period, row.ShopItem).Pick(pool)->Id;
    add("DiscoverCardsRewardKey", "discover_card", MakeDic({{"id", card}, {"amount", row.Cards}}));
  }
  if (!row.Chest.empty()) add("ChestRewardKey", "chest", MakeDic({{"id", row.Chest}}));
  if (row.Gold > 0) add("ResourceRewardKey", "resource", MakeDic({{"id", "Gold"}, {"amount", row.Gold}}));
  if (row.Gems > 0) add("ResourceRewardKey", "resource", MakeDic({{"id", "Gems"}, {"amount", row.Gems}}));
  return contents;
}

// ---- commands

Node OpenCardShop(Realm& realm, const Player& caller, const AttrDic&) {
  const auto& shop = realm.Tables.Game.GetShopData();
  // Whoever falls and rises again within a day would find the same cards anew, at the price of the first
  // copy.
  const LeagueModel& league = realm.Tables.GetLeague(caller.Statistics.HighestLeague);
  const Seconds length = realm.Tables.Numbers.CardShopTime;
  // A pool that is about to end would be over by the time the client reads of it.
  const std::int64_t period = (realm.GetNow() + 5) / length;
  Dice dice = MakeDice(caller, period, league.LeagueIndex);

  const List cards = MakeList();
  Cards::Pool onSale;
  for (const auto& slot : shop.ShopCards) {
    if (slot.LeagueId != league.LeagueID) continue;
    Cards::Pool pool = Cards::Find(realm.Tables, {.League = league.LeagueIndex}, slot.Rarity);
    std::erase_if(pool, [&](const CardModel* card) { return std::ranges::count(onSale, card) > 0; });
    const std::vector<int>* prices = shop.CardBasePrice.Find(slot.Rarity);
    if (pool.empty() || !prices) continue;
    onSale.push_back(dice.Pick(pool));
    cards->Add(
        MakeDic({{"id", onSale.back()->Id},
                 {"slot", slot.PoolId},
                 {"cost", MakeDic({{"resource", slot.ResourceName}, {"amount", MakeList(*prices)}})}}));
  }
  return MakeDic({{"shop_id", league.LeagueID + "-" + std::to_string(period)},
                  {"expiration_ts", (period + 1) * length},
                  {"cards", cards}});
}

Node GetOffers(Realm& realm, const Player& caller, const AttrDic&) {
  return DescribeOffers(realm, caller);
}

/// An offer that ended while the player paid for it is no error: the client has handed out its contents.
Node BuyOffer(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const std::vector<Offer> offers = FindOffers(realm, caller);
  const Offer* offer = FindBy(offers, &Offer::OfferId, arguments.Get<std::string>("offer_id"));
  if (!offer || offer->IsBought) return nullptr;
  auto& bought = realm.Edit(caller).BoughtOffers;
  if (offer->Row->Lasts > 0)
    std::erase_if(bought, [&](const std::string& id) { return id.starts_with(offer->Row->Offer + "-"); });
  bought.push_back(offer->OfferId);
  return nullptr;
}

Node ConfirmDelivery(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Order* order = FindBy(realm.Edit(caller).Orders, &Order::OrderId, arguments.Get<std::string>("receipt"));
  if (!order || std::exchange(order->IsDelivered, true)) return nullptr;
  const auto* item = realm.Tables.Game.GetIAPDataById(order->Product);
  if (item && item->ItemType == KT::Model::Shop::EShopItemType::Gems)
    Gifts::Share(realm, caller, "buy_shop_gems", MakeDic({{"shop_id", order->Product}}));
  return nullptr;
}

}  // namespace

void AddRoutes(Routes& routes) {
  routes.Commands.insert({{"card_shop.open", OpenCardShop},
                          {"offers.get", GetOffers},
                          {"offers.purchase", BuyOffer},
                          {"purchase", ConfirmDelivery}});
}

Dic DescribeOffers(const Realm& realm, const Player& player) {
  std::string setId;
  const List offers = MakeList(FindOffers(realm, player), [&](const Offer& offer) {
    const OfferRow& row = *offer.Row;
    // The client announces a set with another id as new, which it isn't for having lost an offer.
    if (row.Lasts > 0) setId += offer.OfferId + " ";
    return MakeDic({{"id", offer.OfferId},
                    {"type", row.Type},
                    {"store_item_id", row.ShopItem},
                    {"expiration_time", row.Lasts > 0 ? (offer.Period + 1) * row.Lasts : -1},
                    {"purchased", offer.IsBought},
                    {"priority", row.Priority},
                    {"title", row.Title},
                    // These have a popup of their own, which says it once for all of its offers.
                    {"subtitle", row.Type == "CALENDAR" ? "" : row.Subtitle},
                    {"title_group_offers", row.Title},
                    {"description_group_offers", row.Subtitle},
                    {"hud_description", row.Title},
                    {"hud_icon", row.Icon},
                    {"rewards", DescribeContents(realm, player, offer)}});
  });
  return MakeDic({{"id", setId}, {"offers", offers}});
}

int CheckOrder(Realm& realm, const Player& player, const std::string& orderData) {
  Order order;
  try {
    const Dic purchase = ParseRecord(ParseRecord(orderData)->Get<std::string>("purchaseData"));
    order = {GetText(*purchase, "orderId", kLongestOrderId), purchase->Get<std::string>("productId")};
  } catch (const Refusal&) {
    return kOrderInvalid;
  }
  if (order.OrderId.empty() || order.Product.empty() || !realm.Tables.Game.GetIAPDataById(order.Product))
    return kOrderInvalid;
  for (const Player& payer : realm.Books.Players.GetAll()) {
    const Order* known = FindBy(payer.Orders, &Order::OrderId, order.OrderId);
    if (!known) continue;
    if (known->IsDelivered) return kOrderDelivered;
    // The phone's store keeps one of another account until that account is back.
    return &payer == &player ? kOrderNotDelivered : kOrderInvalid;
  }
  Append(realm.Edit(player).Orders, std::move(order), kMostRemembered);
  return kOrderValid;
}

}  // namespace Server::Shop
