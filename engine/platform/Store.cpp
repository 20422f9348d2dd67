/*
 * Plays the shop and the phone's notifications behind the class names that the client calls. A
 * purchase is written to a file as an unfinished order, reported by message, and stays there until
 * the client finishes it, so one that was cut short is reported again in a later run. The client
 * sets the store up, asks for products, which also brings the leftover orders, then buys and
 * finishes. Store holds what the shop offers and how the next purchase ends; Notifications holds
 * what was scheduled and whether the client registered.
 */
#include "engine/platform/Store.h"

#include <random>

#include "engine/core/Data.h"
#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "engine/platform/Device.h"
#include "engine/platform/StandIn.h"

namespace Engine {
namespace {

/// Beside the preferences, which the client may delete.
std::filesystem::path GetFile() {
  return Folders::Get().Persistent / "purchases";
}

// An id must not hold a blank, nor either text a line break, since the file is cut at them.
struct Order {
  std::string Id;
  std::string Product;
};

/// The file has a line for each: its id, a blank and its product.
std::vector<Order> ReadUnfinished() {
  std::vector<Order> orders;
  // A missing file reads as no orders.
  for (const std::string& line : Split(ReadFile(GetFile()).value_or(""), '\n')) {
    const std::size_t blank = line.find(' ');
    // Cut at the first blank, so a product may hold more: "order-1-2 big chest" gives "order-1-2"
    // and "big chest". A line without a blank, such as an empty one, is skipped.
    if (blank != std::string::npos) orders.push_back({line.substr(0, blank), line.substr(blank + 1)});
  }
  return orders;
}

// Replaces the whole file, so a caller has to read the orders, change them and pass them back
// complete; what is left out is gone.
void SetUnfinished(const std::vector<Order>& orders) {
  std::string all;
  for (const Order& order : orders) all += order.Id + ' ' + order.Product + '\n';
  WriteFile(GetFile(), all, Access::OwnerOnly);
}

/// Different for every purchase on every phone: a backend credits an order once.
std::string MakeOrderId() {
  std::random_device random;
  return "order-" + std::to_string(random()) + '-' + std::to_string(random());
}

/// Whether the client has heard of the orders of earlier runs since it set the store up.
bool wereUnfinishedReported = false;

/// A JSON record of texts.
std::string Write(const std::vector<std::pair<std::string, std::string>>& members) {
  // The opening brace comes with the first member, so the list must not be empty.
  std::string json;
  for (const auto& [name, value] : members)
    json += (json.empty() ? "{" : ",") + QuoteJson(name) + ":" + QuoteJson(value);
  return json + "}";
}

std::string WriteTransaction(const Order& order) {
  const std::string& app = Device::Get().AppId;
  // Derived from the order's id, so an order that is reported again in a later run carries the
  // same token.
  const std::string token = "token-" + order.Id;
  // This is JSON on its own and goes into the outer record as a quoted text, so whoever reads
  // "originalJson" has to parse a second time.
  const std::string signedData = Write(
      {{"orderId", order.Id}, {"packageName", app}, {"productId", order.Product}, {"purchaseToken", token}});
  return Write({{"itemType", "inapp"},
                {"orderId", order.Id},
                {"packageName", app},
                {"sku", order.Product},
                {"purchaseTime", "0"},
                {"purchaseState", "0"},
                {"developerPayload", ""},
                {"token", token},
                {"originalJson", signedData},
                {"signature", "unsigned"}});
}

std::string WriteProduct(const std::string& id) {
  const Store& store = Store::Get();
  const auto found = store.Products.find(id);
  // An id that is not on the list still gets a record, from a product made of the id alone.
  const Store::Product product = found == store.Products.end() ? Store::Product{id} : found->second;
  std::ostringstream price;
  // The price counts millionths. For 2050000 the whole part is 2; the rest is 205 % 100 = 5, and
  // 100 + 5 without its first digit gives "05", so the text is 2.05. Adding 100 keeps the leading
  // zero. Parts below a hundredth are cut off here but stay in "priceValue".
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
  // Setting up again makes the next request for products report the leftover orders once more.
  wereUnfinishedReported = false;
  if (Store::Get().IsOpen) {
    SendNativeMessage("OnBillingSupported");
  } else {
    SendNativeMessage("OnBillingNotSupported", "The store is closed");
  }
  return {};
}

PlatformValue SendProducts(const PlatformArguments& arguments) {
  std::string list;
  for (const std::string& id : Split(Take<std::string>(arguments, 0), ',')) {
    // Empty ids are skipped, so an empty request is answered with an empty list.
    if (!id.empty()) list += (list.empty() ? "" : ",") + WriteProduct(id);
  }
  // Sent ahead of the leftover orders. These stay in the file after being reported, until Finish
  // removes them.
  SendNativeMessage("OnQueryInventorySucceeded", "[" + list + "]");
  // Products are asked for after the login, without which no purchase can be checked.
  if (!std::exchange(wereUnfinishedReported, true)) {
    for (const Order& order : ReadUnfinished())
      SendNativeMessage("OnPurchaseSucceeded", WriteTransaction(order));
  }
  return {};
}

// Store::Next decides the outcome. Neither the list of products nor IsOpen is looked at.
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
      // This case has to stay last, or in braces of its own, as a later label would jump over the
      // variable.
      std::vector<Order> unfinished = ReadUnfinished();
      unfinished.push_back({MakeOrderId(), product});
      // Written before the client is told, so an end of the program in between does not lose the
      // order.
      SetUnfinished(unfinished);
      SendNativeMessage("OnPurchaseSucceeded", WriteTransaction(unfinished.back()));
  }
  return {};
}

void Finish(const std::string& product) {
  std::vector<Order> unfinished = ReadUnfinished();
  // Confirmed names one exact order and counts for a single call: it is emptied even if no order
  // matches. When it is set, the product is ignored; without it the oldest order of the product is
  // taken, and a second one of the same product stays.
  const std::string confirmed = std::exchange(Store::Get().Confirmed, {});
  const auto found = confirmed.empty() ? std::ranges::find(unfinished, product, &Order::Product)
                                       : std::ranges::find(unfinished, confirmed, &Order::Id);
  if (found == unfinished.end()) {
    SendNativeMessage("OnConsumePurchaseFailed", "There is no such purchase");
    return;
  }
  // The record has to be written before the erasing, which ends what found points to.
  SendNativeMessage("OnConsumePurchaseSucceeded", WriteTransaction(*found));
  unfinished.erase(found);
  SetUnfinished(unfinished);
}

PlatformValue FinishOne(const PlatformArguments& arguments) {
  Finish(Take<std::string>(arguments, 0));
  return {};
}

PlatformValue FinishAll(const PlatformArguments&) {
  // The names are a list of their own, so Finish may rewrite the file meanwhile. A product bought
  // twice is in it twice, and each pass finishes one order.
  for (const std::string& product : Store::Get().GetUnfinished()) Finish(product);
  return {};
}

PlatformValue Schedule(const PlatformArguments& arguments) {
  // The first argument is not used. The others are read before anything is added, so a bad one
  // throws and leaves the list as it was.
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
  // Before the client registers, both the token and its error read as empty.
  return notifications.IsRegistered ? notifications.*text : std::string();
}

// Registers the classes while the program loads. Both ways of setting the store up lead to SetUp.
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
      // The error shows only while there is no token, so the client does not get both.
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
} storeClasses;

}  // namespace

Store& Store::Get() {
  static Store store;
  return store;
}

// Reads the file anew at each call. The oldest order comes first, and a product with several
// orders is repeated.
std::vector<std::string> Store::GetUnfinished() const {
  std::vector<std::string> products;
  for (const Order& order : ReadUnfinished()) products.push_back(order.Product);
  return products;
}

Notifications& Notifications::Get() {
  static Notifications notifications;
  return notifications;
}

}  // namespace Engine
