#include "game/battle/units/dragons/DeathBehaviours.h"

#include "game/battle/units/dragons/HinderingBehaviours.h"
#include "game/battle/units/projectiles/ProjectileController.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using Death = BattleFixture;

TEST_F(Death, ADeadRunnerExplodesAheadUnlessTheCastleIsNear) {
  AddDragonCard(1, "SpecialDeathAnimation", [](auto& row) {
    row.Distance1 = 100;
    row.Time1 = 330;
    row.HitSegment = 60;
  });
  BattleDragonController* runner = Deploy(1, 0, 0, 4);
  BattleDragonController* atCastle = Deploy(1, 0, 1, 9);
  atCastle->GetModel()->SetPosition({901, 150, 0});
  BattleDragonController* enemy = Place(1, 0, 560, {.Range = 1});
  BattleDragonController* distant = Place(1, 0, 562, {.Range = 1});
  BattleDragonController* inOtherLane = Place(1, 1, 500, {.Range = 1});
  Step();
  int starts = 0;
  for (BattleDragonController* dragon : {runner, atCastle}) {
    auto* death = dragon->GetModel()->FindBehaviour<SpecialDeathAnimationBehaviourController>();
    ASSERT_TRUE(death);
    death->OnDeathStarts.Add({&Guard, [&] { ++starts; }});
    dragon->Hit(HitOf(5000));
  }
  EXPECT_EQ(atCastle->GetState(), DragonState::Dying);
  EXPECT_EQ(runner->GetState(), DragonState::Dead);
  EXPECT_FALSE(runner->IsAlive());
  EXPECT_EQ(starts, 1);
  EXPECT_EQ(StepUntil([&] { return Health(enemy) == 900; }), 10);
  EXPECT_EQ(int(runner->GetPosition().x + Fix64::Half), 500);
  EXPECT_EQ(Health(distant), 1000);
  EXPECT_EQ(Health(inOtherLane), 1000);
  Step();
  EXPECT_EQ(runner->GetState(), DragonState::Dying);
}

TEST_F(Death, ADeadRunnerStaysDeadWhenAnEffectEnds) {
  AddDragonCard(1, "SpecialDeathAnimation", [](auto& row) {
    row.Distance1 = 100;
    row.Time1 = 330;
  });
  // In the middle of the run, and in its last step.
  for (const int time : {165, 330}) {
    BattleDragonController* runner = Deploy(1, 0, 0, 4);
    Step();
    runner->Hit(HitOf(5000));
    Attach<StunBehaviourController>(runner, "", time, false);
    Step(9);
    EXPECT_EQ(runner->GetState(), DragonState::Dead);
    Step(2);
    EXPECT_EQ(runner->GetState(), DragonState::Dying);
  }
}

TEST_F(Death, ABroodComesAfterItsMother) {
  AddDragonCard(7, "Brood", [](auto&) {});
  for (const char* mother : {"Ocean", "Hydra"}) {
    AddDragonCard(mother == std::string("Ocean") ? 1 : 2, mother, [](auto& row) {
      row.DragonSpawned = "7";
      row.Amount = 1;
      row.Time1 = 99;
      row.AdjLane = true;
    });
  }
  // The hydra's own lane gets some too, whatever its row says.
  const std::pair<int, std::vector<std::size_t>> broods[] = {{1, {1, 0, 1, 0}}, {2, {1, 1, 1, 0}}};
  for (const auto& [card, expected] : broods) {
    BattleDragonController* mother = Deploy(card, 0, 1, 4, 2);
    Step();
    mother->Hit(HitOf(5000));
    Step(3);
    std::vector<std::size_t> perLane;
    for (BattleLaneController* lane : Map().GetLanes()) {
      perLane.push_back(lane->GetDragons().size());
      lane->GetDragons().clear();
    }
    EXPECT_EQ(perLane, expected);
  }
}

TEST_F(Death, AWaveLeavesOnce) {
  AddDragonCard(1, "Wave", [](auto& row) { row.Speed = 500; });
  BattleDragonController* dragon = Deploy(1, 0, 0, 4);
  // Both take the hit, and both find the dragon dead.
  for (int i = 0; i < 2; ++i) Attach<ReceivedDamageMultiplierBehaviourController>(dragon, "", 1000, 50);
  Step();
  dragon->Hit(HitOf(5000));
  ASSERT_EQ(Map().GetProjectiles().size(), 1);
  EXPECT_EQ(Map().GetProjectiles()[0]->GetTarget(), Team(1).GetAttackPoints()[0]);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
