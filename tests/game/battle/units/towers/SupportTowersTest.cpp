#include "game/battle/units/towers/SupportTowers.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using SupportTowers = BattleFixture;

TEST_F(SupportTowers, AShieldBreaksAndRecharges) {
  AddTowerCard(1, "Shield", [](auto& row, auto& level) {
    row.RechargeDelay = 330;
    level.ShieldHP = 300;
    level.RechargeTime = 990;
    level.RechargeAmount = 100;
  });
  auto* shield = dynamic_cast<ShieldDefenseController*>(Build(1, 0));
  const auto armour = [&] { return Team(0).GetModel()->GetArmourCurrentHealth(); };
  // The hit that breaks it is taken whole.
  Team(0).Hit(HitOf(200));
  EXPECT_EQ(armour(), 100);
  Team(0).Hit(HitOf(150));
  EXPECT_EQ(Health(&Team(0)), 1500);
  EXPECT_FALSE(shield->HasArmour());
  Team(0).Hit(HitOf(10));
  EXPECT_EQ(Health(&Team(0)), 1490);

  const auto findRecharges = [&] {
    std::vector<int> recharges;
    for (int step = 1; step <= 45; ++step) {
      const Fix64 before = armour();
      Step();
      if (armour() > before) recharges.push_back(step);
    }
    return recharges;
  };
  EXPECT_EQ(findRecharges(), (std::vector{31, 42}));
  EXPECT_EQ(armour(), 150);
  Team(0).Hit(HitOf(10));
  EXPECT_EQ(Health(&Team(0)), 1490);
  EXPECT_EQ(findRecharges(), (std::vector{31, 42}));
  // Full, and then stunned.
  EXPECT_EQ(armour(), 300);
  Team(0).Hit(HitOf(10));
  shield->GetModel()->SetAttackSpeedSlowFactor(99);
  EXPECT_TRUE(findRecharges().empty());
}

TEST_F(SupportTowers, AWorkerNeverWinsABannerBack) {
  for (const char* stage : {"Flag1HealthPercentage", "Flag2HealthPercentage"}) SetGlobal(stage, 25);
  const Fix64 amount = Fix64(101) / 2;
  AddTowerCard(1, "Worker", [&](auto&, auto& level) {
    level.HealTime = kStep;
    level.HealAmount = amount;
  });
  auto* worker = dynamic_cast<WorkerDefenseController*>(Build(1, 0));
  int starts = 0;
  int heals = 0;
  worker->OnStart.Add({&Guard, [&] { ++starts; }});
  worker->OnHeal.Add({&Guard, [&](Fix64) { ++heals; }});
  // Stages of 375, 375 and 750.
  const std::pair<int, Fix64> repairs[] = {{1500, 0}, {1480, 19}, {1000, amount}, {740, 9}, {749, 0},
                                           {600, 50}, {375, 0},   {370, 4},       {100, 50}};
  int expectedHeals = 0;
  for (const auto& [health, repair] : repairs) {
    Team(0).GetModel()->SetCurrentHealth(health);
    Step();
    EXPECT_EQ(Health(&Team(0)) - health, repair) << health;
    if (repair > 0) ++expectedHeals;
  }
  EXPECT_EQ(heals, expectedHeals);
  EXPECT_EQ(starts, 1);
}

TEST_F(SupportTowers, ASpawnerGoesFromLaneToLane) {
  AddDragonCard(7, "Brood", [](auto&) {});
  int id = 0;
  for (const bool adjacent : {false, true}) {
    AddTowerCard(++id, adjacent ? "MeleeSpawner" : "RangedSpawner", [&](auto& row, auto& level) {
      row.DragonSpawned = "7";
      row.SpawnTime = 330;
      row.Amount = 1;
      row.AdjLane = adjacent;
      level.UnitLevel = 2;
    });
  }
  const auto countNew = [&] {
    std::vector<std::size_t> perLane;
    for (BattleLaneController* lane : Map().GetLanes()) {
      perLane.push_back(lane->GetDragons().size());
      lane->GetDragons().clear();
    }
    return perLane;
  };
  using PerLane = std::vector<std::size_t>;
  auto* tower = dynamic_cast<SpawnerDefenseController*>(Build(1, 1));
  std::vector<Fix64Vector> places;
  tower->OnSpawnEnds.Add(
      {&Guard, [&](const auto& positions) { places.assign(positions.begin(), positions.end()); }});
  Step();
  ASSERT_EQ(Lane(3).GetDragons().size(), 1);
  EXPECT_EQ(Lane(3).GetDragons()[0]->GetModel()->GetLevel(), 2);
  EXPECT_EQ(places, std::vector{Fix64Vector(1000, 350, 0)});
  for (const PerLane& expected :
       {PerLane{0, 0, 0, 1}, {0, 0, 1, 0}, {0, 1, 0, 0}, {1, 0, 0, 0}, {0, 0, 0, 1}}) {
    EXPECT_EQ(countNew(), expected);
    Step(10);
  }

  countNew();
  Build(2, 1);
  Step();
  for (const PerLane& expected : {PerLane{0, 0, 1, 2}, {0, 1, 1, 1}, {1, 1, 1, 0}, {2, 1, 0, 0}}) {
    EXPECT_EQ(countNew(), expected);
    Step(10);
  }
}

TEST_F(SupportTowers, ASpawnerWithoutAnIntervalReleasesNobody) {
  AddDragonCard(7, "Brood", [](auto&) {});
  AddTowerCard(1, "RangedSpawner", [](auto& row, auto&) {
    row.DragonSpawned = "7";
    row.Amount = 1;
  });
  Build(1, 1);
  Step(30);
  for (BattleLaneController* lane : Map().GetLanes()) EXPECT_TRUE(lane->GetDragons().empty());
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
