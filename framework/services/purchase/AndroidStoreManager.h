#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "framework/core/Error.h"

namespace Quarrow::Attributes {
class AttrDic;
}
namespace Quarrow::Utils {
class NativeCallsHandler;
}

/// The billing plugin of an Android phone: the calls into it, and its messages as typed events.
namespace Quarrow::Purchase {

struct AndroidStoreProduct {
  std::string ItemType, Sku, Type;
  /// As the store writes it.
  std::string Price;
  std::string Title, Description, CurrencyCode;
  /// In whole units, "4.99"; empty where the store gave no readable price.
  std::string PriceValue;

  static AndroidStoreProduct FromAttr(const Attributes::AttrDic& data);
  std::string ToString() const;
};

struct AndroidStoreTransaction {
  std::string ItemType, OrderId, PackageName, Sku;
  std::int64_t PurchaseTime = 0;
  int PurchaseState = 0;
  std::string DeveloperPayload, Token;
  /// What the store has signed, verbatim.
  std::string OriginalJson;
  std::string Signature;

  static AndroidStoreTransaction FromAttr(const Attributes::AttrDic& data);
  static AndroidStoreTransaction CreateFromSku(std::string sku, std::string developerPayload = {}) {
    return {.Sku = std::move(sku), .DeveloperPayload = std::move(developerPayload)};
  }
  /// For logs, so without the signed data.
  std::string ToString() const { return "[AndroidStoreTransaction: SKU = " + Sku + ']'; }
};

/// On any other platform these do nothing.
namespace AndroidStoreBinding {
void Init(bool withLogs);
void EnableHighDetailLogs(bool isEnabled);
void RequestProductData(const std::vector<std::string>& productIds);
void PurchaseProduct(const std::string& productId);
void FinishPendingTransaction(const std::string& productId);
void ForceFinishPendingTransactions();
void Unbind();
}  // namespace AndroidStoreBinding

/// Starts the plugin and listens to it. A message that can't be read is logged and raises nothing.
class AndroidStoreManager final : public Engine::Watched {
 public:
  explicit AndroidStoreManager(Utils::NativeCallsHandler& handler);

  Engine::Event<> BillingSupportedEvent;
  Engine::Event<const Base::Error&> BillingNotSupportedEvent;
  Engine::Event<const std::vector<AndroidStoreProduct>&> QueryInventorySucceededEvent;
  Engine::Event<const Base::Error&> QueryInventoryFailedEvent;
  Engine::Event<const AndroidStoreTransaction&> PurchaseSucceededEvent;
  Engine::Event<const Base::Error&> PurchaseFailedEvent;
  Engine::Event<const Base::Error&> PurchaseCancelledEvent;
  Engine::Event<const AndroidStoreTransaction&> ConsumePurchaseSucceededEvent;
  Engine::Event<const Base::Error&> ConsumePurchaseFailedEvent;

 private:
  void OnQueryInventorySucceeded(const std::string& json);
};

}  // namespace Quarrow::Purchase
