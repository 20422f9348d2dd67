#pragma once

#include <boost/describe.hpp>
#include <memory>
#include <optional>
#include <string>

#include "framework/core/Error.h"

namespace Quarrow::Attributes {
class Attr;
class AttrDic;
}  // namespace Quarrow::Attributes

namespace Quarrow::Purchase {

enum class PurchaseState : int {
  PurchaseStarted = 0,
  /// The backend has accepted the receipt.
  ValidateSuccess = 1,
  ValidateFailed = 2,
  ValidateFailedMissingNetwork = 3,
  PurchaseFailed = 4,
  PurchaseCanceled = 5,
  /// The phone's store has been asked to finish the transaction.
  PurchaseFinished = 6,
  /// The phone's store has finished it.
  PurchaseConsumed = 7,
  AlreadyBeingPurchased = 8,
  RemovedTransaction = 9
};
BOOST_DESCRIBE_ENUM(PurchaseState, PurchaseStarted, ValidateSuccess, ValidateFailed,
                    ValidateFailedMissingNetwork, PurchaseFailed, PurchaseCanceled, PurchaseFinished,
                    PurchaseConsumed, AlreadyBeingPurchased, RemovedTransaction)

/// `Duplicated`: the order was credited before, or the product is being bought already.
enum class PurchaseResponseType : int { Error = -1, Complete = 0, Duplicated = 1 };
BOOST_DESCRIBE_ENUM(PurchaseResponseType, Error, Complete, Duplicated)

enum class LoadProductsState : int { Success = 0, Error = 1 };

struct Product {
  std::string Id;
  /// The product's title in the player's language.
  std::string Locale;
  /// In whole units of the currency.
  float Price = 0;
  std::string Currency;
  std::string FormattedPrice;
};

/// The proof of one purchase.
struct Receipt {
  std::string OrderId;
  std::string ProductId;
  PurchaseState State = PurchaseState::PurchaseStarted;
  /// What the store has signed, verbatim.
  std::string OriginalJson;
  std::string Store;
  std::string DataSignature;

  static Receipt FromAttr(const Attributes::Attr& data);
  std::shared_ptr<Attributes::AttrDic> ToAttr() const;
  /// For logs, so without the signed data and its signature.
  std::string ToString() const;

  friend bool operator==(const Receipt&, const Receipt&) = default;
};

/// What the game tells analytics about the goods that it has handed out.
struct PurchaseGameInfo {
  std::string OfferName;
  std::string SubOfferName;
  std::string ResourceName;
  int ResourceAmount = 0;
  /// May be null. The store adds its "order" to it.
  std::shared_ptr<Attributes::AttrDic> AdditionalData;
};

using ValidatePurchaseResponseDelegate = Engine::Callback<void(PurchaseResponseType)>;
using ValidatePurchaseDelegate =
    Engine::Callback<void(const Receipt&, const ValidatePurchaseResponseDelegate&)>;
/// Hands out the goods when the response is `Complete`, and tells what they were. Nothing means that nobody
/// has got them, and the order stays open.
using PurchaseCompletedDelegate =
    Engine::Callback<std::optional<PurchaseGameInfo>(const Receipt&, PurchaseResponseType)>;
using PurchaseFinishedDelegate = Engine::Callback<void(PurchaseResponseType)>;
using ProductReadyDelegate = Engine::Callback<void(const std::string& productId)>;

}  // namespace Quarrow::Purchase
