#include "game/battle/units/dragons/DragonEffects.h"
#include "game/battle/units/dragons/ForcedMovementBehaviours.h"
#include "game/battle/units/dragons/HinderingBehaviours.h"
#include "game/battle/units/towers/DefenseEffects.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using Effects = BattleFixture;

TEST_F(Effects, AStunIsProlongedNotDoubled) {
  BattleDragonController* dragon = Place(0, 0, 500, {.Speed = 100});
  Step();
  Attach<StunBehaviourController>(dragon, "", StunBehaviourController::kEndless, false);
  Step(10);
  EXPECT_EQ(dragon->GetState(), DragonState::Idle);
  EXPECT_EQ(dragon->GetPosition().x, 500);
  Attach<StunBehaviourController>(dragon, "", 99, false);
  EXPECT_EQ(dragon->GetModel()->GetAttackSpeedSlowFactor(), 99);
  Step(2);
  EXPECT_TRUE(dragon->IsStunOrFrozen());
  Step();
  EXPECT_EQ(dragon->GetState(), DragonState::Moving);
  EXPECT_EQ(dragon->GetModel()->GetAttackSpeedSlowFactor(), 0);
  EXPECT_EQ(dragon->GetModel()->GetMovementSpeedSlowFactor(), 0);
}

TEST_F(Effects, SlowsAddUpAndEndTogether) {
  BattleDragonController* dragon = Place(0, 0, 500);
  const auto slow = [&](int time, int factor) {
    Attach<SlowMovementBehaviourController>(dragon, "", time, factor, false);
    Step();
    return dragon->GetModel()->GetMovementSpeedSlowFactor();
  };
  EXPECT_EQ(slow(330, 30), 30);
  EXPECT_EQ(slow(660, 40), 70);
  EXPECT_EQ(slow(990, 20), 70);
  EXPECT_EQ(dragon->GetModel()->GetBehaviours().size(), 1);
  Step(17);
  EXPECT_EQ(dragon->GetModel()->GetMovementSpeedSlowFactor(), 70);
  Step();
  EXPECT_EQ(dragon->GetModel()->GetMovementSpeedSlowFactor(), 0);
}

TEST_F(Effects, EndAlsoWhenTheyComeAsOthersEnd) {
  struct Case {
    const char* Name;
    void (*Add)(BattleDragonController* dragon);
  };
  const Case cases[] = {
      {"stun", [](auto* d) { Attach<StunBehaviourController>(d, "", 330, false); }},
      {"slow walk", [](auto* d) { Attach<SlowMovementBehaviourController>(d, "", 330, 50, false); }},
      {"slow attack", [](auto* d) { Attach<SlowAttackBehaviourController>(d, "", 330, 50, 0); }},
      {"push", [](auto* d) { Attach<JumpBackBehaviourController>(d, "", 330, 10); }},
  };
  for (const Case& effect : cases) {
    SCOPED_TRACE(effect.Name);
    BattleDragonController* dragon = Place(0, 0, 500, {.Range = 1});
    const auto isFree = [dragon] {
      return dragon->GetState() == DragonState::Moving &&
             dragon->GetModel()->GetAttackSpeedSlowFactor() == 0 &&
             dragon->GetModel()->GetMovementSpeedSlowFactor() == 0;
    };
    Step();
    for (int i = 0; i < 2; ++i) {
      effect.Add(dragon);
      EXPECT_FALSE(isFree());
      EXPECT_GE(StepUntil(isFree), 10);
    }
  }
}

TEST_F(Effects, AreTakenBackOnceWhenAPushHasEndedThem) {
  BattleDragonController* dragon = Place(0, 0, 500, {.Range = 1, .Speed = 100});
  const auto slow = [dragon] {
    const BattleDragonModel& model = *dragon->GetModel();
    return std::pair(model.GetAttackSpeedSlowFactor(), model.GetMovementSpeedSlowFactor());
  };
  Step();
  dragon->Freeze({"Ice", 50, 40, 990});
  Attach<StunBehaviourController>(dragon, "", 990, false);
  Step();
  Attach<JumpBackBehaviourController>(dragon, "", 330, 10);
  StepUntil([dragon] { return dragon->GetState() != DragonState::PushBack; });
  EXPECT_EQ(slow(), std::pair(0, 0));
  // A stun that meets the one that is still there counts in full.
  Attach<StunBehaviourController>(dragon, "", 990, false);
  EXPECT_EQ(slow(), std::pair(99, 99));
  Step(60);
  EXPECT_EQ(slow(), std::pair(0, 0));
  const Fix64 x = dragon->GetPosition().x;
  Step(10);
  EXPECT_EQ(int(dragon->GetPosition().x - x + Fix64::Half), 33);
}

TEST_F(Effects, TwoRejuvenationsInOneStepGiveTheSpeedBack) {
  BattleDragonController* dragon = Place(0, 0, 500, {.Range = 1, .Speed = 50});
  Step();
  for (int i = 0; i < 2; ++i) Attach<RejuvenationBehaviourController>(dragon, "", 100, 990, 10);
  Step();
  EXPECT_EQ(dragon->GetModel()->GetBehaviours().size(), 1);
  Step(30);
  EXPECT_EQ(dragon->GetState(), DragonState::Moving);
  EXPECT_EQ(dragon->GetModel()->GetSpeed(), 50);
}

TEST_F(Effects, AFreezeSlowsWalkAndAttackUnlessTheDragonIsInvulnerable) {
  BattleDragonController* dragon = Place(0, 0, 500);
  dragon->Freeze({"Ice", 50, 60, 330});
  EXPECT_EQ(dragon->GetModel()->GetAttackSpeedSlowFactor(), 50);
  EXPECT_EQ(dragon->GetModel()->GetMovementSpeedSlowFactor(), 60);
  Step(12);
  EXPECT_EQ(dragon->GetModel()->GetAttackSpeedSlowFactor(), 0);
  EXPECT_EQ(dragon->GetModel()->GetMovementSpeedSlowFactor(), 0);
}

TEST_F(Effects, RaisedIntakesMultiplyTheHitsTheyShare) {
  BattleDragonController* dragon = Place(0, 0, 500);
  for (int i = 0; i < 2; ++i) Attach<ReceivedDamageMultiplierBehaviourController>(dragon, "", 1000, 50);
  Step();
  dragon->Hit(HitOf(100));
  EXPECT_EQ(Health(dragon), 700);
  dragon->Hit(HitOf(500));
  EXPECT_EQ(dragon->GetState(), DragonState::Dying);
}

TEST_F(Effects, APushEndsByItsTimeAtTheEdgeOrAtAStone) {
  struct Case {
    int Team;
    int X;
    int Steps;
    int End;
  };
  // Half a unit in a millisecond, for 400.
  const Case cases[] = {{1, 500, 13, 714}, {0, 500, 13, 285}, {0, 50, 13, 0}, {1, 900, 13, 1000}};
  int lane = 0;
  for (const Case& expected : cases) {
    BattleDragonController* dragon = Place(expected.Team, lane++, expected.X, {.Range = 1, .Weight = 7});
    Attach<JumpBackBehaviourController>(dragon, "", 400, 200);
    EXPECT_EQ(dragon->GetState(), DragonState::PushBack);
    EXPECT_EQ(StepUntil([&] { return dragon->GetState() != DragonState::PushBack; }), expected.Steps);
    EXPECT_EQ(int(dragon->GetPosition().x), expected.End);
    EXPECT_EQ(dragon->GetModel()->GetWeight(), 7);
    EXPECT_FALSE(dragon->IsStunOrFrozen());
    dragon->Kill(false);
  }
  BattleDragonController* dragon = Place(1, 0, 500, {.Range = 1});
  PlaceStone(0, 0, 600);
  Attach<JumpBackBehaviourController>(dragon, "", 400, 200);
  StepUntil([&] { return dragon->GetState() != DragonState::PushBack; });
  EXPECT_EQ(int(dragon->GetPosition().x), 533);
}

TEST_F(Effects, AThrownDragonComesDownAgain) {
  BattleDragonController* dragon = Place(1, 0, 500, {.Range = 1});
  // The second of two throws replaces the first.
  for (const int height : {300, 100}) Attach<JumpUpBehaviourController>(dragon, "", 300, 300, height);
  Step(10);
  EXPECT_EQ(int(dragon->GetPosition().z), 109);
  Step(9);
  EXPECT_EQ(dragon->GetState(), DragonState::PushBack);
  Step();
  EXPECT_EQ(dragon->GetState(), DragonState::Moving);
  EXPECT_EQ(dragon->GetPosition().z, 0);
}

TEST_F(Effects, AStunThatEndsInTheAirOrOnTheWayBackLeavesNobodyIdle) {
  const std::function<void(BattleDragonController*)> movements[] = {
      [](auto* dragon) { Attach<JumpUpBehaviourController>(dragon, "", 330, 330, 100); },
      [](auto* dragon) { Attach<RejuvenationBehaviourController>(dragon, "", 10, 660, 10); }};
  for (const auto& move : movements) {
    BattleDragonController* dragon = Place(0, 0, 950, {.Speed = 50});
    Step(5);
    Attach<StunBehaviourController>(dragon, "", 330, false);
    move(dragon);
    Step(25);
    const int lost = Lost(&Team(1));
    Step(60);
    EXPECT_GT(Lost(&Team(1)), lost);
    dragon->Kill(false);
    Step();
  }
}

class TowerEffects : public BattleFixture {
 protected:
  DefenseController* Build() {
    AddTowerCard(1, "Cannon", [](auto& row, auto&) { row.AttackSpeed = 1000; }).FirstAttackSpeed = 300;
    return BattleFixture::Build(1, 0);
  }
};

TEST_F(TowerEffects, ATowerFiresOnceInACycleAtTheNearestInReach) {
  DefenseController* tower = Build();
  tower->GetModel()->SetMinRange(100);
  tower->GetModel()->SetMaxRange(500);
  BattleDragonController* tooNear = Place(1, 0, 200, {.Range = 1});
  BattleDragonController* target = Place(1, 3, 220, {.Range = 1});
  Place(1, 0, 621, {.Range = 1});
  std::vector<int> shots;
  for (int step = 1; step <= 75; ++step) {
    const Fix64 before = Health(target);
    Step();
    if (Health(target) < before) shots.push_back(step);
  }
  // Found in the first step; the cycle of 1000 takes 31 steps.
  EXPECT_EQ(shots, (std::vector{11, 42, 73}));
  EXPECT_EQ(Health(tooNear), 1000);
  EXPECT_EQ(Health(target), 700);
}

TEST_F(TowerEffects, SlowsReplaceEachOtherAndAStunWipesThem) {
  DefenseController* tower = Build();
  const DefenseModel& model = *tower->GetModel();
  const auto slow = [&](int time, int factor) {
    Attach<SlowAttackDefenseBehaviourController>(tower, "", time, factor);
    Step();
    return model.GetAttackSpeedSlowFactor();
  };
  EXPECT_EQ(slow(3000, 50), 50);
  EXPECT_EQ(slow(2000, 30), 50);
  EXPECT_EQ(slow(5000, 60), 60);
  EXPECT_EQ(model.GetBehaviours().size(), 1);
  Attach<StunDefenseBehaviourController>(tower, "", 330);
  EXPECT_EQ(slow(5000, 40), 99);
  Step(8);
  EXPECT_EQ(model.GetAttackSpeedSlowFactor(), 99);
  Step();
  EXPECT_EQ(model.GetAttackSpeedSlowFactor(), 0);
}

TEST_F(TowerEffects, PoisonWoundsTheCastleBehind) {
  DefenseController* tower = Build();
  Attach<PoisonDefenseBehaviourController>(tower, "", &Team(0), 1000, 3000, 10);
  Attach<RageAttackDefenseBehaviourController>(tower, "", 25, 330);
  Attach<RageAttackDefenseBehaviourController>(tower, "", 25, 660);
  EXPECT_EQ(tower->GetModel()->GetAttackSpeedRageFactor(), 50);
  Step(10);
  EXPECT_EQ(tower->GetModel()->GetAttackSpeedRageFactor(), 25);
  Step(100);
  EXPECT_EQ(tower->GetModel()->GetAttackSpeedRageFactor(), 0);
  EXPECT_EQ(Health(&Team(0)), 1480);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
