#include "game/shop/screen/ShopViewController.h"

#include "framework/attributes/JsonAttrParser.h"
#include "framework/core/TimeUtils.h"
#include "framework/services/purchase/EmptyStores.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/services/ServiceLocator.h"
#include "game/shop/InAppPurchaseManager.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

TEST_F(RunningClient, TheShopsRecyclingGridShowsALongListWithFewCells) {
  Start(Server::Progress::Trained);
  See("ZIZButton", 60);
  // Their cells fit no other item.
  auto& offers = ServiceLocator::GetUserData()->GetShopDataModel();
  for (const auto& offer : offers.FindOffersPack(OfferPackModel::TypeOfferEnum::SHOP_OFFER))
    offers.RemoveOfferPack(offer->IdOffer);
  const auto shop = Make<ShopViewController>();
  shop->ShowResourceView(TypeShop::Gems, ShopViewController::OpenSource::ShopButton, false);
  Play(1);
  auto& screen = *Get("KTShopView").Get<ShopViewPresenter>();
  const auto all = screen.GetCells();
  const int lastId = all.back()->GetId();
  Engine::Destroy(all.back()->GetObject());

  UIWrapGrid& grid = screen.GetWrapGrid();
  grid.CalculateVisibleElements();
  grid.Initialize(static_cast<int>(all.size()));
  grid.ForceRefresh(true);
  for (const bool isAtEnd : {false, true}) {
    if (isAtEnd) grid.ScrollToElement(static_cast<int>(all.size()) - 1);
    Play(0.5);
    const auto shown = shop->GetFullyVisibleDragons();
    for (const auto& [cell, item] : shown) EXPECT_EQ(cell->GetId(), item->GetId());
    EXPECT_EQ(std::ranges::count(shown, lastId, [](const auto& one) { return one.second->GetId(); }),
              isAtEnd);
  }
}

TEST_F(RunningClient, NewCardsComeAlsoWhereTheClockRunsFast) {
  namespace TimeUtils = Quarrow::Utils::TimeUtils;
  Start(Server::Progress::Veteran);
  const auto& cards = ServiceLocator::GetUserData()->GetShopDataModel().GetShopCardsModel();
  PlayUntil([&] { return cards.GetExpirationTime() > 0; });
  const std::int64_t end = cards.GetExpirationTime();
  TimeUtils::SetOffset(TimeUtils::GetOffset() + std::chrono::seconds(20));
  RunFrame(static_cast<double>(end - TimeUtils::GetTimestamp()));
  PlayUntil([&] { return cards.GetExpirationTime() > end + TimeUtils::kSecondsPerDay / 2; }, 60);
}

/// Takes every order, and says how it went when it is told to.
class PhoneStore final : public Quarrow::Purchase::EmptyGamePurchaseStore {
 public:
  bool Purchase(const std::string& productId, Quarrow::Purchase::PurchaseFinishedDelegate) override {
    Asked = productId;
    return true;
  }
  void TakeMoney(const std::string& orderId) { ReceiptArrived({.OrderId = orderId, .ProductId = Asked}); }
  void Answer(const std::string& orderId, Quarrow::Purchase::PurchaseResponseType response) {
    _purchaseCompleted({.OrderId = orderId, .ProductId = Asked}, response);
  }

  std::string Asked;
};

TEST_F(RunningClient, APaymentBringsWhatWasTappedWhenItsLineDroppedMeanwhile) {
  using Quarrow::Purchase::PurchaseResponseType;
  Start(Server::Progress::Veteran);
  See("ZIZButton", 60);
  auto& player = *ServiceLocator::GetUserData();
  auto& shop = player.GetShopDataModel();
  const auto offers = Quarrow::Attributes::JsonAttrParser().ParseString(R"({"id": "list", "offers": [
      {"id": "purse", "store_item_id": 401, "expiration_time": -1,
       "rewards": [{"type": "resource", "params": {"id": "Gems", "amount": 3}}]},
      {"id": "pouch", "store_item_id": 401, "expiration_time": -1,
       "rewards": [{"type": "resource", "params": {"id": "Gems", "amount": 50}}]}]})");
  shop.ParseOffers(*offers->AsDic());
  PhoneStore phone;
  InAppPurchaseManager manager(phone);
  const auto buy = [&](const char* offerId) {
    phone.Asked.clear();
    manager.Purchase(*shop.PrepareOfferItem(*shop.FindOfferByOfferId(offerId)));
    PlayUntil([&] { return !phone.Asked.empty(); });
  };

  const int gems = player.GetCity().GetGems();
  buy("pouch");
  phone.Answer("first", PurchaseResponseType::Error);
  buy("purse");
  phone.Answer("second", PurchaseResponseType::Complete);
  EXPECT_EQ(player.GetCity().GetGems(), gems + 3);
  phone.Answer("first", PurchaseResponseType::Complete);
  EXPECT_EQ(player.GetCity().GetGems(), gems + 53);

  // The game ends during the check, and the next run buys something else before it gets the answer.
  buy("pouch");
  phone.TakeMoney("third");
  buy("purse");
  phone.Answer("third", PurchaseResponseType::Complete);
  EXPECT_EQ(player.GetCity().GetGems(), gems + 103);
  EXPECT_TRUE(shop.OpenOrders.empty());
  manager.Uninitialize();
}

}  // namespace
}  // namespace KT
