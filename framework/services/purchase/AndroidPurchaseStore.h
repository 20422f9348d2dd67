#pragma once

#include <deque>

#include "framework/purchase/IPurchaseStore.h"
#include "framework/services/purchase/AndroidStoreManager.h"

namespace Quarrow::Purchase {

/// What a platform store's `Setup` reads.
namespace PlatformPuchaseSettings {
inline constexpr const char* AndroidUseDetailedLogKey = "AndroidUseDetailedLogKey";

std::shared_ptr<Attributes::AttrDic> GetDebugSettings();
/// Calls `setter` only where the settings hold the key.
void SetBoolSetting(const Attributes::AttrDic& settings, std::string_view key,
                    const Engine::Callback<void(bool)>& setter);
}  // namespace PlatformPuchaseSettings

/// Sells through the billing plugin. A transaction that is never finished stays with the plugin, which
/// reports it again in a later run.
class AndroidPurchaseStore final : public IPurchaseStore, public Engine::Watched {
 public:
  static constexpr const char* StoreName = "google_play";

  /// Throws on any other platform.
  explicit AndroidPurchaseStore(Utils::NativeCallsHandler& handler);

  std::optional<std::vector<Product>> GetProductList() const override { return _products; }
  bool HasProductsLoaded() const override { return _products && !_products->empty(); }
  void Setup(const Attributes::AttrDic& settings) override;
  /// Ignored until the plugin has said that it can sell.
  void LoadProducts(const std::vector<std::string>& productIds) override;
  bool Purchase(const std::string& productId) override;
  /// Throws while another one is set.
  void SetValidatePurchase(ValidatePurchaseDelegate validator) override;
  void ForceFinishPendingTransactions() override { AndroidStoreBinding::ForceFinishPendingTransactions(); }
  void Dispose() override;

 private:
  void ProductListReceived(const std::vector<AndroidStoreProduct>& products);
  void PurchaseSucceeded(const AndroidStoreTransaction& transaction);
  void Finish(const std::string& productId, const std::string& orderId);
  void ConsumeSucceeded(const AndroidStoreTransaction& transaction);
  void ConsumeFailed(const Base::Error&);

  std::shared_ptr<AndroidStoreManager> _storeManager;
  bool _isInitialized = false;
  std::optional<std::vector<Product>> _products;
  ValidatePurchaseDelegate _validatePurchase;
  // The plugin's failures name no product. They belong to the last purchase, or to the oldest transaction
  // that it was asked to finish.
  std::string _productId;
  std::deque<std::string> _finishing;
};

}  // namespace Quarrow::Purchase
