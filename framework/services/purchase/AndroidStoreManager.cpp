/*
 * Carries calls into the platform's billing class and turns the text messages that come back into
 * typed events. The binding functions go through one helper, which does nothing off Android. In
 * the other direction, the manager registers a listener for each message name: failures pass their
 * text on as an error, while inventory, purchase and consume successes are parsed from JSON. The
 * listeners are registered before the plugin is started, so a message sent during the start finds
 * its listener.
 */
#include "framework/services/purchase/AndroidStoreManager.h"

#include "engine/platform/Platform.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/core/Log.h"
#include "framework/core/platform/NativeCallsHandler.h"
#include "framework/core/text/NumberText.h"
#include "framework/core/text/StringUtils.h"
#include "framework/services/WholeJson.h"

namespace Quarrow::Purchase {
namespace {

using Attributes::Attr;
using Attributes::AttrDic;
using Listener = Utils::NativeCallsHandler::ArgumentListener;

void CallPlugin(std::string_view method, const Engine::PlatformArguments& arguments = {}) {
  if (Engine::GetPlatform() != Engine::Platform::Android) return;
  Engine::GetPlatformClass("es.quarrow.vantor.purchase.QWPurchaseStore").Call(method, arguments);
}

/// Null for a text that is no JSON, or only the beginning of one.
std::shared_ptr<Attr> Parse(const std::string& json) {
  // An empty message gives the invalid value and is not logged as damage. Only a FormatError is
  // caught; another exception would reach the caller.
  try {
    return json.empty() ? Attr::Invalid() : Attributes::ParseWholeJson(json);
  } catch (const Engine::FormatError& damage) {
    LOG_E("Purchase", std::string("A message of the store was dropped: ") + damage.what());
    return nullptr;
  }
}

std::string ToWholeUnits(const std::string& millionths) {
  const std::optional<double> price = Utils::NumberText::ParseDecimal(millionths);
  // The price arrives in millionths, so 4990000 becomes 4.99. Text that is no number gives an
  // empty string, which keeps the product and leaves the decision to the receiver.
  return price ? Utils::ToText(static_cast<float>(*price / 1e6)) : std::string();
}

}  // namespace

AndroidStoreProduct AndroidStoreProduct::FromAttr(const AttrDic& data) {
  const auto text = [&data](const char* key) { return data.Get<std::string>(key); };
  // Designated initializers must follow the order of the fields in the struct, so moving a field
  // there means moving it here.
  return {.ItemType = text("itemType"),
          .Sku = text("sku"),
          .Type = text("type"),
          .Price = text("price"),
          .Title = text("title"),
          .Description = text("description"),
          .CurrencyCode = text("currencyCode"),
          .PriceValue = ToWholeUnits(text("priceValue"))};
}

std::string AndroidStoreProduct::ToString() const {
  // The type shown is ItemType; the separate Type field is not printed.
  return Utils::Format(
      "[AndroidStoreProduct: type = {0}, SKU = {1}, title = {2}, price = {3}, description = {4}, "
      "priceValue={5}, currency={6}]",
      ItemType, Sku, Title, Price, Description, PriceValue, CurrencyCode);
}

AndroidStoreTransaction AndroidStoreTransaction::FromAttr(const AttrDic& data) {
  const auto text = [&data](const char* key) { return data.Get<std::string>(key); };
  // The signed JSON is kept as text, because parsing and writing it again could change its bytes
  // and break the match with the signature.
  return {.ItemType = text("itemType"),
          .OrderId = text("orderId"),
          .PackageName = text("packageName"),
          .Sku = text("sku"),
          .PurchaseTime = data.Get<std::int64_t>("purchaseTime"),
          .PurchaseState = data.Get<int>("purchaseState"),
          .DeveloperPayload = text("developerPayload"),
          .Token = text("token"),
          .OriginalJson = text("originalJson"),
          .Signature = text("signature")};
}

void AndroidStoreBinding::Init(bool withLogs) {
  CallPlugin(withLogs ? "InitWithLogs" : "Init");
}
void AndroidStoreBinding::EnableHighDetailLogs(bool isEnabled) {
  CallPlugin("EnableHighDetailLogs", {isEnabled});
}
void AndroidStoreBinding::RequestProductData(const std::vector<std::string>& productIds) {
  // The ids travel as one argument: coins and gems go as "coins,gems".
  CallPlugin("RequestProductData", {Utils::StringUtils::Join(productIds, ",")});
}
void AndroidStoreBinding::PurchaseProduct(const std::string& productId) {
  CallPlugin("PurchaseProduct", {productId});
}
void AndroidStoreBinding::FinishPendingTransaction(const std::string& productId) {
  CallPlugin("FinishPendingTransaction", {productId});
}
void AndroidStoreBinding::ForceFinishPendingTransactions() {
  CallPlugin("ForceFinishPendingTransactions");
}
void AndroidStoreBinding::Unbind() {
  CallPlugin("Unbind");
}

AndroidStoreManager::AndroidStoreManager(Utils::NativeCallsHandler& handler) {
  const auto asError = [this](Engine::Event<const Base::Error&>& event) {
    // The event is captured by reference, which holds because it is a member of the manager that
    // the listener is tied to.
    return Listener(this, [&event](const std::string& text) { event(Base::Error(text)); });
  };
  const auto asTransaction = [this](Engine::Event<const AndroidStoreTransaction&>& event) {
    return Listener(this, [&event](const std::string& json) {
      const std::shared_ptr<Attr> data = Parse(json);
      // Valid JSON that is not a dictionary raises nothing and leaves no log line here.
      if (data && data->IsDic()) event(AndroidStoreTransaction::FromAttr(*data->AsDic()));
    });
  };
  handler.RegisterListener("OnBillingNotSupported", asError(BillingNotSupportedEvent));
  handler.RegisterListener("OnBillingSupported",
                           Listener(this, [this](const std::string&) { BillingSupportedEvent(); }));
  handler.RegisterListener("OnQueryInventoryFailed", asError(QueryInventoryFailedEvent));
  handler.RegisterListener("OnQueryInventorySucceeded",
                           Listener(this, &AndroidStoreManager::OnQueryInventorySucceeded));
  handler.RegisterListener("OnPurchaseFailed", asError(PurchaseFailedEvent));
  handler.RegisterListener("OnPurchaseSucceeded", asTransaction(PurchaseSucceededEvent));
  handler.RegisterListener("OnPurchaseCancelled", asError(PurchaseCancelledEvent));
  handler.RegisterListener("OnConsumePurchaseFailed", asError(ConsumePurchaseFailedEvent));
  handler.RegisterListener("OnConsumePurchaseSucceeded", asTransaction(ConsumePurchaseSucceededEvent));
  AndroidStoreBinding::Init(false);
}

void AndroidStoreManager::OnQueryInventorySucceeded(const std::string& json) {
  const std::shared_ptr<Attr> data = Parse(json);
  // Damaged JSON raises no event, so AndroidPurchaseStore sends no product update for that reply.
  if (!data) return;
  std::vector<AndroidStoreProduct> products;
  if (data->IsList()) {
    for (const auto& product : data->AsList()->GetElements()) {
      if (product && product->IsDic()) products.push_back(AndroidStoreProduct::FromAttr(*product->AsDic()));
    }
  }
  // A message that was read but is not a list still raises the event, with no products. Elements
  // that are not dictionaries are skipped.
  QueryInventorySucceededEvent(products);
}

}  // namespace Quarrow::Purchase
