#include "game/battle/units/dragons/MovementBehaviours.h"

#include "game/battle/units/dragons/DragonEffects.h"
#include "game/battle/units/dragons/ForcedMovementBehaviours.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

class Movements : public BattleFixture {
 protected:
  /// How many steps a dragon that walks 100 in a second takes until it runs faster; -1 if it doesn't.
  int StepsToCharge(const BattleDragonController* dragon) {
    for (int step = 1; step <= 100; ++step) {
      Step();
      if (dragon->GetModel()->GetSpeed() > 100) return step;
    }
    return -1;
  }
};

TEST_F(Movements, ABullGathersSpeedForAHardBlow) {
  for (const int repetitions : {1, 3, -1}) {
    SCOPED_TRACE(repetitions);
    BattleDragonController* bull = Place(0, 0, 100, {.Speed = 100});
    Attach<BullBehaviourController>(bull, "", Fix64(5) / 2, 2, 990, repetitions);
    // It is deployed in the first step, and counts from then on.
    EXPECT_EQ(StepsToCharge(bull), 30);
    EXPECT_EQ(bull->GetModel()->GetSpeed(), 200);
    BattleDragonController* enemy = Place(1, 0, 300, {.Range = 1});
    StepUntil([&] { return Lost(enemy) > 0; });
    EXPECT_EQ(Lost(enemy), 200);
    EXPECT_EQ(bull->GetModel()->GetSpeed(), 100);
    StepUntil([&] { return Lost(enemy) > 200; });
    EXPECT_EQ(Lost(enemy), 300);
    enemy->Kill(false);
    // The first walk took one of its repetitions.
    const int again = StepsToCharge(bull);
    EXPECT_EQ(again > 0, repetitions != 1) << again;
    bull->Kill(false);
    Step();
  }
}

TEST_F(Movements, AStunHoldsABullsCountAndAPushCancelsItsCharge) {
  BattleDragonController* bull = Place(0, 0, 100, {.Speed = 100});
  Attach<BullBehaviourController>(bull, "", 2, 2, 990, -1);
  StepsToCharge(bull);
  Attach<JumpBackBehaviourController>(bull, "", 99, 10);
  EXPECT_EQ(bull->GetModel()->GetSpeed(), 100);
  Step(4);
  EXPECT_EQ(bull->GetState(), DragonState::Moving);
  EXPECT_EQ(StepsToCharge(bull), 29);
}

TEST_F(Movements, ABullStillStrikesAfterItsChargeWasInterrupted) {
  const std::function<void(BattleDragonController*)> interruptions[] = {
      [](auto* bull) {
        bull->Freeze({"Ice", 28, 28, 330});
      },
      [](auto* bull) { Attach<RejuvenationBehaviourController>(bull, "", 10, 330, 10); },
      [this](auto* bull) {
        StoneController* stone = PlaceStone(0, 0, bull->GetPosition().x + 100);
        Step(10);
        stone->Kill();
      }};
  for (const auto& interrupt : interruptions) {
    BattleDragonController* bull = Place(0, 0, 100, {.Range = 50, .Speed = 100});
    Attach<BullBehaviourController>(bull, "", 2, 2, 990, -1);
    StepsToCharge(bull);
    interrupt(bull);
    StepUntil([bull] { return bull->GetModel()->GetSpeed() == 100; });
    // Too near for another charge.
    BattleDragonController* enemy = Place(1, 0, bull->GetPosition().x + 80, {.Range = 1});
    Step(60);
    EXPECT_EQ(Lost(enemy), 200);
    for (BattleDragonController* dragon : {bull, enemy}) dragon->Kill(false);
    Step();
  }
}

TEST_F(Movements, ATimedChargeIsBeyondHarmUntilShortlyAfterItsEnd) {
  BattleDragonController* dragon = Place(0, 0, 100, {.Speed = 100});
  Attach<InvulnerableChargeMovementBehaviourController>(dragon, "", 3, 990, false, true);
  Step();
  EXPECT_EQ(dragon->GetModel()->GetSpeed(), 300);
  dragon->Freeze({"", 50, 50, 1000});
  BattleDragonController* enemy = Place(1, 0, 250, {.Range = 1});
  int steps = 1;
  for (; dragon->GetModel()->GetSpeed() == 300; ++steps) {
    dragon->Hit(HitOf(10));
    Step();
  }
  // It passed the enemy.
  EXPECT_EQ(steps, 30);
  EXPECT_GT(dragon->GetPosition().x, enemy->GetPosition().x);
  for (; Lost(dragon) == 0; ++steps) {
    dragon->Hit(HitOf(10));
    Step();
  }
  EXPECT_EQ(steps, 38);
  EXPECT_EQ(dragon->GetModel()->GetMovementSpeedSlowFactor(), 0);
}

TEST_F(Movements, AContactChargeEndsWithTheFirstFight) {
  BattleDragonController* dragon = Place(0, 0, 100, {.Speed = 100});
  Attach<InvulnerableChargeMovementBehaviourController>(dragon, "", 3, 0, true, false);
  Place(1, 0, 700, {.Range = 1});
  StepUntil([&] { return dragon->GetState() == DragonState::Attacking; });
  EXPECT_GT(dragon->GetPosition().x, 600);
  EXPECT_EQ(dragon->GetModel()->GetSpeed(), 100);
  // The hit that ends its protection does no harm yet.
  dragon->Hit(HitOf(10));
  EXPECT_EQ(Lost(dragon), 0);
  dragon->Hit(HitOf(10));
  EXPECT_EQ(Lost(dragon), 10);
}

TEST_F(Movements, AHitAtTheVeryEndOfAContactChargeLeavesNoSpeed) {
  BattleDragonController* dragon = Place(0, 0, 100, {.Speed = 100});
  Attach<InvulnerableChargeMovementBehaviourController>(dragon, "", 3, 0, true, false);
  Step(10);
  dragon->SetState(DragonState::Attacking);
  dragon->Hit(HitOf(10));
  Step();
  EXPECT_EQ(dragon->GetModel()->GetSpeed(), 100);
}

TEST_F(Movements, AHitAfterAContactChargeLeavesARetreatItsSpeed) {
  BattleDragonController* dragon = Place(0, 0, 500, {.Speed = 100});
  Attach<InvulnerableChargeMovementBehaviourController>(dragon, "", 3, 0, true, false);
  Step(10);
  dragon->SetState(DragonState::Attacking);
  Step();
  Attach<RejuvenationBehaviourController>(dragon, "", 200, 1000, 10);
  dragon->Hit(HitOf(10));
  EXPECT_EQ(dragon->GetModel()->GetSpeed(), 200);
}

TEST_F(Movements, AChargeStopsAtStones) {
  for (const bool isRanged : {false, true}) {
    BattleDragonController* dragon = Place(0, 0, 100, {.Speed = 100, .ThrowsProjectile = isRanged});
    Attach<InvulnerableChargeMovementBehaviourController>(dragon, "", 3, 1980, false, false);
    StoneController* stone = PlaceStone(0, 0, 500);
    StepUntil([&] { return dragon->GetState() != DragonState::Moving; });
    EXPECT_EQ(dragon->GetStoneTarget(), stone);
    Step(60);
    // Whoever throws walks up to the stone.
    EXPECT_EQ(dragon->GetState(),
              isRanged ? DragonState::IdleRangeShootThroughtStone : DragonState::MeleeWaitForStone);
    EXPECT_EQ(dragon->GetModel()->GetSpeed(), 100);
    stone->Kill();
    dragon->Kill(false);
    Step();
  }
}

TEST_F(Movements, ALaneFreeDragonChangesLaneOnceItHasDriftedAway) {
  struct Case {
    int Lane;
    int Y;
    int NewLane;
  };
  for (const Case& expected :
       {Case{1, 200, 1}, Case{1, 201, 2}, Case{1, 100, 1}, Case{1, 99, 0}, Case{0, -1, 0}, Case{3, 401, 3}}) {
    BattleDragonController* dragon = Place(0, expected.Lane, 500, {.Range = 1});
    Attach<LaneFreeBehaviourController>(dragon, "");
    // Nobody keeps it in its lane.
    Attach<IgnoreNeighboursBehaviourController>(dragon, "");
    dragon->GetModel()->SetPosition({500, expected.Y, 0});
    Step();
    EXPECT_EQ(dragon->GetLane()->GetID(), expected.NewLane) << expected.Y;
  }
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
