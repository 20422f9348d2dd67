#pragma once

#include "framework/purchase/IPurchaseStore.h"

namespace Quarrow::Purchase {

/// Sells the phone's store products, and has the backend validate each purchase before the goods are handed
/// out.
class IGamePurchaseStore : public IProductStore {
 public:
  /// That of the first product, once a list has arrived.
  const std::string& GetCurrency() const { return _currency; }
  void SetCurrency(std::string currency) { _currency = std::move(currency); }

  /// What a store for development offers; real stores ignore it.
  virtual void SetProductMockList(const std::vector<Product>& products) = 0;
  /// Whether the purchase has begun. `finished` is called once, when it ends.
  virtual bool Purchase(const std::string& productId, PurchaseFinishedDelegate finished) = 0;

  /// The one listener that hands out the goods. A second one throws.
  void RegisterPurchaseCompletedDelegate(PurchaseCompletedDelegate listener) {
    if (_purchaseCompleted && _purchaseCompleted != listener)
      throw Engine::InvalidOperationError("Only one delegate allowed!");
    _purchaseCompleted = std::move(listener);
  }
  void UnregisterPurchaseCompletedDelegate(const PurchaseCompletedDelegate& listener) {
    if (_purchaseCompleted == listener) _purchaseCompleted = nullptr;
  }

  /// Calls back once, as soon as the product is listed and not being bought. The request expires after
  /// `timeout` seconds, if that is above 0.
  virtual void RegisterProductReadyDelegate(const std::string& productId, ProductReadyDelegate listener,
                                            float timeout = 0) = 0;
  virtual void UnregisterProductReadyDelegate(const std::string& productId,
                                              const ProductReadyDelegate& listener) = 0;
  /// From every product.
  virtual void UnregisterProductReadyDelegate(const ProductReadyDelegate& listener) = 0;

  /// The player has paid, and the backend is about to be asked about it. Comes again with each new check.
  Engine::Event<const Receipt&> ReceiptArrived;

 protected:
  PurchaseCompletedDelegate _purchaseCompleted;

 private:
  std::string _currency;
};

}  // namespace Quarrow::Purchase
