/*
 * Turns the billing plugin's events into product and purchase updates for the game. Once the
 * plugin reports that it can sell, LoadProducts asks for products, and the reply fills the list on
 * offer. A successful purchase goes to the validator as a receipt, and the answer decides whether
 * the transaction is finished. The plugin's reply to that finish is then reported as consumed or
 * failed.
 */
#include "framework/services/purchase/AndroidPurchaseStore.h"

#include "engine/platform/Platform.h"
#include "engine/platform/Store.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/text/NumberText.h"

namespace Quarrow::Purchase {

using Base::Error;

std::shared_ptr<Attributes::AttrDic> PlatformPuchaseSettings::GetDebugSettings() {
  return Attributes::MakeDic({{AndroidUseDetailedLogKey, true}});
}

void PlatformPuchaseSettings::SetBoolSetting(const Attributes::AttrDic& settings, std::string_view key,
                                             const Engine::Callback<void(bool)>& setter) {
  if (settings.ContainsKey(key)) setter(settings.Get<bool>(key));
}

AndroidPurchaseStore::AndroidPurchaseStore(Utils::NativeCallsHandler& handler) {
  if (Engine::GetPlatform() != Engine::Platform::Android)
    throw Engine::NotImplementedError("AndroidPurchaseStore only works on Android");
  _storeManager = Engine::Make<AndroidStoreManager>(handler);
  AndroidStoreManager& plugin = *_storeManager;
  const auto endsAs = [this](PurchaseState state) {
    // The name is copied when the event comes, since a listener may call Purchase from inside the
    // update and so overwrite _productId.
    return Engine::Callback<void(const Error&)>(
        this, [this, state](const Error&) { PurchaseUpdated(state, std::string(_productId)); });
  };
  plugin.BillingSupportedEvent.Add({this, [this] { _isInitialized = true; }});
  plugin.QueryInventorySucceededEvent.Add({this, &AndroidPurchaseStore::ProductListReceived});
  plugin.QueryInventoryFailedEvent.Add(
      {this, [this](const Error& error) { ProductsUpdated(LoadProductsState::Error, error); }});
  plugin.PurchaseSucceededEvent.Add({this, &AndroidPurchaseStore::PurchaseSucceeded});
  plugin.PurchaseFailedEvent.Add(endsAs(PurchaseState::PurchaseFailed));
  plugin.PurchaseCancelledEvent.Add(endsAs(PurchaseState::PurchaseCanceled));
  plugin.ConsumePurchaseSucceededEvent.Add({this, &AndroidPurchaseStore::ConsumeSucceeded});
  plugin.ConsumePurchaseFailedEvent.Add({this, &AndroidPurchaseStore::ConsumeFailed});
}

void AndroidPurchaseStore::Dispose() {
  _storeManager->MarkGone();  // it hears no more messages, and may be raising one now
  AndroidStoreBinding::Unbind();
}

void AndroidPurchaseStore::Setup(const Attributes::AttrDic& settings) {
  using namespace PlatformPuchaseSettings;
  SetBoolSetting(settings, AndroidUseDetailedLogKey, AndroidStoreBinding::EnableHighDetailLogs);
}

void AndroidPurchaseStore::SetValidatePurchase(ValidatePurchaseDelegate validator) {
  // An empty validator is accepted at any time and clears the old one, which is how to make room
  // for another.
  if (validator && _validatePurchase) throw Engine::InvalidOperationError("only one callback allowed!");
  _validatePurchase = std::move(validator);
}

void AndroidPurchaseStore::LoadProducts(const std::vector<std::string>& productIds) {
  // A call that comes too early raises no update, so the caller has to ask again once billing is
  // ready.
  if (_isInitialized) AndroidStoreBinding::RequestProductData(productIds);
}

void AndroidPurchaseStore::ProductListReceived(const std::vector<AndroidStoreProduct>& products) {
  // Each reply starts from an empty list, so products of an earlier load do not linger.
  _products.emplace();
  Error error;
  for (const AndroidStoreProduct& product : products) {
    if (const std::optional<double> price = Utils::NumberText::ParseDecimal(product.PriceValue)) {
      _products->push_back(
          {product.Sku, product.Title, static_cast<float>(*price), product.CurrencyCode, product.Price});
    } else if (!error.HasError()) {
      error = Error("The product \"" + product.Sku + "\" has no readable price");
    }
  }
  // Products without a readable price are left out, and only the first of them is named in the
  // error. The others are still offered, so one reply can raise the error update and then the
  // success.
  if (error.HasError()) ProductsUpdated(LoadProductsState::Error, error);
  ProductsUpdated(LoadProductsState::Success, {});
}

bool AndroidPurchaseStore::Purchase(const std::string& productId) {
  _productId = productId;
  const bool isListed = FindProduct(productId).has_value();
  if (isListed) AndroidStoreBinding::PurchaseProduct(productId);
  PurchaseUpdated(isListed ? PurchaseState::PurchaseStarted : PurchaseState::PurchaseFailed, productId);
  return isListed;
}

void AndroidPurchaseStore::PurchaseSucceeded(const AndroidStoreTransaction& transaction) {
  const Receipt receipt{.OrderId = transaction.OrderId,
                        .ProductId = transaction.Sku,
                        .State = PurchaseState::ValidateSuccess,
                        .OriginalJson = transaction.OriginalJson,
                        .Store = StoreName,
                        .DataSignature = transaction.Signature};
  // The ids are captured by value because the validator may answer after the transaction object is
  // gone.
  const auto finish = [this, productId = transaction.Sku,
                       orderId = transaction.OrderId](PurchaseResponseType response) {
    // Any answer but an error finishes the transaction; after an error it stays open with the
    // plugin.
    if (response != PurchaseResponseType::Error) Finish(productId, orderId);
  };
  _validatePurchase(receipt, {this, finish});
}

void AndroidPurchaseStore::Finish(const std::string& productId, const std::string& orderId) {
  // Queued before the plugin is called, so that its reply finds the entry.
  _finishing.push_back(productId);
  Engine::Store::Get().Confirmed = orderId;
  AndroidStoreBinding::FinishPendingTransaction(productId);
  PurchaseUpdated(PurchaseState::PurchaseFinished, productId);
}

void AndroidPurchaseStore::ConsumeSucceeded(const AndroidStoreTransaction& transaction) {
  // Erases one occurrence only, as the same product can be waiting twice. A product that is not
  // queued is still reported as consumed.
  if (const auto asked = std::ranges::find(_finishing, transaction.Sku); asked != _finishing.end())
    _finishing.erase(asked);
  PurchaseUpdated(PurchaseState::PurchaseConsumed, transaction.Sku);
}

void AndroidPurchaseStore::ConsumeFailed(const Error&) {
  // With coins and gems queued, a failure is charged to coins; if coins was consumed before, to
  // gems. With nothing queued, it falls to the last purchase.
  const std::string productId = _finishing.empty() ? _productId : _finishing.front();
  if (!_finishing.empty()) _finishing.pop_front();
  PurchaseUpdated(PurchaseState::PurchaseFailed, productId);
}

}  // namespace Quarrow::Purchase
