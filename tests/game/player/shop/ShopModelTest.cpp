#include "game/player/shop/ShopModel.h"

#include "framework/purchase/PurchaseTypes.h"
#include "game/events/ChestEvents.h"
#include "game/events/ShopEvents.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/shop/ShopItems.h"
#include "game/player/shop/ShopOffersUtils.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Model::Shop {
namespace {

using namespace Common::Events;
using namespace ShopItems;
using testing::ElementsAre;
using Kind = OfferPackModel::TypeOfferEnum;

class PlayersShop : public User::PracticePlayer {
 protected:
  // Rows of the practice catalogue.
  static constexpr int kGems = 101, kGold = 201, kFullPurse = 213, kChest = 301, kOffer = 401;

  template <class Item = ShopItem>
  Item& Get(int id) const {
    return dynamic_cast<Item&>(*Store.GetItemById(id));
  }

  void ReceiveOffers(const std::string& id, const std::string& offers) {
    KT::Shop::Offers::Utils::ShopOffersUtils::ResponseRefreshOffers(
        *Player, Parse(R"({"id": ")" + id + R"(", "offers": [)" + offers + "]}"), {}, {}, true);
  }

  std::vector<std::string> Shown(Kind kind) const {
    std::vector<std::string> ids;
    for (const auto& offer : Store.FindOffersPack(kind)) ids.push_back(offer->IdOffer);
    return ids;
  }

  /// Asks for the card shop, and answers with two slots. Returns what the callback heard.
  std::optional<bool> ReceiveCards(const std::string& pool, std::int64_t end) {
    std::optional<bool> result;
    Store.GetShopCardsModel().RefreshCards({this, [&result](bool isLoaded) { result = isLoaded; }}, false);
    Queue.Answer(Queue.Commands.size() - 1,
                 R"({"shop_id": ")" + pool + R"(", "expiration_ts": )" + std::to_string(end) + R"(,
      "cards": [{"id": 1102, "slot": 4, "cost": {"resource": "GEMS", "amount": [10, 20, 40, 80]}}, {"id": 7}]})");
    return result;
  }

  static constexpr char kBasket[] = R"({"id": "basket", "store_item_id": 401, "expiration_time": -1,
    "type": "shop_offer", "rewards": [{"type": "resource", "params": {"id": "Gems", "amount": 7}},
      {"type": "discover_card", "params": {"id": 1102, "amount": 2}},
      {"type": "discover_card", "params": {"id": 1108, "amount": 3}},
      {"type": "chest", "params": {"id": "chest_wooden"}}, {"type": "chest", "params": {"id": "chest_gold"}}]})";

  ShopModel& Store = Player->GetShopDataModel();
  const Receipt Paid{.OrderId = "order", .ProductId = "product"};
};

TEST_F(PlayersShop, HasFourTabsAndPricesItsChestsByThePlayersLeague) {
  std::vector<int> gold;
  for (const auto& item : Store.GetCategories().at(2).Items) gold.push_back(item->GetId());
  EXPECT_THAT(gold, ElementsAre(203, 202, 201));
  EXPECT_GT(Get(203).CompareTo(&Get(201)), 0);
  EXPECT_EQ(Get<ResourceFillShopItem>(kFullPurse).GetGrantedAmount(), User::Amounts::kMax);
  EXPECT_THROW(Store.GetItemById(7), Engine::KeyNotFoundError);

  const Chests::ChestModel& chest = *Get<ChestItem>(kChest).GetChestModelRef();
  EXPECT_GT(Get(kChest).GetPrice(), 0);
  Graduate(3);
  Player->UpdateChestModel();
  EXPECT_EQ(Get(kChest).GetPrice(), chest.GemsCost("league_03"));
  EXPECT_EQ(chest.GemsCost(), chest.GemsCost("league_03"));
}

TEST_F(PlayersShop, HandsOutWhatMoneyHasBought) {
  const auto& chests = Record<ChestConsumptionStartedEvent>();
  Home().InitResources(0, 0, 0);
  Player->NextBoughtChestCategory = "Gift";
  for (const int id : {kGems, kGold, kChest, kChest}) EXPECT_TRUE(Get(id).Consume(Paid));

  EXPECT_EQ(Home().GetGems(), Get<ResourceShopItem>(kGems).GetGrantedAmount());
  EXPECT_EQ(Home().GetGold(), Get<ResourceShopItem>(kGold).GetGrantedAmount());
  ASSERT_EQ(chests.size(), 2u);
  EXPECT_EQ(std::tuple(chests[0].Category, chests[1].Category, chests[0].ChestInstance->TransactionId),
            std::tuple("Gift", "BuyChest", "order"));
}

TEST_F(PlayersShop, ShowsTheOffersThatCanBeGrantedAndAreRunning) {
  const auto& announced = Record<ShowOfferEvent>();
  ReceiveOffers("list", R"(
    {"id": "no row", "store_item_id": 7, "expiration_time": -1},
    {"id": "no chest", "store_item_id": 401, "expiration_time": -1, "rewards": [{"type": "chest", "params": {"id": "x"}}]},
    {"id": "no card", "store_item_id": 401, "expiration_time": -1, "rewards": [{"type": "discover_card", "params": {"id": 7}}]},
    {"id": "not owned", "store_item_id": 401, "expiration_time": -1, "rewards": [{"type": "duplicated_card", "params": {"id": 1108}}]},
    {"id": "ended", "store_item_id": 401, "expiration_time": 1700000000},
    {"id": "running", "store_item_id": 402, "expiration_time": 1700000001, "priority": 2},
    {"id": "bought", "store_item_id": 403, "expiration_time": -1, "purchased": true, "priority": 1},
    {"id": "sold", "store_item_id": 404, "expiration_time": -1, "purchased": true, "type": "Shop_Offer"})");

  EXPECT_THAT(Shown(Kind::CALENDAR), ElementsAre("running", "bought"));
  EXPECT_THAT(Shown(Kind::SHOP_OFFER), ElementsAre());
  EXPECT_EQ(Store.FindOfferPackMostPriority(Kind::CALENDAR)->IdOffer, "bought");
  ASSERT_EQ(announced.size(), 4u);
  EXPECT_EQ(std::tuple(announced[3].TypeShownOffer, announced[3].TypeCurrency, announced[3].Price),
            std::tuple("shop_offer", "Gems", 150.0f));
}

TEST_F(PlayersShop, MarksAListOfOffersAsNewUntilItIsSeen) {
  ReceiveOffers("first", kBasket);
  ReceiveOffers("first", kBasket);
  EXPECT_TRUE(Store.IsNewOfferRefreshed());
  Store.ShopHasBeenOpened();
  ReceiveOffers("first", kBasket);
  EXPECT_FALSE(Store.IsNewOfferRefreshed());
  ReceiveOffers("second", kBasket);
  EXPECT_TRUE(Store.IsNewOfferRefreshed());
  EXPECT_TRUE(Store.IsCardInOffer(1102));
  ReceiveOffers("third", "");
  EXPECT_FALSE(Store.IsNewOfferRefreshed());
  EXPECT_FALSE(Store.IsCardInOffer(1102));
}

TEST_F(PlayersShop, AsksForNewOffersWhenSomeOnTheShelfHaveEnded) {
  ReceiveOffers("list", R"(
    {"id": "shelf", "store_item_id": 401, "expiration_time": 1700000001, "type": "shop_offer"},
    {"id": "calendar", "store_item_id": 402, "expiration_time": 1700000001})");
  Store.DropExpiredOffers(Kind::SHOP_OFFER);
  EXPECT_TRUE(Queue.Commands.empty());

  Now++;
  Store.DropExpiredOffers(Kind::SHOP_OFFER);
  EXPECT_FALSE(Store.FindOfferByOfferId("shelf"));
  EXPECT_TRUE(Store.FindOfferByOfferId("calendar"));
  EXPECT_THAT(Queue.Describe(), ElementsAre("offers.get"));
}

TEST_F(PlayersShop, APaidOfferIsGrantedAsShownWhateverHasBecomeOfIt) {
  ReceiveOffers("first", kBasket);
  const auto item = Store.PrepareOfferItem(*Store.FindOfferByOfferId("basket"));
  ReceiveOffers("second", R"({"id": "other", "store_item_id": 401, "expiration_time": -1})");
  Store.UpdateItems();

  ASSERT_TRUE(Store.FindItem(ShopModel::Describe(*item))->Consume(Paid));
  EXPECT_EQ(std::tuple(Home().GetGems(), Player->FindUnitByModelId(1102)->NumCards,
                       Player->FindUnitByModelId(1108)->NumCards, Saves),
            std::tuple(107, 2, 3, 1));
  const auto& chest = *item->GetChestInstance();
  EXPECT_EQ(std::tuple(chest.GetChestModelRef()->NameId, chest.TransactionId, chest.SlotId),
            std::tuple("chest_gold", "order", User::Chests::ChestInstance::kSlotForShop));

  Hear<RefreshOfferPackEvent>();
  Queue.Answer(0, "{}");
  EXPECT_THAT(Queue.Describe(), ElementsAre(R"(offers.purchase {"offer_id":"basket"})", "offers.get"));
  Queue.Answer(1, R"({"id": "third"})");
  EXPECT_EQ(Heard.size(), 1u);
}

TEST_F(PlayersShop, APaymentFromBeforeARestartNeedsTheOfferToBeThereStill) {
  EXPECT_FALSE(Get(kOffer).Consume(Paid));
  EXPECT_TRUE(Queue.Commands.empty());
  ReceiveOffers("first", kBasket);
  EXPECT_TRUE(Get(kOffer).Consume(Paid));
  EXPECT_TRUE(Store.FindOfferByOfferId("basket")->HasBought);
}

TEST_F(PlayersShop, APaymentForOneOfTwoOffersOnARowIsForThatOneAfterARestartToo) {
  const std::string offers = std::string(kBasket) +
                             R"(, {"id": "pouch", "store_item_id": 401, "expiration_time": -1,
      "rewards": [{"type": "resource", "params": {"id": "Gems", "amount": 5}}]})";
  ReceiveOffers("list", offers);
  const auto pouch = Store.PrepareOfferItem(*Store.FindOfferByOfferId("pouch"));
  Store.PrepareOfferItem(*Store.FindOfferByOfferId("basket"));
  EXPECT_EQ(pouch->GetResourcesBought().size(), 1u) << "the other one's cell changes nothing";
  Store.PendingItem = Store.OpenOrders["order"] = ShopModel::Describe(*pouch);

  const auto restarted = Load(*Parse(Player->ToJson()));
  ShopModel& shop = restarted->GetShopDataModel();
  shop.ParseOffers(*Parse(R"({"id": "list", "offers": [)" + offers + "]}")->AsDic());
  for (const PaidItem& paid : {shop.PendingItem, shop.OpenOrders.at("order")})
    EXPECT_EQ(ShopModel::Describe(*shop.FindItem(paid)).OfferId, "pouch");
}

TEST_F(PlayersShop, CardPurchasesCountUntilThePoolChanges) {
  ShopCardsModel& purchases = Store.GetShopCardsModel();
  EXPECT_EQ(ReceiveCards("ended", Now - 1), false);
  EXPECT_EQ(purchases.GetExpirationTime(), -1);

  EXPECT_EQ(ReceiveCards("first", Now), true);
  EXPECT_EQ(purchases.GetCardModelByPoolId(2)->CardId, 0) << "the second entry, whose card is unknown";
  purchases.BuyCard(4, 3);
  Store.ShopHasBeenOpened();
  ReceiveCards("first", Now + 9);
  EXPECT_EQ(std::tuple(purchases.AreBoughtAllCards(4, 3), purchases.IsCardShopRefreshed(), Saves),
            std::tuple(true, false, 1));
  ReceiveCards("second", Now + 9);
  EXPECT_EQ(std::tuple(purchases.AreBoughtAllCards(4, 1), purchases.IsCardShopRefreshed(), Saves),
            std::tuple(false, true, 2));
}

TEST_F(PlayersShop, SlotsKeepTheirCardsWhenABattleChangesThePrices) {
  ReceiveCards("first", Now);
  Player->UpdateChestModel();
  const auto& slot = Get<UnitCardShopItem>(4);
  EXPECT_EQ(std::tuple(slot.GetCardId(), slot.GetPriceShopResourceType(), slot.GetMaxPrices(2),
                       Store.GetMaxCardAllowed()),
            std::tuple(1102, EShopResourceType::Gems, 120, 4));
  Store.ResetShopDragonCards();
  EXPECT_FALSE(Store.ExistCardToBuy(1102));
}

}  // namespace
}  // namespace KT::Model::Shop
