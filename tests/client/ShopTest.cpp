#include "game/shop/screen/ShopViewController.h"

#include "game/model/player/UserData.h"
#include "game/services/ServiceLocator.h"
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

}  // namespace
}  // namespace KT
