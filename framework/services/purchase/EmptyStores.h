/*
 * Holds two stores that sell nothing and differ in how they say so. The game-level one answers
 * inside the call, with an empty list or a failed purchase, so its callers run their usual paths.
 * The platform-level one throws instead, except from Setup and Dispose. The iPhone type implements
 * neither interface, so it can't be passed as a store.
 */
#pragma once

#include "framework/purchase/IGamePurchaseStore.h"

namespace Quarrow::Purchase {

/// Offers nothing, and every purchase fails.
class EmptyGamePurchaseStore : public IGamePurchaseStore, public Engine::Watched {
 public:
  std::optional<std::vector<Product>> GetProductList() const override { return std::vector<Product>(); }
  // True after the first load although the list is empty; the Android and mock stores need at
  // least one product for that.
  bool HasProductsLoaded() const override { return _productsLoaded; }
  void Setup(const Attributes::AttrDic&) override {}
  void SetProductMockList(const std::vector<Product>&) override {}
  void ForceFinishPendingTransactions() override {}

  void LoadProducts(const std::vector<std::string>&) override {
    ProductsUpdated(LoadProductsState::Success, {});
    _productsLoaded = true;
  }
  bool Purchase(const std::string& productId, PurchaseFinishedDelegate finished) override {
    PurchaseUpdated(PurchaseState::PurchaseFailed, productId);
    _purchaseCompleted({}, PurchaseResponseType::Error);
    finished(PurchaseResponseType::Error);
    // True even though the purchase failed: the outcome has already reached the caller through the
    // delegate.
    return true;
  }

  void RegisterProductReadyDelegate(const std::string& productId, ProductReadyDelegate listener,
                                    float = 0) override {
    // Called at once for whatever id is given, and not kept, so the unregister methods have
    // nothing to remove.
    listener(productId);
  }
  void UnregisterProductReadyDelegate(const std::string&, const ProductReadyDelegate&) override {}
  void UnregisterProductReadyDelegate(const ProductReadyDelegate&) override {}

 private:
  bool _productsLoaded = false;
};

/// For a platform without a store: whatever would need one throws.
class EmptyPurchaseStore : public IPurchaseStore, public Engine::Watched {
 public:
  std::optional<std::vector<Product>> GetProductList() const override { Refuse(); }
  bool HasProductsLoaded() const override { Refuse(); }
  void Setup(const Attributes::AttrDic&) override {}
  void LoadProducts(const std::vector<std::string>&) override { Refuse(); }
  bool Purchase(const std::string&) override { Refuse(); }
  void SetValidatePurchase(ValidatePurchaseDelegate) override { Refuse(); }
  void ForceFinishPendingTransactions() override { Refuse(); }
  void PurchaseStateChanged(PurchaseState, const std::string&) override { Refuse(); }
  void Dispose() override {}

 private:
  // Being noreturn, it lets the methods with a result end without a return statement.
  [[noreturn]] static void Refuse() { throw Engine::NotImplementedError("This platform has no store"); }
};

/// The client sells nothing on an iPhone.
class IosPurchaseStore final {};

}  // namespace Quarrow::Purchase
