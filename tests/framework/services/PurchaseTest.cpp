#include "engine/core/Enums.h"
#include "framework/services/purchase/EmptyStores.h"
#include "framework/services/purchase/MockPurchaseStore.h"
#include "framework/services/purchase/PurchaseInstaller.h"
#include "framework/services/purchase/QuarrowPurchaseStore.h"
#include "tests/framework/services/PhoneFixture.h"

namespace Quarrow::Purchase {
namespace {

using Engine::GetEnumName;

class PurchaseTest : public PhoneFixture {
 protected:
  /// Starts the client; one that ran before is killed first, with all that it had under way.
  void Start() {
    Container.Clear();
    while (Http.CountWaiting() > 0) Http.Answer(409);
    Queue.Commands.clear();
    Wait();
    BindNeighbours();
    Dependency::Install<PurchaseInstaller>(Container);
    Follow(*Resolve<IGamePurchaseStore>(Container));
    Wait();
    Store->LoadProducts({"gems", "gold"});
    Wait();
  }
  void Follow(IGamePurchaseStore& store) {
    Store = &store;
    store.PurchaseUpdated.Add({this, [this](PurchaseState state, const std::string& id) {
                                 Heard.push_back(GetEnumName(state) + ' ' + id);
                               }});
    store.RegisterPurchaseCompletedDelegate(GetListener());
  }
  PurchaseCompletedDelegate GetListener() { return {this, &PurchaseTest::HandOut}; }
  std::optional<PurchaseGameInfo> HandOut(const Receipt& receipt, PurchaseResponseType response) {
    Heard.push_back("goods " + GetEnumName(response));
    LastOrder = receipt.OrderId;
    return PurchaseGameInfo{.OfferName = "pile", .ResourceName = "gems", .ResourceAmount = 80};
  }
  bool Buy(const std::string& id) {
    const bool hasBegun = Store->Purchase(id, {this, [this](PurchaseResponseType response) {
                                                 Heard.push_back("finished " + GetEnumName(response));
                                               }});
    Wait();
    return hasBegun;
  }
  std::vector<std::string> Take() { return std::exchange(Heard, {}); }
  std::shared_ptr<Attributes::AttrDic> GetSentOrder() const {
    return ParseDic(Http.Requests.back().GetParams()->Get<std::string>("order_data_base64"));
  }
  std::string GetSentOrderId() const {
    return ParseDic(GetSentOrder()->Get<std::string>("purchaseData"))->Get<std::string>("orderId");
  }

  IGamePurchaseStore* Store = nullptr;
  std::vector<std::string> Heard;
  std::string LastOrder;
};

TEST_F(PurchaseTest, GoesThroughTheStoreTheBackendAndTheGame) {
  Start();
  EXPECT_EQ(Store->GetCurrency(), "USD (demo)");
  Store->ReceiptArrived.Add(
      {this, [this](const Receipt& receipt) { Heard.push_back("paid " + receipt.ProductId); }});
  ASSERT_TRUE(Buy("gems"));
  EXPECT_EQ(Http.Requests.at(0).GetUrl()->GetPath(), "/purchase/google_play");
  EXPECT_THAT(GetSentOrder()->GetKeys(), ElementsAre("purchaseData", "dataSignature"));
  EXPECT_THAT(Take(), ElementsAre("PurchaseStarted gems", "paid gems"));

  Http.Answer(200);
  EXPECT_THAT(Take(), ElementsAre("ValidateSuccess gems", "goods Complete"));
  EXPECT_THAT(Queue.Describe(),
              ElementsAre(R"(purchase {"receipt":")" + LastOrder + R"(","gateway":"google_play"})"));
  EXPECT_EQ(Queue.Flushes, 1) << "without a flush this command never leaves";
  EXPECT_EQ(Queue.Sends, 1);

  Queue.Answer(0, "{}");
  Wait();
  EXPECT_THAT(Take(), ElementsAre("PurchaseFinished gems", "finished Complete", "PurchaseConsumed gems"));
  EXPECT_THAT(TakeTracked(), ElementsAre(HasSubstr(R"("step":"1000")"),
                                         HasSubstr(R"("resource_amount":80,"amount_gross":0.99)"),
                                         HasSubstr(R"("step":"1002","result":"PurchaseConsumed")")));

  Buy("gems");
  EXPECT_NE(GetSentOrderId(), LastOrder);
}

TEST_F(PurchaseTest, IsTakenUpAgainAfterAKillAtAnyStep) {
  enum Step { Sold, Validated, Recorded, Finished };
  for (const Step killedAfter : {Sold, Validated, Recorded, Finished}) {
    SCOPED_TRACE(killedAfter);
    Start();
    Buy("gems");
    const std::string order = GetSentOrderId();
    if (killedAfter >= Validated) Http.Answer(264);
    if (killedAfter == Finished) Queue.Answer(0, "{}");
    Start();
    Take();

    // The backend goes by whether the command has reached it. Before that, the goods were not saved either.
    ASSERT_EQ(Http.CountWaiting(), killedAfter == Finished ? 0 : 1);
    if (killedAfter != Finished) {
      EXPECT_EQ(GetSentOrderId(), order);
      Http.Answer(killedAfter == Recorded ? 265 : 264);
      if (killedAfter != Recorded) Queue.Answer(0, "{}");
      EXPECT_EQ(std::ranges::count(Heard, "goods Complete"), killedAfter == Recorded ? 0 : 1);
    }
    EXPECT_THAT(Engine::Store::Get().GetUnfinished(), IsEmpty());
  }
}

TEST_F(PurchaseTest, FinishesItsOwnOrderWhereTwoPlayersOfOnePhoneHavePaidForTheSame) {
  Start();
  Buy("gems");
  const std::string first = GetSentOrderId();
  // The backend keeps it for the player who has paid.
  Start();
  Http.Answer(480);
  Buy("gems");
  Http.Answer(264);
  Queue.Answer(0, "{}");
  Wait();
  Start();
  EXPECT_EQ(Http.CountWaiting(), 1);
  EXPECT_EQ(GetSentOrderId(), first);
}

TEST_F(PurchaseTest, IsValidatedAgainWhenNobodyTookTheGoods) {
  Start();
  Buy("gems");
  // The game restarts, and its shop isn't there yet.
  Store->UnregisterPurchaseCompletedDelegate(GetListener());
  Http.Answer(200);
  EXPECT_THAT(Queue.Commands, IsEmpty());
  Store->RegisterPurchaseCompletedDelegate(GetListener());
  Store->LoadProducts({"gems", "gold"});
  Wait();
  Http.Answer(264);
  EXPECT_EQ(std::ranges::count(Heard, "goods Complete"), 1);
  EXPECT_EQ(Queue.Commands.size(), 1u);
}

TEST_F(PurchaseTest, StaysOpenWhenItsValidationFails) {
  Start();
  // The second is a sign-in page, which has checked nothing.
  for (const auto& [product, status, body] : {std::tuple{"gems", 480, ""}, {"gold", 200, "<html>"}}) {
    Buy(product);
    Take();
    Http.Answer(status, body);
    EXPECT_FALSE(Buy(product));
    EXPECT_THAT(Take(), ElementsAre("goods Error", "AlreadyBeingPurchased " + std::string(product),
                                    "finished Duplicated"));
  }
  EXPECT_THAT(Engine::Store::Get().GetUnfinished(), ElementsAre("gems", "gold"));
}

TEST_F(PurchaseTest, TellsOnceThatItsValidationTakesLonger) {
  Start();
  Buy("gems");
  Take();
  for (int i = 0; i < 3; i++) {
    Http.Answer(500);
    Queue.Flushed();
  }
  EXPECT_THAT(Take(), ElementsAre("goods Error"));
  Http.Answer(264);
  EXPECT_THAT(Take(), ElementsAre("ValidateSuccess gems", "goods Complete"));
}

TEST_F(PurchaseTest, EndsWhenTheStoreDoesNotSell) {
  Start();
  EXPECT_FALSE(Buy("moon"));
  EXPECT_THAT(Take(), ElementsAre("finished Error", "PurchaseFailed moon"));
  TakeTracked();
  Engine::Store::Get().Next = Engine::Store::Outcome::Cancelled;
  Buy("gems");
  EXPECT_THAT(Take(), ElementsAre("PurchaseStarted gems", "finished Error", "PurchaseCanceled gems"));
  const std::string uid = Tracker.Events.at(0).Data->Get("payment")->AsDic()->Get<std::string>("uid");
  EXPECT_THAT(uid, SizeIs(32));
  EXPECT_THAT(TakeTracked(), ElementsAre(HasSubstr("1000"), HasSubstr(uid + R"(","step":"1001")"),
                                         HasSubstr(uid + R"(","step":"1002")")));
}

TEST_F(PurchaseTest, BlamesAFailedFinishOnTheRightProduct) {
  Start();
  Buy("gems");
  Buy("gold");
  std::filesystem::remove(GetStored("purchases"));
  Http.Answer(265);
  Take();
  Wait();
  EXPECT_THAT(Take(), ElementsAre("finished Error", "PurchaseFailed gems"));
}

TEST_F(PurchaseTest, SurvivesDamagedMessages) {
  Start();
  Store->ProductsUpdated.Add({this, [this](LoadProductsState state, const Base::Error&) {
                                Heard.push_back(state == LoadProductsState::Success ? "listed" : "failed");
                              }});
  Engine::SendNativeMessage("OnPurchaseSucceeded", "<html>");
  Engine::SendNativeMessage("OnPurchaseSucceeded", "[]");
  Engine::SendNativeMessage("OnPurchaseSucceeded", R"({"orderId": "1", "sku": "gems")");
  Engine::SendNativeMessage(
      "OnQueryInventorySucceeded",
      R"([{"sku": "a"}, 5, {"sku": "b", "priceValue": "free"}, {"sku": "c", "priceValue": 4990000}])");
  Wait();
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("Error reading data"), HasSubstr("cut off")));
  EXPECT_THAT(Take(), ElementsAre("failed", "listed"));
  EXPECT_THAT(*Store->GetProductList(), SizeIs(1));
  EXPECT_FLOAT_EQ(Store->FindProduct("c")->Price, 4.99f);
}

TEST_F(PurchaseTest, TellsWhenAProductIsReady) {
  Start();
  const auto note = [this](const char* who) {
    return ProductReadyDelegate(this, [this, who](const std::string&) { Heard.push_back(who); });
  };
  const ProductReadyDelegate withdrawn = note("withdrawn");
  Store->RegisterProductReadyDelegate("gems", note("at once"));
  Store->RegisterProductReadyDelegate("eggs", note("patient"));
  Store->RegisterProductReadyDelegate("eggs", note("impatient"), 2);
  Store->RegisterProductReadyDelegate("eggs", withdrawn);
  Store->UnregisterProductReadyDelegate(withdrawn);
  for (int i = 0; i < 2; i++) {
    Store->LoadProducts({"eggs"});
    Wait(3);
  }
  EXPECT_THAT(Take(), ElementsAre("at once", "patient"));
}

TEST_F(PurchaseTest, NeedsNoBackendWithTheStoresForDevelopment) {
  QuarrowPurchaseStore mocked(Engine::Make<MockPurchaseStore>());
  Follow(mocked);
  mocked.SetProductMockList({{.Id = "gems", .Price = 5}, {.Id = "gold", .Price = 1}, {.Id = "eggs"}});
  mocked.LoadProducts({"gems", "gold"});
  EXPECT_EQ(mocked.GetProductList()->front().Id, "gold");
  Buy("gems");
  EXPECT_THAT(Take(), ElementsAre("PurchaseStarted gems", "PurchaseFinished gems", "finished Complete",
                                  "PurchaseConsumed gems", "goods Complete"));

  EmptyGamePurchaseStore empty;
  Follow(empty);
  Buy("gems");
  EXPECT_THAT(Take(), ElementsAre("PurchaseFailed gems", "goods Error", "finished Error"));
}

TEST(ReceiptTest, KeepsItsSignedDataOutOfLogs) {
  const Receipt receipt{"order", "gems", PurchaseState::ValidateSuccess, "SIGNED", "shop", "SIGNATURE"};
  EXPECT_EQ(Receipt::FromAttr(*receipt.ToAttr()), receipt);
  EXPECT_THAT(receipt.ToString(), Not(HasSubstr("SIGN")));
}

}  // namespace
}  // namespace Quarrow::Purchase
