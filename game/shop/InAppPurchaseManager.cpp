#include "game/shop/InAppPurchaseManager.h"

#include "framework/purchase/IGamePurchaseStore.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/BackendGameStateProvider.h"
#include "game/shop/ShopSupport.h"
#include "game/ui/presenters/SmallPresenters.h"
#include "game/ui/views/Views.h"
#include "game/utils/texts/Localize.h"

namespace KT {
namespace {

using Quarrow::Purchase::PurchaseGameInfo;
using Quarrow::Purchase::PurchaseResponseType;
using Quarrow::Purchase::PurchaseState;

constexpr char kBlockingViewPrefabFilePath[] = "BuildMap/GUI/Common/KTBlockingView";

/// The local player, also while another one's island is visited.
Model::User::UserData& GetBuyer() {
  return ServiceLocator::GetGameStateManager()->GetUserData();
}

std::shared_ptr<ShopItem> FindBoughtItem(const std::string& productId) {
  // What isn't sold for money has an empty product id too.
  if (productId.empty()) return nullptr;
  auto& shop = GetBuyer().GetShopDataModel();
  const auto pending = shop.FindItem(shop.PendingItem);
  return pending && pending->GetShopId() == productId ? pending : shop.FindItemByShopId(productId);
}

std::shared_ptr<ShopItem> FindBoughtItem(const Quarrow::Purchase::Receipt& receipt) {
  auto& shop = GetBuyer().GetShopDataModel();
  const auto order = shop.OpenOrders.find(receipt.OrderId);
  const auto item = order == shop.OpenOrders.end() ? nullptr : shop.FindItem(order->second);
  return item ? item : FindBoughtItem(receipt.ProductId);
}

/// The store may be asking for the money for something else by now.
void RemovePersistentShopItem(const std::shared_ptr<ShopItem>& item) {
  auto& shop = GetBuyer().GetShopDataModel();
  if (!item || shop.FindItem(shop.PendingItem) == item) shop.SetShopPendingItemId(0);
  GetBuyer().SaveState();
}

void NotifyOfFailure(PurchaseResponseType response) {
  Notify(response == PurchaseResponseType::Duplicated
             ? LocalizeOr("HUD_IAP_DUPLICATED_ERROR",
                          "We are still validating the previous purchase, please wait")
             : LocalizeOr("HUD_IAP_ERROR", "Can't connect to the store, Try again"));
}

void AnnounceEnd(std::shared_ptr<ShopItem> item, const Quarrow::Purchase::Receipt& receipt,
                 PurchaseResponseType response) {
  Events::ShopItemPurchaseCompletedEvent event;
  event.ShopItem = std::move(item);
  event.Receipt = std::make_shared<Quarrow::Purchase::Receipt>(receipt);
  event.ResponseType = response;
  Raise(event);
}

PurchaseGameInfo GetPurchaseGameInfo(const ShopItem& item) {
  PurchaseGameInfo info;
  const auto* row = GetBuyer().GetGameDataRef().GetShopData().GetShopItemById(item.GetId());
  if (row && !row->AnalyticsCategory.empty()) {
    info.OfferName = row->AnalyticsCategory;
    info.SubOfferName = row->AnalyticsSubCategory;
  } else {
    info.OfferName = item.GetDescription();
  }
  info.ResourceName = item.GetAnalyticsResourceType();
  info.ResourceAmount = item.GetAnalyticsQuantity();
  return info;
}

}  // namespace

InAppPurchaseManager::InAppPurchaseManager(Quarrow::Purchase::IGamePurchaseStore& store)
    : _purchaseStore(store) {
  store.RegisterPurchaseCompletedDelegate({this, &InAppPurchaseManager::PurchaseCompleted});
  store.PurchaseUpdated.Add({this, &InAppPurchaseManager::OnPurchaseUpdated});
  store.ReceiptArrived.Add({this, &InAppPurchaseManager::OnReceiptArrived});
}

void InAppPurchaseManager::Uninitialize() {
  _purchaseStore.UnregisterPurchaseCompletedDelegate({this, &InAppPurchaseManager::PurchaseCompleted});
  _purchaseStore.PurchaseUpdated.Remove({this, &InAppPurchaseManager::OnPurchaseUpdated});
  _purchaseStore.ReceiptArrived.Remove({this, &InAppPurchaseManager::OnReceiptArrived});
}

bool InAppPurchaseManager::ProductListReceived() const {
  return _purchaseStore.HasProductsLoaded();
}

std::optional<Quarrow::Purchase::Product> InAppPurchaseManager::FindProductById(
    const std::string& shopId) const {
  return ProductListReceived() ? _purchaseStore.FindProduct(shopId) : std::nullopt;
}

void InAppPurchaseManager::Purchase(const Item& item) {
  if (!_blockingViewPresenter) {
    _blockingViewPresenter = &Views::GetPresenter<BuildMap::UI::Common::Presenters::BlockingViewPresenter>(
        Views::Create(kBlockingViewPrefabFilePath));
    _blockingViewPresenter->ShowWithoutTransition();
  }
  auto& shop = GetBuyer().GetShopDataModel();
  shop.PendingItem = shop.Describe(item);
  GetBuyer().SaveState(
      {this, [this, productId = item.GetShopId()] { _purchaseStore.Purchase(productId, {}); }});
}

/// While this order is checked, the player may begin another purchase, also after a restart.
void InAppPurchaseManager::OnReceiptArrived(const Receipt& receipt) {
  auto& shop = GetBuyer().GetShopDataModel();
  const auto pending = shop.FindItem(shop.PendingItem);
  if (pending && pending->GetShopId() == receipt.ProductId)
    shop.OpenOrders.emplace(receipt.OrderId, shop.PendingItem);
}

void InAppPurchaseManager::OnPurchaseUpdated(PurchaseState state, const std::string& productId) {
  const auto fail = [&](Response response) {
    // A failure may name no product, and the screen that began the purchase is still waiting for its end.
    auto& shop = GetBuyer().GetShopDataModel();
    FinishPurchaseWithError(productId.empty() ? shop.FindItem(shop.PendingItem) : FindBoughtItem(productId),
                            response);
  };
  switch (state) {
    case PurchaseState::ValidateFailed:
    case PurchaseState::ValidateFailedMissingNetwork:
    case PurchaseState::PurchaseFailed:
    case PurchaseState::PurchaseCanceled:
      return fail(Response::Error);
    case PurchaseState::AlreadyBeingPurchased:
      return fail(Response::Duplicated);
    default:
      return;
  }
}

void InAppPurchaseManager::FinishPurchaseWithError(const std::shared_ptr<Item>& item, Response response) {
  HideBlockingView();
  NotifyOfFailure(response);
  RemovePersistentShopItem(item);
  if (item) AnnounceEnd(item, {}, response);
}

std::optional<PurchaseGameInfo> InAppPurchaseManager::PurchaseCompleted(const Receipt& receipt,
                                                                        Response response) {
  const auto item = FindBoughtItem(receipt);
  auto& openOrders = GetBuyer().GetShopDataModel().OpenOrders;
  if (item) openOrders[receipt.OrderId] = Model::Shop::ShopModel::Describe(*item);
  if (response != Response::Complete) {
    // One that couldn't be checked comes again.
    if (response == Response::Duplicated) openOrders.erase(receipt.OrderId);
    // It is paid, and whoever is asked to try again pays once more.
    FinishPurchaseWithError(item, Response::Duplicated);
    return std::nullopt;
  }
  HideBlockingView();
  if (!item || !item->Consume(receipt)) {
    // The player has got nothing. To save now would send the order off without its goods.
    NotifyOfFailure(Response::Error);
    if (item) AnnounceEnd(item, receipt, Response::Error);
    return std::nullopt;
  }
  // The store confirms the order right after this call: the goods have to travel in the same packet, whatever
  // becomes of the screens that listen.
  openOrders.erase(receipt.OrderId);
  RemovePersistentShopItem(item);
  AnnounceEnd(item, receipt, response);
  return GetPurchaseGameInfo(*item);
}

void InAppPurchaseManager::HideBlockingView() {
  BaseViewPresenter* view = std::exchange(_blockingViewPresenter, nullptr).Get();
  if (view) view->Hide({view, [view] { Engine::Destroy(view->GetObject()); }});
}

}  // namespace KT
