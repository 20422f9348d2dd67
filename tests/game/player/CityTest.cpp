#include "framework/purchase/PurchaseTypes.h"
#include "game/events/AudioEvents.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/events/ShopEvents.h"
#include "game/model/economy/CurrencyConverter.h"
#include "game/player/city/HammerModel.h"
#include "game/player/city/MapBuildings.h"
#include "game/player/city/ResourceChecker.h"
#include "game/player/city/Stats.h"
#include "tests/game/player/RecordingPrompts.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Model::User {
namespace {

using namespace Common::Events;
using Buildings::BuildingInstance;
using testing::ElementsAre;
using Type = Resource::Type;

using Purse = PracticePlayer;

TEST_F(Purse, AnnouncesEveryChange) {
  Hear<CollectGoldEvent, CollectGemsEvent, ResourcesEvent, ResourceUpdateEvent,
       Common::Services::AudioSoundEvent>();
  struct Case {
    bool IsGain;
    Type Kind;
    int Amount;
    std::vector<std::string> Events;
  };
  const Case cases[] = {{true, Type::GOLD, 5, {"CollectGoldEvent", "ResourcesEvent", "ResourceUpdateEvent"}},
                        {true, Type::GOLD, 0, {"ResourceUpdateEvent"}},
                        {true, Type::GEMS, 0, {"CollectGemsEvent", "ResourceUpdateEvent"}},
                        {true, Type::GOLD, -5, {"ResourceUpdateEvent"}},
                        {true, Type::HAMMER, 1, {"ResourcesEvent", "ResourceUpdateEvent"}},
                        {true, Type::XP, 1, {}},
                        {false, Type::GOLD, 0, {}},
                        {false, Type::GEMS, 1, {"AudioSoundEvent", "ResourcesEvent", "ResourceUpdateEvent"}},
                        {false, Type::CARD, 1, {"ResourcesEvent", "ResourceUpdateEvent"}}};
  for (const Case& c : cases) {
    c.IsGain ? void(Home().AddResources(c.Kind, c.Amount, {}))
             : Home().PayEconomicResource(c.Kind, c.Amount, {});
    EXPECT_EQ(std::exchange(Heard, {}), c.Events) << "case " << &c - cases;
  }
}

TEST_F(Purse, NeitherOverflowsNorGoesBelowNothing) {
  const auto& updates = Record<ResourceUpdateEvent>();
  Home().InitResources(Amounts::kMax - 7, 30, 0);
  EXPECT_EQ(Home().AddResources(Type::GOLD, 10, {}), 7);
  EXPECT_EQ(Home().AddResources(Type::GOLD, -10, {}), 0);
  EXPECT_EQ(Home().GetGold(), Amounts::kMax);
  EXPECT_EQ(Home().GetStats().CollectedGold, 7);
  EXPECT_TRUE(updates.back().IsCityFull);

  Home().PayEconomicResource(Type::GEMS, 50, {});
  EXPECT_EQ(Home().GetGems(), 0);
  EXPECT_EQ(Home().GetStats().SpentGems, 50);
}

TEST_F(Purse, APurchaseMakesAPayingPlayerAlsoAfterTheStatisticsWereRead) {
  LogIn(R"({"City": {"Stats": {}}})");
  ShopItemPurchaseCompletedEvent purchase;
  purchase.ResponseType = Quarrow::Purchase::PurchaseResponseType::Duplicated;
  Dispatcher.Raise(purchase);
  EXPECT_FALSE(Home().GetStats().IsPaidUser());
  purchase.ResponseType = Quarrow::Purchase::PurchaseResponseType::Complete;
  Dispatcher.Raise(purchase);
  EXPECT_EQ(Home().GetStats().PayCategory, "fish");
}

TEST_F(Purse, HammersArePaidForSoManyWinsADay) {
  Graduate();
  HammerModel& hammers = Player->GetHammers();
  for (int win = 0; win < 3; win++) EXPECT_TRUE(hammers.AddHammers(2, 3, 86400, "battle"));
  EXPECT_FALSE(hammers.AddHammers(2, 3, 86400, "battle"));
  EXPECT_FALSE(hammers.AddHammers(2, 2, 86400, "battle")) << "a limit that was lowered";
  EXPECT_EQ(std::tuple(Home().GetHammer(), hammers.GetHammersObtainedForAnimation(), Saves),
            std::tuple(6, 0, 3));
  EXPECT_TRUE(hammers.AddHammers(2, 0, 86400, "battle")) << "no limit";

  Now += 86400;
  EXPECT_TRUE(hammers.AddHammers(2, 3, 86400, "battle"));
  EXPECT_EQ(std::pair(hammers.GetMaxHammerObtained(), hammers.GetTimeStampHammerObtained()),
            std::pair(1, Now));
}

/// A city with one worker, and a map on which its first habitat stands.
class Building : public PracticePlayer, public IMapBuilding, private IMapBuildingFinder {
 protected:
  Building() {
    Home().InitWorkers(1);
    // Late enough for times not to fit into 32 bits.
    Now = 3'000'000'000;
    // A level that took time to build, and one after it that takes long.
    while (Habitat.ModelRef->BuildTime == 0 || Habitat.ModelRef->UpgradesTo->BuildTime <= 600) {
      Habitat.UpgradeToNextLevel();
    }
  }

  void StartUpgrade() {
    Habitat.UpgradeStartTS = Now;
    Home().StartWork(Habitat);
  }
  BuildingInstance& GetBuildingInstance() const override { return Habitat; }
  void FinishConstructOrUpgrade() override {
    Home().FinishWork(Habitat);
    Habitat.UpgradeStartTS = 0;
    Habitat.UpgradeToNextLevel();
  }
  IMapBuilding* FindMapBuilding(int id) const override {
    return id == Habitat.Id ? const_cast<Building*>(this) : nullptr;
  }

  BuildingInstance& Habitat = Home().GetBuildings().Habitats[0];
  ResourceChecker& Checker = Home().GetResourceChecker();
  RecordingPrompts Prompts;
  int Done = 0;
  const Action CountDone{this, [this] { Done++; }};

 private:
  Provided<IMapBuildingFinder> _map{this};
};

TEST_F(Building, AnUpgradeEndsAfterItsLastSecondAndIsFreeShortlyBefore) {
  EXPECT_EQ(Habitat.GetWorkTime(), -1);
  StartUpgrade();
  EXPECT_GT(Habitat.GetCostSpeedUpUpgrading(), 0);
  Now = Habitat.GetUpgradeEndTime() - City::GetCurrencyConversion().MaximumFreeTimeToGems();
  EXPECT_EQ(Habitat.GetCostSpeedUpUpgrading(), 0);
  Now = Habitat.GetUpgradeEndTime();
  EXPECT_FALSE(Habitat.IsUpgradeTimeFinished());
  Now++;
  EXPECT_TRUE(Habitat.IsUpgradeTimeFinished());
}

TEST_F(Building, GoldThatDoesNotFitStaysInTheHabitat) {
  Home().InitResources(Amounts::kMax - 4, 0, 0);
  Habitat.SetCurrentGold(10.75f);
  EXPECT_EQ(Habitat.Collect(), 6);
  EXPECT_EQ(std::tuple(Habitat.GetCurrentGold(), Habitat.StartProducingAmount, Habitat.StartProducingTS),
            std::tuple(6.75f, 6, Now));
  EXPECT_EQ(Habitat.GetFillFactor(Type::GEMS), 0);
}

TEST_F(Building, OneWorkerIsTakenOnce) {
  const auto& changes = Record<BuildingWorkUpdateEvent>();
  Home().InitWorkers(2);
  StartUpgrade();
  StartUpgrade();
  EXPECT_THAT(*Home().Works, ElementsAre(Habitat.Id, City::kFreeWorker));
  FinishConstructOrUpgrade();
  EXPECT_FALSE(Home().HasAnyWorkRunning());
  EXPECT_EQ(changes.size(), 2u);
}

TEST_F(Building, RemovedOnesLeaveTheirCategories) {
  Buildings::MapBuildings& buildings = Home().GetBuildings();
  const int id = Habitat.Id;
  EXPECT_TRUE(buildings.Remove(buildings.Headquarter.get()));
  EXPECT_TRUE(buildings.Remove(&Habitat));
  EXPECT_FALSE(buildings.Headquarter || buildings.Habitats.FindById(id));
  EXPECT_EQ(buildings.CityBuildings.GetCount(), buildings.GetCount());
}

TEST_F(Building, ABusyWorkerIsFreedForGemsByWayOfTheShop) {
  StartUpgrade();
  const int cost = Habitat.GetCostSpeedUpUpgrading();
  Home().InitResources(0, 0, 0);
  Checker.CheckWorkers(CountDone);
  EXPECT_EQ(Prompts.GemsCost, cost);

  Prompts.Accept();
  Prompts.AfterPurchase();
  EXPECT_EQ(Done, 0) << "the player left the shop with too few gems";
  Home().InitResources(0, cost + 1, 0);
  Prompts.AfterPurchase();
  EXPECT_EQ(std::tuple(Done, Home().GetGems(), Habitat.IsUpgrading()), std::tuple(1, 1, false));
}

TEST_F(Building, AWorkThatEndsBehindThePopupCostsNothing) {
  StartUpgrade();
  Checker.CheckWorkers(CountDone);
  FinishConstructOrUpgrade();
  const BuildingModel* level = Habitat.ModelRef;
  const int gems = Home().GetGems();
  Prompts.Accept();
  EXPECT_EQ(std::tuple(Done, Home().GetGems(), Habitat.ModelRef), std::tuple(1, gems, level));
}

TEST_F(Building, TheSpeedUpPanelFinishesNothingWithoutGems) {
  StartUpgrade();
  Home().InitResources(0, 0, 0);
  Checker.ShowSpeedUPPanel(*this);
  Prompts.Accept();
  EXPECT_TRUE(Habitat.IsUpgrading());
  EXPECT_TRUE(Prompts.AfterPurchase);
}

TEST_F(Building, WithoutAWorkNoPopupOpens) {
  Home().InitWorkers(0);
  Checker.CheckWorkers(CountDone);
  EXPECT_FALSE(Prompts.Accept || Done);
}

using Shortage = Building;

TEST_F(Shortage, MissingGoldIsBoughtForGems) {
  const auto& changes = Record<ResourcesEvent>();
  Home().InitResources(320, 100, 0);
  std::optional<bool> bought;
  Checker.NoResourcesAvailablePopup(Type::GOLD, 500, {this, [&](bool forGems) { bought = forGems; }});
  EXPECT_EQ(Prompts.Quantity, 180);
  Prompts.Accept();
  EXPECT_EQ(std::tuple(Home().GetGold(), Home().GetGems(), bought),
            std::tuple(500, 100 - Prompts.GemsCost, true));
  EXPECT_EQ(changes.back().Subcategory, "MissingGOLD");

  Home().InitResources(320, 0, 0);
  Checker.NoResourcesAvailablePopup(Type::GOLD, 500, {});
  Prompts.Accept();
  Home().InitResources(320, 1, 0);
  Prompts.AfterPurchase();
  EXPECT_EQ(Home().GetGold(), 320) << "the player left the shop with too few gems";
}

TEST_F(Shortage, MissingGemsLeadToTheShopAndOtherThingsToANotice) {
  Hear<ShopOpenedEvent, NotificationEvent>();
  Home().InitResources(0, 20, 0);
  std::optional<bool> bought;
  Checker.NoResourcesAvailablePopup(Type::GEMS, 50, {this, [&](bool forGems) { bought = forGems; }});
  Prompts.Accept();
  Prompts.AfterPurchase();
  EXPECT_EQ(std::tuple(Prompts.Quantity, bought), std::tuple(30, false));

  Checker.NoResourcesAvailablePopup(Type::CARD, 5, {});
  EXPECT_THAT(Heard, ElementsAre("ShopOpenedEvent", "NotificationEvent"));
}

}  // namespace
}  // namespace KT::Model::User
