/*
 * Plays through a purchase on the caller's thread, without a platform store. LoadProducts narrows
 * the mock list to the requested ids, and Purchase goes from started to consumed or failed before
 * it returns. The pending id links the methods: it blocks a second purchase, and a listener that
 * clears it during the started update ends the purchase itself.
 */
#include "framework/services/purchase/MockPurchaseStore.h"

#include <thread>

namespace Quarrow::Purchase {

void MockPurchaseStore::LoadProducts(const std::vector<std::string>& productIds) {
  _productList = _allProducts;
  std::erase_if(*_productList,
                [&](const Product& product) { return std::ranges::count(productIds, product.Id) == 0; });
  // Stable, so products of equal price keep the order of the mock list.
  std::ranges::stable_sort(*_productList, {}, &Product::Price);
  ProductsUpdated(LoadProductsState::Success, {});
}

bool MockPurchaseStore::Purchase(const std::string& productId) {
  if (_pendingProductId) return false;
  if (!FindProduct(productId)) {
    PurchaseUpdated(PurchaseState::PurchaseFailed, productId);
    return false;
  }
  _pendingProductId = productId;
  PurchaseUpdated(PurchaseState::PurchaseStarted, productId);
  if (_pendingProductId) CompletePurchase(productId);  // unless a listener has ended it
  return true;
}

void MockPurchaseStore::CompletePurchase(const std::string& productId) {
  // Shared by all mock stores in the process; a failed purchase uses up no number.
  static int nextOrderId = 1;
  std::this_thread::sleep_for(std::chrono::milliseconds(DelayUntilProductTransactionSecs));
  if (MakeTransationsFail) {
    PurchaseUpdated(PurchaseState::PurchaseFailed, productId);
  } else {
    PurchaseUpdated(PurchaseState::PurchaseFinished, productId);
    PurchaseUpdated(PurchaseState::PurchaseConsumed, productId);
    _validatePurchased(
        {.OrderId = std::to_string(nextOrderId++), .ProductId = productId, .Store = "MockPurchase"}, {});
  }
  // Cleared last, so a listener that calls Purchase during the updates above gets false.
  _pendingProductId.reset();
}

void MockPurchaseStore::ForceFinishPendingTransactions() {
  // The id is taken out before the update, so a listener can start a new purchase at once.
  if (const auto pending = std::exchange(_pendingProductId, {}))
    PurchaseUpdated(PurchaseState::PurchaseCanceled, *pending);
}

void MockPurchaseStore::ProductPurchaseConfirmed(const std::string& transactionIdentifier) {
  if (!std::exchange(_pendingProductId, {})) return;
  PurchaseUpdated(PurchaseState::PurchaseFinished, transactionIdentifier);
  PurchaseUpdated(PurchaseState::PurchaseConsumed, transactionIdentifier);
}

}  // namespace Quarrow::Purchase
