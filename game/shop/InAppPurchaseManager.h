#pragma once

#include "framework/purchase/PurchaseTypes.h"
#include "game/utils/EngineNames.h"

namespace Quarrow::Purchase {
class IGamePurchaseStore;
}
namespace KT::BuildMap::UI {
class BaseViewPresenter;
}
namespace KT::Model::Shop::ShopItems {
class ShopItem;
}

namespace KT {

/// The game's side of a purchase with real money. It blocks the screen while the store and the backend work,
/// hands out the goods, and raises `ShopItemPurchaseCompletedEvent` however the purchase ends.
///
/// Several items may share one product, so what was tapped is saved with the player for as long as the order
/// is open: a purchase that completes later, or after a restart, still grants the right thing.
class InAppPurchaseManager final : public Watched {
 public:
  using Item = Model::Shop::ShopItems::ShopItem;

  explicit InAppPurchaseManager(Quarrow::Purchase::IGamePurchaseStore& store);
  void Uninitialize();

  void Purchase(const Item& item);
  bool ProductListReceived() const;
  /// None before the store's list has arrived.
  std::optional<Quarrow::Purchase::Product> FindProductById(const std::string& shopId) const;

 private:
  using Receipt = Quarrow::Purchase::Receipt;
  using Response = Quarrow::Purchase::PurchaseResponseType;

  std::optional<Quarrow::Purchase::PurchaseGameInfo> PurchaseCompleted(const Receipt& receipt,
                                                                       Response response);
  void OnReceiptArrived(const Receipt& receipt);
  void OnPurchaseUpdated(Quarrow::Purchase::PurchaseState state, const std::string& productId);
  void FinishPurchaseWithError(const std::shared_ptr<Item>& item, Response response);
  void HideBlockingView();

  Quarrow::Purchase::IGamePurchaseStore& _purchaseStore;
  Ref<BuildMap::UI::BaseViewPresenter> _blockingViewPresenter;
};

}  // namespace KT
