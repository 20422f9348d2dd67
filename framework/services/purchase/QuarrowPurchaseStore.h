#pragma once

#include <map>

#include "framework/purchase/IGamePurchaseStore.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::Network {
class IHttpClient;
}
namespace Quarrow::ServerSync {
class ICommandQueue;
}
namespace Quarrow::Utils {
class NativeCallsHandler;
}

namespace Quarrow::Purchase {

/// The store that the game talks to. A purchase takes four steps:
///
/// 1. The phone's store sells, and gives a receipt.
/// 2. The backend validates the receipt, and the game hands out the goods.
/// 3. The "purchase" command records the order, in one packet with what the game has saved meanwhile.
/// 4. The phone's store finishes the transaction.
///
/// Nothing is stored here. Until the last step the phone's store reports the receipt again at each start, and
/// the backend says whether its order was recorded. A purchase that couldn't be validated stays in process,
/// and is tried again: until the backend answers, and after a refusal with the next login's list of products.
class QuarrowPurchaseStore final : public IGamePurchaseStore,
                                   public virtual IDisposable,
                                   public Engine::Watched {
 public:
  /// The statuses with which the backend answers a validation, besides 200.
  enum class BackendResponse : int { ORDER_NOTSYNC = 264, ORDER_SYNCED = 265, ORDER_INVALID = 480 };

  /// Over the store of an Android phone.
  explicit QuarrowPurchaseStore(Utils::NativeCallsHandler& handler);
  explicit QuarrowPurchaseStore(std::shared_ptr<IPurchaseStore> purchaseStore);

  // What the installer sets.
  Network::IHttpClient* HttpClient = nullptr;
  ServerSync::ICommandQueue* CommandQueue = nullptr;
  ServerEvents::TrackEventDelegate TrackEvent;
  Login::ILoginData* GetLoginData() const { return _purchaseStore->GetLoginData(); }
  void SetLoginData(Login::ILoginData* loginData) { _purchaseStore->SetLoginData(loginData); }

  std::optional<std::vector<Product>> GetProductList() const override {
    return _purchaseStore->GetProductList();
  }
  bool HasProductsLoaded() const override { return _purchaseStore->HasProductsLoaded(); }
  bool IsProductListReceived() const { return _productListReceived; }
  void Setup(const Attributes::AttrDic& settings) override { _purchaseStore->Setup(settings); }
  void LoadProducts(const std::vector<std::string>& productIds) override {
    _purchaseStore->LoadProducts(productIds);
  }
  void ForceFinishPendingTransactions() override { _purchaseStore->ForceFinishPendingTransactions(); }
  void SetProductMockList(const std::vector<Product>& products) override;
  bool Purchase(const std::string& productId, PurchaseFinishedDelegate finished) override;

  void RegisterProductReadyDelegate(const std::string& productId, ProductReadyDelegate listener,
                                    float timeout = 0) override;
  void UnregisterProductReadyDelegate(const std::string& productId,
                                      const ProductReadyDelegate& listener) override;
  void UnregisterProductReadyDelegate(const ProductReadyDelegate& listener) override;

  void Dispose() override;

 private:
  struct ProductReadyPetition {
    ProductReadyDelegate Callback;
    /// In seconds on the device's clock.
    std::optional<double> Deadline;
  };

  void OnCheckProducts(LoadProductsState state, const Base::Error& error);
  void OnPurchaseUpdated(PurchaseState state, const std::string& productId);
  void EndPurchase(const std::string& productId, PurchaseResponseType response);
  void UpdateProductReadyPetitions(const std::string& productId);

  void QuarrowValidatePurchase(const Receipt& receipt, const ValidatePurchaseResponseDelegate& response);
  void AskBackend(const Receipt& receipt, const ValidatePurchaseResponseDelegate& response, bool isRepeated);
  void ValidatePostponed(const std::string& orderId);
  void OnBackendResponse(int status, const Receipt& receipt,
                         const ValidatePurchaseResponseDelegate& response);
  /// Gives the command's id.
  std::string PurchaseSync(const Receipt& receipt, const ValidatePurchaseResponseDelegate& response);
  /// Whether anybody took them.
  bool HandOutGoods(const Receipt& receipt);

  void TrackPurchaseStart(const Receipt& receipt, const PurchaseGameInfo& info) const;
  void TrackPurchaseUpdated(PurchaseState state, const std::string& productId);

  std::shared_ptr<IPurchaseStore> _purchaseStore;
  std::map<std::string, PurchaseFinishedDelegate> _purchasesInProcess;
  std::map<std::string, std::vector<ProductReadyPetition>> _productReadyPetitions;
  bool _productListReceived = false;
  /// Orders that aren't known to be recorded: they couldn't be checked, nobody could take their goods, or the
  /// command is still unanswered. They are validated again after the next login.
  std::vector<std::pair<Receipt, ValidatePurchaseResponseDelegate>> _postponed;
  /// Ties the analytics steps of one purchase together.
  std::string _purchaseSessionUID;
};

}  // namespace Quarrow::Purchase
