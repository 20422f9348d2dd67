#include "framework/services/purchase/QuarrowPurchaseStore.h"

#include "engine/core/Console.h"
#include "engine/core/Enums.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/http/BackendAnswer.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/services/purchase/AndroidPurchaseStore.h"
#include "framework/services/purchase/MockPurchaseStore.h"
#include "framework/sync/ICommandQueue.h"
#include "framework/sync/StandardCommands.h"

namespace Quarrow::Purchase {

using Attributes::MakeDic;

static double GetDeviceSeconds() {
  return Utils::TimeUtils::GetTimestampDouble(Utils::TimeUtils::GetDeviceNow());
}

QuarrowPurchaseStore::QuarrowPurchaseStore(Utils::NativeCallsHandler& handler)
    : QuarrowPurchaseStore(Engine::Make<AndroidPurchaseStore>(handler)) {}

QuarrowPurchaseStore::QuarrowPurchaseStore(std::shared_ptr<IPurchaseStore> purchaseStore)
    : _purchaseStore(std::move(purchaseStore)) {
  _purchaseStore->SetValidatePurchase({this, &QuarrowPurchaseStore::QuarrowValidatePurchase});
  _purchaseStore->ProductsUpdated.Add({this, &QuarrowPurchaseStore::OnCheckProducts});
  _purchaseStore->PurchaseUpdated.Add({this, &QuarrowPurchaseStore::OnPurchaseUpdated});
}

void QuarrowPurchaseStore::Dispose() {
  _purchaseStore->ProductsUpdated.Remove({this, &QuarrowPurchaseStore::OnCheckProducts});
  _purchaseStore->PurchaseUpdated.Remove({this, &QuarrowPurchaseStore::OnPurchaseUpdated});
  CommandQueue = nullptr;
  _purchaseStore->Dispose();
}

// ---- products ----

void QuarrowPurchaseStore::SetProductMockList(const std::vector<Product>& products) {
  if (auto* mock = dynamic_cast<MockPurchaseStore*>(_purchaseStore.get())) mock->SetProductMockList(products);
}

void QuarrowPurchaseStore::OnCheckProducts(LoadProductsState state, const Base::Error& error) {
  if (const auto products = GetProductList(); products && state == LoadProductsState::Success) {
    if (!products->empty()) SetCurrency(products->front().Currency);
    _productListReceived = true;
    for (const Product& product : *products) UpdateProductReadyPetitions(product.Id);
    for (const auto& [receipt, response] : std::exchange(_postponed, {}))
      QuarrowValidatePurchase(receipt, response);
  }
  ProductsUpdated(state, error);
}

void QuarrowPurchaseStore::RegisterProductReadyDelegate(const std::string& productId,
                                                        ProductReadyDelegate listener, float timeout) {
  if (!listener) return;
  if (FindProduct(productId) && !_purchasesInProcess.contains(productId)) return listener(productId);
  const auto deadline = timeout > 0 ? std::optional(GetDeviceSeconds() + timeout) : std::nullopt;
  _productReadyPetitions[productId].push_back({std::move(listener), deadline});
}

void QuarrowPurchaseStore::UnregisterProductReadyDelegate(const std::string& productId,
                                                          const ProductReadyDelegate& listener) {
  std::erase_if(_productReadyPetitions[productId],
                [&](const ProductReadyPetition& petition) { return petition.Callback == listener; });
}

void QuarrowPurchaseStore::UnregisterProductReadyDelegate(const ProductReadyDelegate& listener) {
  for (const auto& [productId, petitions] : _productReadyPetitions)
    UnregisterProductReadyDelegate(productId, listener);
}

void QuarrowPurchaseStore::UpdateProductReadyPetitions(const std::string& productId) {
  for (const ProductReadyPetition& petition : std::exchange(_productReadyPetitions[productId], {})) {
    if (!petition.Deadline || GetDeviceSeconds() <= *petition.Deadline) petition.Callback(productId);
  }
}

// ---- a purchase ----

bool QuarrowPurchaseStore::Purchase(const std::string& productId, PurchaseFinishedDelegate finished) {
  if (_purchasesInProcess.emplace(productId, finished).second) return _purchaseStore->Purchase(productId);
  _purchaseStore->PurchaseStateChanged(PurchaseState::AlreadyBeingPurchased, productId);
  finished(PurchaseResponseType::Duplicated);
  return false;
}

void QuarrowPurchaseStore::OnPurchaseUpdated(PurchaseState state, const std::string& productId) {
  TrackPurchaseUpdated(state, productId);
  if (state == PurchaseState::PurchaseConsumed) {
    EndPurchase(productId, PurchaseResponseType::Complete);
  } else if (state == PurchaseState::PurchaseFailed || state == PurchaseState::PurchaseCanceled) {
    EndPurchase(productId, PurchaseResponseType::Error);
  }
  PurchaseUpdated(state, productId);
}

void QuarrowPurchaseStore::EndPurchase(const std::string& productId, PurchaseResponseType response) {
  if (const auto purchase = _purchasesInProcess.extract(productId)) purchase.mapped()(response);
  UpdateProductReadyPetitions(productId);
}

void QuarrowPurchaseStore::QuarrowValidatePurchase(const Receipt& receipt,
                                                   const ValidatePurchaseResponseDelegate& response) {
  if (dynamic_cast<MockPurchaseStore*>(_purchaseStore.get())) {
    HandOutGoods(receipt);
    return;
  }

  Engine::RaiseGuarded("noting a payment", ReceiptArrived, receipt);
  AskBackend(receipt, response, /*isRepeated=*/false);
}

void QuarrowPurchaseStore::AskBackend(const Receipt& receipt,
                                      const ValidatePurchaseResponseDelegate& response, bool isRepeated) {
  Network::HttpRequest request;
  if (const Login::ILoginData* login = GetLoginData())
    login->SetupHttpRequest(request, "purchase/google_play");
  const auto order =
      MakeDic({{"purchaseData", receipt.OriginalJson}, {"dataSignature", receipt.DataSignature}});
  // Plain JSON, despite the name.
  request.AddParam("order_data_base64", Attributes::JsonAttrSerializer().SerializeString(*order));
  const auto onAnswer = [this, receipt, response, isRepeated](const Network::HttpResponse& received) {
    const Network::HttpResponse& answer = Network::FromBackend(received);
    if (isRepeated && answer.HasRecoverableError()) {
      // The player knows already that it takes longer.
      _postponed.emplace_back(receipt, response);
    } else {
      OnBackendResponse(answer.GetStatusCode(), receipt, response);
    }
    // The queue repeats its packet until the backend can be reached again.
    if (CommandQueue && answer.HasRecoverableError()) {
      CommandQueue->Flush(
          ServerSync::ICommandQueue::Action(this, [this, id = receipt.OrderId] { ValidatePostponed(id); }));
    }
  };
  Engine::Require(HttpClient)->Send(std::move(request), {this, onAnswer});
}

void QuarrowPurchaseStore::ValidatePostponed(const std::string& orderId) {
  const auto order =
      std::ranges::find(_postponed, orderId, [](const auto& postponed) { return postponed.first.OrderId; });
  if (order == _postponed.end()) return;
  const auto [receipt, response] = *order;
  _postponed.erase(order);
  AskBackend(receipt, response, /*isRepeated=*/true);
}

void QuarrowPurchaseStore::OnBackendResponse(int status, const Receipt& receipt,
                                             const ValidatePurchaseResponseDelegate& response) {
  // Disposed meanwhile: the order can't be recorded, so it waits for the next run.
  if (!CommandQueue) return;
  const auto verdict = static_cast<BackendResponse>(status);
  if (status == 200 || verdict == BackendResponse::ORDER_NOTSYNC) {
    _purchaseStore->PurchaseStateChanged(PurchaseState::ValidateSuccess, receipt.ProductId);
    const std::string order = PurchaseSync(receipt, response);
    if (!HandOutGoods(receipt)) {
      // The game is restarting, or doesn't know the offer. The order mustn't be recorded without its goods.
      CommandQueue->Remove({this, [order](const ServerSync::PackedCommand& packed) {
                              return packed.Command.GetId() == order;
                            }});
      return;
    }
    // The command holds its packet back until the flush, so that it never leaves without the goods.
    CommandQueue->Flush();
    CommandQueue->Send();
  } else if (verdict == BackendResponse::ORDER_SYNCED || verdict == BackendResponse::ORDER_INVALID) {
    const auto outcome = verdict == BackendResponse::ORDER_SYNCED ? PurchaseResponseType::Duplicated
                                                                  : PurchaseResponseType::Error;
    _purchaseCompleted(receipt, outcome);
    response(outcome);
  } else {
    // The order is paid, whatever kept the answer away.
    _postponed.emplace_back(receipt, response);
    response(PurchaseResponseType::Error);
    _purchaseCompleted(receipt, PurchaseResponseType::Error);
  }
}

std::string QuarrowPurchaseStore::PurchaseSync(const Receipt& receipt,
                                               const ValidatePurchaseResponseDelegate& response) {
  // A restart drops the reply, and the next login asks again.
  _postponed.emplace_back(receipt, response);
  const auto onReply = [this, id = receipt.OrderId, response](const std::shared_ptr<Attributes::Attr>&,
                                                              const Base::Error& error) {
    if (error.HasError()) return;
    std::erase_if(_postponed, [&](const auto& order) { return order.first.OrderId == id; });
    response(PurchaseResponseType::Complete);
  };
  const ServerSync::PurchaseCommand command(receipt.OrderId, receipt.Store);
  CommandQueue->Add(command, {this, onReply});
  return command.GetId();
}

bool QuarrowPurchaseStore::HandOutGoods(const Receipt& receipt) {
  const auto info = _purchaseCompleted(receipt, PurchaseResponseType::Complete);
  if (info) TrackPurchaseStart(receipt, *info);
  return info.has_value();
}

// ---- analytics ----

void QuarrowPurchaseStore::TrackPurchaseStart(const Receipt& receipt, const PurchaseGameInfo& info) const {
  if (!TrackEvent) return;
  const auto order = MakeDic({{"transaction_id", receipt.OrderId},
                              {"product_id", receipt.ProductId},
                              {"payment_provider", receipt.Store},
                              {"offer", info.OfferName},
                              {"suboffer", info.SubOfferName},
                              {"resource_type", info.ResourceName},
                              {"resource_amount", info.ResourceAmount}});
  if (const std::optional<Product> product = FindProduct(receipt.ProductId))
    order->SetValue("amount_gross", product->Price);
  const auto data = info.AdditionalData ? info.AdditionalData : MakeDic();
  data->Set("order", order);
  TrackEvent("monetization.transaction_start", data, {});
}

void QuarrowPurchaseStore::TrackPurchaseUpdated(PurchaseState state, const std::string& productId) {
  const auto track = [&](const char* step) {
    const auto payment = MakeDic({{"uid", _purchaseSessionUID},
                                  {"step", step},
                                  {"result", Engine::GetEnumName(state)},
                                  {"product", productId}});
    TrackEvent("payment.step", MakeDic({{"payment", payment}}), {});
  };
  switch (state) {
    case PurchaseState::PurchaseStarted:
      _purchaseSessionUID = Utils::RandomUtils::GetUuid('N');
      track("1000");
      break;
    case PurchaseState::ValidateSuccess:
    case PurchaseState::PurchaseFinished:
    case PurchaseState::RemovedTransaction:
      break;
    case PurchaseState::PurchaseCanceled:
      track("1001");
      [[fallthrough]];
    default:
      track("1002");
      _purchaseSessionUID.clear();
  }
}

}  // namespace Quarrow::Purchase
