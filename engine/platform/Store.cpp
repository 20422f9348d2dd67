#include "engine/platform/Store.h"

#include <sstream>

#include "engine/core/Data.h"
#include "engine/core/Files.h"
#include "engine/platform/Device.h"
#include "engine/platform/StandIn.h"

namespace Engine {
namespace {

/// Beside the preferences, which the client may delete.
std::filesystem::path GetFile() {
  return Folders::Get().Persistent / "purchases";
}

std::vector<std::string> Split(const std::string& text, char separator) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, separator);) parts.push_back(part);
  return parts;
}

void SetUnfinished(const std::vector<std::string>& products) {
  std::string all;
  for (const std::string& product : products) all += product + '\n';
  WriteFile(GetFile(), all, Access::OwnerOnly);
}

/// A JSON record of texts.
std::string Write(const std::vector<std::pair<std::string, std::string>>& members) {
  std::string json;
  for (const auto& [name, value] : members)
    json += (json.empty() ? "{" : ",") + QuoteJson(name) + ":" + QuoteJson(value);
  return json + "}";
}

std::string WriteTransaction(const std::string& product) {
  const std::string order = "order-" + product;
  return Write({{"itemType", "inapp"},
                {"orderId", order},
                {"packageName", Device::Get().AppId},
                {"sku", product},
                {"purchaseTime", "0"},
                {"purchaseState", "0"},
                {"developerPayload", ""},
                {"token", "token-" + product},
                {"originalJson", Write({{"orderId", order}, {"productId", product}})},
                {"signature", "unsigned"}});
}

std::string WriteProduct(const std::string& id) {
  const Store& store = Store::Get();
  const auto found = store.Products.find(id);
  const Store::Product product = found == store.Products.end() ? Store::Product{id} : found->second;
  std::ostringstream price;
  price << product.Price / 1000000 << '.' << std::to_string(100 + product.Price / 10000 % 100).substr(1);
  return Write({{"itemType", "inapp"},
                {"sku", id},
                {"type", "inapp"},
                {"price", price.str() + ' ' + store.Currency},
                {"title", product.Title},
                {"description", product.Title},
                {"currencyCode", store.Currency},
                {"priceValue", std::to_string(product.Price)}});
}

PlatformValue SetUp(const PlatformArguments&) {
  if (Store::Get().IsOpen) {
    SendNativeMessage("OnBillingSupported");
  } else {
    SendNativeMessage("OnBillingNotSupported", "The store is closed");
  }
  return {};
}

PlatformValue SendProducts(const PlatformArguments& arguments) {
  std::string list;
  for (const std::string& id : Split(Take<std::string>(arguments, 0), ','))
    list += (list.empty() ? "" : ",") + WriteProduct(id);
  SendNativeMessage("OnQueryInventorySucceeded", "[" + list + "]");
  // Products are asked for after the login, without which no purchase can be checked.
  static bool wereReported = false;
  if (!std::exchange(wereReported, true)) {
    for (const std::string& product : Store::Get().GetUnfinished())
      SendNativeMessage("OnPurchaseSucceeded", WriteTransaction(product));
  }
  return {};
}

PlatformValue Sell(const PlatformArguments& arguments) {
  const auto product = Take<std::string>(arguments, 0);
  switch (Store::Get().Next) {
    case Store::Outcome::Failed:
      SendNativeMessage("OnPurchaseFailed", "The store refused the purchase");
      break;
    case Store::Outcome::Cancelled:
      SendNativeMessage("OnPurchaseCancelled", "The player changed their mind");
      break;
    case Store::Outcome::Bought:
      std::vector<std::string> unfinished = Store::Get().GetUnfinished();
      unfinished.push_back(product);
      SetUnfinished(unfinished);
      SendNativeMessage("OnPurchaseSucceeded", WriteTransaction(product));
  }
  return {};
}

void Finish(const std::string& product) {
  std::vector<std::string> unfinished = Store::Get().GetUnfinished();
  const auto found = std::find(unfinished.begin(), unfinished.end(), product);
  if (found == unfinished.end()) {
    SendNativeMessage("OnConsumePurchaseFailed", "There is no such purchase");
    return;
  }
  unfinished.erase(found);
  SetUnfinished(unfinished);
  SendNativeMessage("OnConsumePurchaseSucceeded", WriteTransaction(product));
}

PlatformValue FinishOne(const PlatformArguments& arguments) {
  Finish(Take<std::string>(arguments, 0));
  return {};
}

PlatformValue FinishAll(const PlatformArguments&) {
  for (const std::string& product : Store::Get().GetUnfinished()) Finish(product);
  return {};
}

PlatformValue Nothing(const PlatformArguments&) {
  return {};
}

PlatformValue Schedule(const PlatformArguments& arguments) {
  Notifications::Get().Pending.push_back(
      {Take<std::int64_t>(arguments, 1), Take<std::string>(arguments, 2), Take<std::string>(arguments, 3)});
  return {};
}

PlatformValue CancelPending(const PlatformArguments&) {
  Notifications::Get().Pending.clear();
  return {};
}

PlatformValue RegisterForMessages(const PlatformArguments&) {
  Notifications::Get().IsRegistered = true;
  return {};
}

PlatformValue TellIfRegistered(std::string Notifications::*text) {
  const Notifications& notifications = Notifications::Get();
  return notifications.IsRegistered ? notifications.*text : std::string();
}

const struct StoreClasses {
  StoreClasses() {
    RegisterPlatformClass("es.quarrow.vantor.purchase.QWPurchaseStore",
                          {nullptr, StandIn::Make({{"Init", SetUp},
                                                   {"InitWithLogs", SetUp},
                                                   {"EnableHighDetailLogs", Nothing},
                                                   {"RequestProductData", SendProducts},
                                                   {"PurchaseProduct", Sell},
                                                   {"FinishPendingTransaction", FinishOne},
                                                   {"ForceFinishPendingTransactions", FinishAll},
                                                   {"Unbind", Nothing}})});
    const auto getToken = [](const auto&) { return TellIfRegistered(&Notifications::Token); };
    const auto getError = [](const auto&) {
      return Notifications::Get().Token.empty() ? TellIfRegistered(&Notifications::TokenError)
                                                : std::string();
    };
    RegisterPlatformClass("es.quarrow.engine.notification.NotificationBridge",
                          {nullptr, StandIn::Make({{"schedule", Schedule},
                                                   {"clearReceived", Nothing},
                                                   {"cancelPending", CancelPending},
                                                   {"registerForRemote", RegisterForMessages},
                                                   {"getNotificationToken", getToken},
                                                   {"getNotificationTokenError", getError}})});
  }
} classes;

}  // namespace

Store& Store::Get() {
  static Store store;
  return store;
}

std::vector<std::string> Store::GetUnfinished() const {
  return Split(ReadFile(GetFile()).value_or(""), '\n');
}

Notifications& Notifications::Get() {
  static Notifications notifications;
  return notifications;
}

}  // namespace Engine
