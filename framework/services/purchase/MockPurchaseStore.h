#pragma once

#include "framework/purchase/IPurchaseStore.h"

namespace Quarrow::Purchase {

/// A store for development: it offers what the game lists, and completes each purchase inside the call.
class MockPurchaseStore final : public IPurchaseStore, public Engine::Watched {
 public:
  /// How long a purchase blocks its caller: in milliseconds, despite the name.
  int DelayUntilProductTransactionSecs = 0;
  bool MakeTransationsFail = false;

  void SetProductMockList(std::vector<Product> products) { _allProducts = std::move(products); }
  bool IsPendingTransaction(const std::string& productId) const { return _pendingProductId == productId; }
  void ProductPurchaseConfirmed(const std::string& transactionIdentifier);

  std::optional<std::vector<Product>> GetProductList() const override { return _productList; }
  bool HasProductsLoaded() const override { return _productList && !_productList->empty(); }
  void Setup(const Attributes::AttrDic&) override {}
  /// The cheapest first.
  void LoadProducts(const std::vector<std::string>& productIds) override;
  bool Purchase(const std::string& productId) override;
  /// Adds it to those that are there.
  void SetValidatePurchase(ValidatePurchaseDelegate validator) override {
    _validatePurchased.Add(std::move(validator));
  }
  void ForceFinishPendingTransactions() override;
  void Dispose() override {}

 private:
  void CompletePurchase(const std::string& productId);

  std::vector<Product> _allProducts;
  std::optional<std::vector<Product>> _productList;
  std::optional<std::string> _pendingProductId;
  Engine::Event<const Receipt&, const ValidatePurchaseResponseDelegate&> _validatePurchased;
};

}  // namespace Quarrow::Purchase
