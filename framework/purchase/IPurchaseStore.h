#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "framework/core/IDisposable.h"
#include "framework/purchase/PurchaseTypes.h"

namespace Quarrow::Login {
class ILoginData;
}

namespace Quarrow::Purchase {

/// What the phone's store and the game's store both offer.
class IProductStore {
 public:
  virtual ~IProductStore() = default;

  /// No value before a list has arrived.
  virtual std::optional<std::vector<Product>> GetProductList() const = 0;
  std::optional<Product> FindProduct(const std::string& productId) const {
    for (const Product& product : GetProductList().value_or(std::vector<Product>())) {
      if (product.Id == productId) return product;
    }
    return std::nullopt;
  }
  /// Whether there is at least one.
  virtual bool HasProductsLoaded() const = 0;
  virtual void Setup(const Attributes::AttrDic& settings) = 0;
  /// The answer comes through `ProductsUpdated`.
  virtual void LoadProducts(const std::vector<std::string>& productIds) = 0;
  virtual void ForceFinishPendingTransactions() = 0;

  Engine::Event<LoadProductsState, const Base::Error&> ProductsUpdated;
  /// With the product's id.
  Engine::Event<PurchaseState, const std::string&> PurchaseUpdated;
};

/// The phone's store. Only the game's store talks to it.
class IPurchaseStore : public IProductStore, public virtual IDisposable {
 public:
  /// Whether the purchase has begun. `PurchaseUpdated` tells how it goes on.
  virtual bool Purchase(const std::string& productId) = 0;
  /// A transaction is finished only when the validator answers `Complete` or `Duplicated`.
  virtual void SetValidatePurchase(ValidatePurchaseDelegate validator) = 0;
  virtual void PurchaseStateChanged(PurchaseState state, const std::string& productId) {
    PurchaseUpdated(state, productId);
  }

  Login::ILoginData* GetLoginData() const { return _loginData; }
  void SetLoginData(Login::ILoginData* loginData) { _loginData = loginData; }

 private:
  Login::ILoginData* _loginData = nullptr;
};

}  // namespace Quarrow::Purchase
