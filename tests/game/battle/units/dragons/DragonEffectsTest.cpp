#include "game/battle/units/dragons/DragonEffects.h"

#include "game/battle/units/dragons/MovementBehaviours.h"
#include "game/battle/units/spells/TornadoBehaviourController.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using DragonEffects = BattleFixture;

TEST_F(DragonEffects, AMeltingDragonLosesAllItsHealthInTime) {
  AddDragonCard(1, "MeltOverTime", [](auto& row) { row.Time1 = 20000; });
  Map().DeployCard({.UnitModelID = 1, .LaneID = 0, .Column = 5, .UnitLevel = 1});
  const BattleDragonController* dragon = Lane(0).GetDragons()[0];
  Step();
  EXPECT_NEAR(double(Health(dragon)), 998.35, 0.01);
  EXPECT_NEAR(StepUntil([&] { return !dragon->IsAlive(); }), 606, 2);
}

TEST_F(DragonEffects, PoisonsTickSideBySide) {
  BattleDragonController* dragon = Place(0, 0, 500);
  Attach<PoisonBehaviourController>(dragon, "", 1000, 3000, 10);
  Step(100);
  EXPECT_EQ(Health(dragon), 980);
  for (int i = 0; i < 2; ++i) Attach<PoisonBehaviourController>(dragon, "", 1000, 3000, 10);
  Step(100);
  EXPECT_EQ(Health(dragon), 940);
  EXPECT_TRUE(dragon->GetModel()->GetBehaviours().empty());
}

TEST_F(DragonEffects, RagesTakeBackTheirOwnShare) {
  BattleDragonController* dragon = Place(0, 0, 500);
  Attach<RageAttackBehaviourController>(dragon, "", 30, 330);
  Attach<RageAttackBehaviourController>(dragon, "", 20, 660);
  Attach<RageMovementBehaviourController>(dragon, "", 40, 330, true);
  EXPECT_EQ(dragon->GetModel()->GetAttackSpeedRageFactor(), 50);
  EXPECT_EQ(dragon->GetModel()->GetMovementSpeedRageFactor(), 40);
  Step(10);
  EXPECT_EQ(dragon->GetModel()->GetAttackSpeedRageFactor(), 20);
  EXPECT_EQ(dragon->GetModel()->GetMovementSpeedRageFactor(), 0);
  Step(10);
  EXPECT_EQ(dragon->GetModel()->GetAttackSpeedRageFactor(), 0);
}

class Rejuvenation : public BattleFixture {
 protected:
  BattleDragonController* Retreat(Fix64 x) {
    BattleDragonController* dragon = Place(0, 0, x, {.Range = 1, .Speed = 50});
    Step();
    dragon->Hit(HitOf(500));
    Attach<RejuvenationBehaviourController>(dragon, "", 300, 3000, 20);
    return dragon;
  }
};

TEST_F(Rejuvenation, HealsInWholePointsOnTheWayBack) {
  BattleDragonController* dragon = Retreat(700);
  std::vector<int> heals;
  for (int step = 1; step <= 7; ++step) {
    const Fix64 before = Health(dragon);
    Step();
    if (Health(dragon) > before) heals.push_back(step);
  }
  EXPECT_EQ(heals, (std::vector{2, 4, 5, 7}));
  Step(23);
  EXPECT_NEAR(double(dragon->GetPosition().x), 600, 10);
  // Another one only prolongs it.
  Attach<RejuvenationBehaviourController>(dragon, "", 300, 3000, 20);
  EXPECT_EQ(StepUntil([&] { return dragon->GetState() == DragonState::Moving; }), 91);
  EXPECT_NEAR(double(dragon->GetPosition().x), 300, 15);
  EXPECT_EQ(dragon->GetModel()->GetSpeed(), 50);
}

TEST_F(Rejuvenation, LeavesNoSpeedOfAChargeThatEndedMeanwhile) {
  BattleDragonController* dragon = Place(0, 0, 500, {.Range = 1, .Speed = 50});
  Attach<InvulnerableChargeMovementBehaviourController>(dragon, "", 2, 990, false, false);
  Step(10);
  EXPECT_EQ(dragon->GetModel()->GetSpeed(), 100);
  Attach<RejuvenationBehaviourController>(dragon, "", 300, 3000, 20);
  StepUntil([&] { return dragon->GetState() == DragonState::Moving; });
  EXPECT_EQ(dragon->GetModel()->GetSpeed(), 50);
}

TEST_F(Rejuvenation, EndsAtAStone) {
  PlaceStone(1, 0, 500);
  BattleDragonController* dragon = Retreat(620);
  Step(50);
  EXPECT_EQ(dragon->GetState(), DragonState::MovingBackwards);
  EXPECT_NEAR(double(dragon->GetPosition().x), 575, 4);
}

class Tornado : public BattleFixture {
 protected:
  static TornadoPull PullTo(Fix64 x, Fix64 y) {
    return {.TornadoPosition = {x, y, 0}, .Duration = 1980, .TimeBetweenDamage = 990, .Damage = 10};
  }
};

TEST_F(Tornado, PullsAcrossTheLanesButNotOffTheBoard) {
  BattleDragonController* dragon = Place(1, 0, 500, {.Range = 1});
  Step();
  auto* pull = Attach<TornadoBehaviourController>(dragon, "", PullTo(500, 250), 100);
  // 30 of its steps: the one in which it comes to the next lane counts twice.
  EXPECT_EQ(StepUntil([&] { return Health(dragon) < 1000; }), 29);
  EXPECT_EQ(dragon->GetLane()->GetID(), 1);
  EXPECT_EQ(Lane(1).GetDragons()[0], dragon);
  // It goes on at once to the other side, where there is no lane.
  pull->Redirect(PullTo(500, -200));
  Step(50);
  EXPECT_LT(dragon->GetPosition().y, 0);
  EXPECT_EQ(dragon->GetLane()->GetID(), 0);
  EXPECT_EQ(Health(dragon), 980);
}

TEST_F(Tornado, TakesNoDeadDragonToAnotherLane) {
  BattleDragonController* dragon = Place(1, 1, 500, {.Health = 10, .Range = 1});
  Step();
  dragon->GetModel()->SetPosition({500, 101, 0});
  TornadoPull pull = PullTo(500, 50);
  pull.TimeBetweenDamage = kStep;
  Attach<TornadoBehaviourController>(dragon, "", pull, 100);
  Step();
  for (BattleLaneController* lane : Map().GetLanes()) EXPECT_TRUE(lane->GetDragons().empty());
}

TEST_F(Tornado, LeavesADragonInItsCentreAndBehindAStone) {
  BattleDragonController* centred = Place(1, 0, 500, {.Range = 1});
  BattleDragonController* held = Place(1, 1, 700, {.Range = 50});
  PlaceStone(0, 1, 620);
  Step();
  Attach<TornadoBehaviourController>(centred, "", PullTo(500, 50), 100);
  Attach<TornadoBehaviourController>(held, "", PullTo(500, 150), 100);
  Step(40);
  EXPECT_EQ(centred->GetPosition().x, 500);
  EXPECT_NEAR(double(held->GetPosition().x), 672, 3);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
